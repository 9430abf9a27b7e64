#pragma once
// Seasons of ranked play. Each is a month by UTC; its end ranks all players, mails their rewards and lowers the
// trophies of those in a tier.

#include "server/records/Account.h"

namespace Tzor::Server {

struct World;

// Ends the last season if it is over.
void CatchUpWithSeason(World& world);

// The same; returns the running season with this player's place in it.
Model::PVPSeasonInfo CatchUpWithSeason(World& world, const Account& player);

// The player's place among all players by their current trophies; 1 is the best.
int RankByTrophies(const World& world, const Account& player);

} // namespace Tzor::Server
