#pragma once
// The talk of the sample players in the chat's channels: that of the three days before the world began, and from then
// on.

#include "server/World.h"

namespace Tzor::Server {

// To be called once the world has its players and guilds.
void FillChannels(World& world, const Account& moderator);

void LiveInGlade(World& world); // from now on, whenever a player listens

} // namespace Tzor::Server
