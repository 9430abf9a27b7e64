#pragma once
// What sets one match apart from another with the same game data.

#include <string>

namespace Tzor::Simulation {

struct MatchSettings
{
    std::string matchID;        // seeds the match; never empty
    bool delayCommands = false; // a replay: its commands are neither announced nor recorded
    bool isSandbox = false;     // no clock, and no mana is reserved
    bool isFTE = false;         // a tutorial: no clock
};

} // namespace Tzor::Simulation
