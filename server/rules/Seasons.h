#pragma once
// Seasons of ranked play. Each is a month by UTC; its end ranks all players, mails their rewards and takes back the
// trophies of those in a tier.

#include "server/records/Account.h"

namespace Tzor::Server {

struct World;

int MonthOf(int64_t time); // counted from 1970, by UTC

// The running season as this player stands in it. Ends the one before if nobody has asked since.
Model::PVPSeasonInfo CatchUpWithSeason(World& world, const Account& player);

} // namespace Tzor::Server
