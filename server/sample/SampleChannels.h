#pragma once
// What the inhabitants of the sample world have said in the chat's channels during the last three days.

#include "server/World.h"

namespace Tzor::Server {

// The world has its players and guilds by now.
void FillChannels(World& world, const Account& moderator);

} // namespace Tzor::Server
