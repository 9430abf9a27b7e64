#pragma once
// The results of a match for its players: rewards, trophies, counts and an entry in their history.

#include "model/match/MatchComplete.h"
#include "model/match/MatchHistory.h"
#include "server/matches/Match.h"

namespace Tzor::Server {

struct Account;
struct World;

// Pays the player for the match after their client has reported it. Match::ending must be known, and decides the
// result; what the report says doesn't count.
Model::PVPMatchCompleteResponse Settle(World& world, Match& match, MatchSide& side,
                                       const Model::MatchCompleteRequest& report);

// Whether a match counts for a player who hasn't reported it, so that nobody escapes a defeat or loses a victory by
// being away at its end. It does once it has begun, unless it is a lesson or for training.
bool CountsForAbsent(const Match& match);

// Pays the players who haven't reported the match, if its ending is known. They hear of it when they come back.
void SettleAbsent(World& world, Match& match);

// The player's match, if it can be watched again. Null if it isn't in their history, or if rules or units have changed
// since, which would make it go another way.
const Model::MatchInfo* FindWatchable(const World& world, const Account& account, const std::string& matchId);

} // namespace Tzor::Server
