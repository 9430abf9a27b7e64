#pragma once
// Computes a match again from the record that a client has sent, to compare what went on. The server does nothing else
// meanwhile, so keep the range short.

#include "model/match/MatchInfo.h"
#include "server/ContentNetwork.h"

#include <string>

namespace Tzor::Server {

struct TickRange
{
    int first = 0;
    int last = -1; // before the first: none
};

// With a digest of every tick, and the whole state for the ticks of the range. Throws Json::Error if the record can't
// be read.
Client::Model::MatchSimResult SimulateAgain(const ContentNetwork& content, const std::string& gameData,
                                            TickRange snapshots);

} // namespace Tzor::Server
