#pragma once
// Loads the game data that the server names, from the device or else from the network.

#include "net/requests/Answer.h"

#include <string>

namespace Tzor::Client {

class IDownloads
{
public:
    virtual ~IDownloads() = default;

    virtual std::string Version() const { return {}; } // of the game data in use; empty before the first load
    virtual void DownloadAndParse(const ResponseGameData& /*descriptor*/, Done callback) { callback({}); }
};

} // namespace Tzor::Client
