#pragma once
// The game data as the client holds it. Nobody changes it after LoadGamedata, so any thread may read it; an update
// makes a new one, and the old one lives on while somebody holds it or one of its rows.

#include "foundation/CurrentGamedata.h"
#include "model/gamedata/GamedataWrapper.h"

#include <memory>
#include <string_view>

namespace Tzor::Client::Gamedata {

// Reads the document and indexes its tables. Meant for a worker: it takes a while. Throws Json::Error when the document
// is broken.
std::shared_ptr<const GamedataWrapper> LoadGamedata(std::string_view document);

// Indexes tables that weren't read from a document.
std::shared_ptr<const GamedataWrapper> MakeGamedata(GamedataWrapper tables);

// Makes a row outlive the next update of the game data. Null stays null.
template <class T> std::shared_ptr<const T> Keep(const std::shared_ptr<const GamedataWrapper>& gamedata, const T* row)
{
    return row ? std::shared_ptr<const T>(gamedata, row) : nullptr;
}

} // namespace Tzor::Client::Gamedata
