#pragma once
// What the inhabitants of the sample world say in the chat's channels: during the three days before it began, and from
// then on.

#include "server/World.h"

namespace Tzor::Server {

// The world has its players and guilds by now.
void FillChannels(World& world, const Account& moderator);

void LiveInGlade(World& world); // from now on, whenever a player listens

} // namespace Tzor::Server
