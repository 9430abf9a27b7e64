#pragma once
// Fetches one text from any address, without the cache of downloads and without the player's token. Main thread only.

#include "data/CachedDownload.h"
#include "net/client/ClientManager.h"
#include "net/transport/HttpClient.h"

namespace Tzor::Client {

// The callback gets null if the address can't be reached or answers with an error.
inline void Download(ClientManager& manager, const std::string& url,
                     std::function<void(const std::string* text)> callback)
{
    const auto fetch = Krel::CachedDownload::FetchOver(manager.Network(), manager.Http());
    fetch(url, {}, [callback = std::move(callback)](const auto& error, const auto& response) {
        callback(error || !response ? nullptr : &response->body);
    });
}

} // namespace Tzor::Client
