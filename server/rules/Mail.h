#pragma once
// What reaches a player's mailbox by somebody else's doing.

#include "model/store/Gift.h"
#include "server/records/Account.h"

namespace Tzor::Server {

struct World;

// A player who is online hears of it at once.
void SendGift(World& world, Account& to, Model::Gift gift);

} // namespace Tzor::Server
