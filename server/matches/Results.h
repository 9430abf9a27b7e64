#pragma once
// What a match changes for those who have played it.

#include "model/match/MatchComplete.h"
#include "server/matches/Match.h"

namespace Tzor::Server {

struct World;

// Takes over what the player's client reports, once, and pays for it. A report that contradicts the opponent's pays
// nothing.
Model::PVPMatchCompleteResponse Settle(World& world, Match& match, MatchSide& side,
                                       const Model::MatchCompleteRequest& report);

} // namespace Tzor::Server
