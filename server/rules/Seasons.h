#pragma once
// Seasons of ranked play. Each is a month by UTC; its end ranks all players, mails their rewards and takes back the
// trophies of those in a tier.

#include "server/records/Account.h"

namespace Tzor::Server {

struct World;

// The running season as this player stands in it. Ends the one before if nobody has asked since.
Model::PVPSeasonInfo CatchUpWithSeason(World& world, const Account& player);

// The player's place among all by their trophies of this moment; 1 is the best.
int RankByTrophies(World& world, const Account& player);

} // namespace Tzor::Server
