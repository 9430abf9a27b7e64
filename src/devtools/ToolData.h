#pragma once
// Loads the game data for the developers' tools, and finds the names of cards for their reports.

#include "model/gamedata/GamedataWrapper.h"

#include <filesystem>
#include <memory>
#include <string>

namespace Krel {

struct ToolData
{
    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> gamedata; // never null
    std::string version;                                                     // changes whenever a table does
};

std::string ReadFile(const std::filesystem::path& path); // throws Json::Error

// Reads a folder like content/, or one document with all tables. Throws Json::Error.
ToolData LoadToolData(const std::filesystem::path& path);

// The card's name in the language of the game data's own texts, or the text's key if it has none.
std::string GetLocalizedName(const ToolData& data, const Tzor::Client::Gamedata::CardModel& card);

} // namespace Krel
