#pragma once
// The game's own content, as the server hands it to its clients. In the folder it is kept in a form that is good to
// read and to edit:
//
// - gamedata/TABLE.json for each table of the game data. What travels as a text
//   that holds JSON, like the stats of units, stands there as plain JSON.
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
    std::string products;                         // a Model::ProductWrapper
};

// Throws Json::Error, which names the file, when one can't be read or there is no game data.
Content LoadContent(const std::filesystem::path& folder);

} // namespace Tzor::Client::Gamedata
