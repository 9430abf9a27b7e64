/*
 * Pushes the gift before storing it, since storing moves it away.
 */
#include "server/rules/Mail.h"

#include "server/World.h"

namespace Tzor::Server {

void SendGift(World& world, Account& to, Model::Gift gift)
{
    world.sockets.Push(to.id, "giftReceived", gift);
    to.gifts.push_back(std::move(gift));
}

} // namespace Tzor::Server
