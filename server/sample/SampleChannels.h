#pragma once
// The sample players' messages in the chat's channels: those of the three days before the world began, and new ones
// from then on.

#include "server/World.h"

namespace Tzor::Server {

// To be called after the world has got its players and guilds.
void FillChannels(World& world, const Account& moderator);

void LiveInGlade(World& world); // starts the new messages, which come whenever a player listens

} // namespace Tzor::Server
