#pragma once
// The store as one player sees it now: content/store/products.json with their tokens, timers and purchases filled in.
// Offers and the stamp event begin anew each week, the card shop each day.

#include "model/store/Product.h"
#include "server/World.h"

namespace Tzor::Server {

Model::Products OfferedProducts(const World& world, Account& account);
std::shared_ptr<Model::Product> FindOffer(const World& world, Account& account, std::string_view id); // or null

// With the discount of the player's guild, and no more copies than they can keep. Stocks it anew when its day is over.
Model::PrismShop OfferedCardShop(const World& world, Account& account);
void RestockCardShop(const World& world, Account& account);

// Corrects the timers of the player's chests and cooldowns if the clock was ahead for a moment when they began.
void LimitTimers(const World& world, Account& account);

// Subscriptions go on for as many days longer as there was no server at which to claim them, or as its clock was set
// ahead. Call it often, with the seconds for which the server has run since the last call.
void CountLostDays(World& world, double seconds);

Subscription& CurrentSubscription(const World& world, Account& account); // may have ended

// The player's stamps in this week's event. Those of an earlier week are gone, except for full rows.
Model::UserStampEvent& CurrentStamps(Account& account);

} // namespace Tzor::Server
