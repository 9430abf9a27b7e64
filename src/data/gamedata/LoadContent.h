#pragma once
// The game's own content, as the server hands it to its clients. LoadContent reads it from a folder, where it has a
// form that is easy to read and edit:
//
// - gamedata/TABLE.json for each table of the game data. Members that clients get
//   as a text with JSON in it, such as the stats of units, are plain JSON there.
// - localisation/LANGUAGE/AREA.json: objects of texts by their keys. The English
//   ones become the game data's own table.
// - store/products.json: what the store offers.

#include <filesystem>
#include <map>
#include <string>

namespace Tzor::Client::Gamedata {

struct Content
{
    std::string gamedata;                         // for LoadGamedata
    std::map<std::string, std::string> languages; // the language files, by the language's code
    std::string products;                         // the JSON of a Model::ProductWrapper
};

// Throws Json::Error if there is no game data, or if a file can't be read. The error then names that file.
Content LoadContent(const std::filesystem::path& folder);

} // namespace Tzor::Client::Gamedata
