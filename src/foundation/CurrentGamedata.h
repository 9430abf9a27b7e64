#pragma once
// The game data in use, for code that reads a table now and then.

#include <memory>

namespace Tzor::Client::Gamedata {

struct GamedataWrapper;

// Null until game data has been loaded. The next update replaces it, so code that keeps a row must keep this pointer
// too. Main thread only.
std::shared_ptr<const GamedataWrapper> CurrentGamedata();

} // namespace Tzor::Client::Gamedata
