#pragma once
// A run of a match by the plays that the server knows, with the hands of its players. The simulation takes any card
// that can be paid; which cards a player holds is known only to whoever moves the hands as it goes on.

#include "server/matches/Match.h"
#include "simulation/AISystem.h"

namespace Tzor::Server {

class MatchRun
{
public:
    explicit MatchRun(std::unique_ptr<Simulation::AISystem> match); // before its first tick
    MatchRun(const MatchRun&) = delete;                             // since its plays move the hands

    Simulation::AISystem& Simulation() { return *simulation; }

    // Runs the next tick with its plays, and returns false once the match is over. What a player did against the bot is
    // told only afterwards, so there a card that isn't in hand has no effect.
    bool RunTick(const Match& match);

    // Whether the side holds the card now, or its ability will have charged when the play runs.
    bool IsInHand(const Simulation::UseCardAISystemCommand& play) const;

    const PlayCommands& Paid() const { return paid; } // the players' plays that have taken place

private:
    std::unique_ptr<Simulation::AISystem> simulation;
    // By slot. The first four are in hand, the others come into it in this order; empty texts are empty places.
    std::array<std::vector<std::string>, 2> hands;
    PlayCommands paid;
};

} // namespace Tzor::Server
