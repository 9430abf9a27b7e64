#pragma once
// Computes matches again. The server does nothing else meanwhile: a whole match takes some 50 ms.

#include "model/match/MatchInfo.h"
#include "server/ContentNetwork.h"
#include "server/matches/Match.h"

#include <optional>
#include <string>

namespace Tzor::Server {

struct TickRange
{
    int first = 0;
    int last = -1; // before the first: none
};

// From the record that a client has sent, to compare what went on: with a digest of every tick, and the whole state for
// the ticks of the range, which should be few. Throws Json::Error if the record can't be read.
Client::Model::MatchSimResult SimulateAgain(const ContentNetwork& content, const std::string& gameData,
                                            TickRange snapshots);

// How the match ends by what the server knows: its players' decks and plays. Nothing if it isn't over by that tick.
std::optional<Ending> FindEnding(const ContentNetwork& content, const Match& match, int tick);

// The towers of both sides, as their clients make them.
TowerCommands MakeTowers(const ContentNetwork& content, const Match& match);

} // namespace Tzor::Server
