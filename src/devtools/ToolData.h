#pragma once
// The game data that the tools play with, and the cards that reports name.

#include "model/gamedata/GamedataWrapper.h"

#include <filesystem>
#include <memory>
#include <string>

namespace Krel {

struct ToolData
{
    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> gamedata; // never null
    std::string version;                                                     // another one whenever the tables differ
};

std::string ReadFile(const std::filesystem::path& path); // throws Json::Error

// From a folder like content/, or from one document with all tables. Throws Json::Error.
ToolData LoadToolData(const std::filesystem::path& path);

// In the language of the game data's own texts; the key if there is none.
std::string GetLocalizedName(const ToolData& data, const Tzor::Client::Gamedata::CardModel& card);

} // namespace Krel
