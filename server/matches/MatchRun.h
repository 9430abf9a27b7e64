#pragma once
// Simulates a match from the plays that the server knows. Also keeps track of the players' hands, since the simulation
// itself accepts any card of the deck that can be paid.

#include "server/matches/Match.h"
#include "simulation/AISystem.h"

namespace Tzor::Server {

class MatchRun
{
public:
    explicit MatchRun(std::unique_ptr<Simulation::AISystem> match); // the match must not have run yet
    MatchRun(const MatchRun&) = delete;                             // callbacks of the plays point to the MatchRun

    Simulation::AISystem& Simulation() { return *simulation; }

    // Runs the next tick with its plays, and returns false once the match is over. Plays against the bot reach the
    // server too late to be refused, so those of cards that weren't in hand have no effect here.
    bool RunTick(const Match& match);

    // Whether the card is in the player's hand now, or is an ability that will have charged when the play runs.
    bool IsInHand(const Simulation::UseCardAISystemCommand& play) const;

    const PlayCommands& Paid() const { return paid; } // the players' plays that have taken place

private:
    std::unique_ptr<Simulation::AISystem> simulation;
    // By slot: the four cards in hand, then those that come next, in this order. An empty text is a gap in the hand.
    std::array<std::vector<std::string>, 2> hands;
    PlayCommands paid;
};

} // namespace Tzor::Server
