#pragma once
// The sample players' messages in the chat's channels: those of the three days before the world began, and new ones
// from then on.

#include "server/World.h"

namespace Tzor::Server {

// Writes the old messages. The world must already have its players and guilds.
void FillChannels(World& world, const Account& moderator);

void LiveInGlade(World& world); // from now on, sample players talk in the glade while a player listens

} // namespace Tzor::Server
