#pragma once
// What sets one match apart from another with the same game data.

#include <string>

namespace Tzor::Simulation {

struct MatchSettings
{
    std::string matchID;        // seeds the match; never empty
    bool delayCommands = false; // set for a replay, whose commands are neither announced nor recorded
    bool isSandbox = false;     // no clock, and no mana is reserved for plays that haven't run yet
    bool isFTE = false;         // set for a tutorial, which has no clock
};

} // namespace Tzor::Simulation
