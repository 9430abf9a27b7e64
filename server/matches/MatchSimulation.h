#pragma once
// Computes matches again from what the server knows: the players' decks and the plays that it has accepted. The bot is
// part of the simulation and plays as it did on the player's device.

#include "model/match/KrelData.h"
#include "model/match/MatchHistory.h"
#include "server/ContentNetwork.h"
#include "server/matches/Match.h"

#include <memory>
#include <optional>
#include <string>

namespace Tzor::Simulation {
class AISystem;
}

namespace Tzor::Server {

// Describes the start of the match as the player in `slot` sees it, without commands.
Model::KrelData DescribeStart(const ContentNetwork& content, const Match& match, int slot);

// The match before its first tick, as both clients set it up.
std::unique_ptr<Simulation::AISystem> SetUp(const ContentNetwork& content, const Match& match);

// The towers of both sides, as their clients make them.
TowerCommands MakeTowers(const ContentNetwork& content, const Match& match);

struct TickRange
{
    int first = 0;
    int last = -1; // if this is before `first`, the range is empty
};

// Simulates a whole match. That takes some 50 ms, and much longer if a player has forged plays to slow it down. So this
// object copies all that it needs, and is meant for another thread (Worker.h).
class Rerun
{
public:
    Rerun(const ContentNetwork& content, const Match& match);

    // Nothing if the match isn't over by that tick.
    std::optional<Ending> FindEnding(int tick) const;

    // For comparing two simulations: a digest of every tick, and the whole state for the ticks of the range. If the
    // answer would grow too large, later ticks are left out.
    Model::MatchSimResult Describe(TickRange snapshots) const;

private:
    const std::shared_ptr<const Client::Gamedata::GamedataWrapper> gamedata;
    const std::string version;
    const Match match;
    const Model::KrelData start;
};

} // namespace Tzor::Server
