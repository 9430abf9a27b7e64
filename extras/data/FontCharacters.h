#pragma once
// For tools that make fonts for a language.

#include "model/gamedata/GamedataWrapper.h"

namespace Tzor::Client::Gamedata {

// All characters of the texts, each once, in the order of their first use.
std::string GetUniqueCharacters(const LocalizationWrapper& texts);

} // namespace Tzor::Client::Gamedata
