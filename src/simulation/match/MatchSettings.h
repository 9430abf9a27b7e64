#pragma once
// What sets one match apart from another with the same game data.

#include <string>

namespace Tzor::Simulation {

struct MatchSettings
{
    std::string matchID;        // seeds the match; never empty
    bool delayCommands = false; // a replay: commands are announced in their tick and not recorded again
    bool isSandbox = false;     // no clock, and no mana is reserved
    bool isFTE = false;         // a tutorial: no clock
};

} // namespace Tzor::Simulation
