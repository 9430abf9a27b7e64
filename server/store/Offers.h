#pragma once
// The store as one player sees it now: content/store/products.json with the player's tokens, timers and purchases
// filled in. Offers and the stamp event start again each week, the card shop each day.

#include "model/store/Product.h"
#include "server/World.h"

namespace Tzor::Server {

Model::Products OfferedProducts(const World& world, Account& account);
std::shared_ptr<Model::Product> FindOffer(const World& world, Account& account, std::string_view id); // or null

// The card shop with the discount of the player's guild, and with no more copies of a card than they can keep. Restocks
// it first if its day is over.
Model::PrismShop OfferedCardShop(const World& world, Account& account);
void RestockCardShop(const World& world, Account& account);

// Corrects the timers of the player's chests and cooldowns if the clock was ahead for a moment when they began.
void LimitTimers(const World& world, Account& account);

// Extends subscriptions by the days that the server has missed since the last call: those on which it didn't run or its
// machine slept, so that nothing could be claimed, and those by which the clock was set ahead. Call it on each day.
void CountLostDays(World& world);

// The player's subscription, which may have ended. It pays one share on each of its days by UTC, at any hour; the
// purchase brings the first.
Subscription& CurrentSubscription(const World& world, Account& account);

// The player's stamps in this week's event. Those of an earlier week are gone, except for full rows, whose reward can
// still be claimed.
Model::UserStampEvent& CurrentStamps(Account& account);

} // namespace Tzor::Server
