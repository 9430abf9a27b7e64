#pragma once
// For tools that make fonts for a language.

#include "model/gamedata/GamedataWrapper.h"

namespace Tzor::Client::Gamedata {

// Each character of the texts once, in the order in which they first need it.
std::string GetUniqueCharacters(const LocalizationWrapper& texts);

} // namespace Tzor::Client::Gamedata
