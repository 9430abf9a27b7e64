#pragma once
// The files of the content network: the game server's address, the game data and the languages. Clients keep
// downloaded data by its URL, so every version of the data has a folder of its own.

#include "data/gamedata/LoadContent.h"
#include "model/Response.h"
#include "model/gamedata/GamedataWrapper.h"
#include "model/store/Product.h"
#include "server/transport/Listener.h"

#include <map>
#include <memory>
#include <string>

namespace Tzor::Server {

class ContentNetwork
{
public:
    // `address` is where clients reach this server. Earlier versions of the data can still be downloaded. Throws
    // Json::Error, and changes nothing, if any of the content can't be read.
    void Publish(const Client::Gamedata::Content& content, const std::string& address);

    // Offers all files of the folder as this build's downloadable content, with their manifest. Those in Bundles/ are
    // sent compressed. Throws std::filesystem::filesystem_error if the folder can't be read.
    void PublishDownloads(const std::filesystem::path& folder);

    // Null if there is no such file.
    const HttpResponse* Find(const std::string& path) const;

    const Client::ResponseGameData& Descriptor() const { return descriptor; }
    const Client::Gamedata::GamedataWrapper& Gamedata() const { return *gamedata; }
    // The game data for callers that keep it beyond the current call.
    std::shared_ptr<const Client::Gamedata::GamedataWrapper> SharedGamedata() const { return gamedata; }
    const Client::Model::Products& Products() const { return products; }
    const Client::Model::Product* FindProduct(std::string_view id) const; // null if there is none

private:
    void Add(const std::string& path, std::string bytes, const char* type);

    std::map<std::string, HttpResponse> files; // by path
    Client::ResponseGameData descriptor;
    std::shared_ptr<const Client::Gamedata::GamedataWrapper> gamedata;
    Client::Model::Products products;
};

} // namespace Tzor::Server
