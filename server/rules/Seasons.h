#pragma once
// Seasons of ranked play. Each is a month by UTC. At its end, all players are ranked and get their rewards by mail, and
// those who have reached a tier lose some trophies.

#include "server/records/Account.h"

namespace Tzor::Server {

struct World;

// If a new month has begun, ends the old season and begins the new one.
void CatchUpWithSeason(World& world);

// Does the same, and returns the running season with this player's rank in it.
Model::PVPSeasonInfo CatchUpWithSeason(World& world, const Account& player);

// The player's rank among all players by their current trophies; 1 is the best.
int RankByTrophies(const World& world, const Account& player);

} // namespace Tzor::Server
