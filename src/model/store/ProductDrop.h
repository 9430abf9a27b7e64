#pragma once
// What an offer, a reward or a purchase contains.

#include "model/Consumables.h"
#include "json/Fields.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct ProductDrop
{
    Consumables::Types type{};
    std::string key; // an item or a card; empty if the type needs none, such as a currency
    int quantity = 0;
    int bonus = 0;
    int overflowQty = 0;      // what was won beyond the number that the player can hold
    int overflowCurrency = 0; // the soft currency given for overflowQty

    template <class F> static void Fields(F& f)
    {
        f("type", &ProductDrop::type);
        f("key", &ProductDrop::key);
        f("value", &ProductDrop::quantity);
        f("bonus", &ProductDrop::bonus);
        f("overflow_qty", &ProductDrop::overflowQty);
        f("overflow_currency", &ProductDrop::overflowCurrency);
    }
};

// How often the player can still have a product for free, such as a chest or a tournament entry.
struct ProductTokens
{
    int inventory = 0;
    int count = 0;
    int64_t expiresAt = 0; // UTC seconds
    int maxFreeTokens = 0;
    int totalUsedCount = 0;

    template <class F> static void Fields(F& f)
    {
        f("inventory", &ProductTokens::inventory);
        f("c", &ProductTokens::count);
        f("e_at", &ProductTokens::expiresAt);
        f("max", &ProductTokens::maxFreeTokens);
        f("used_count", &ProductTokens::totalUsedCount);
    }
};

// The result of a purchase or a claim.
struct ProductDropWrapper
{
    std::optional<std::vector<ProductDrop>> drops;
    std::optional<ProductTokens> tokens;
    int subscriptionNextClaimAt = 0; // UTC seconds
    std::string receipt;

    template <class F> static void Fields(F& f)
    {
        f("drops", &ProductDropWrapper::drops);
        f("tokens", &ProductDropWrapper::tokens);
        f("next_claim", &ProductDropWrapper::subscriptionNextClaimAt);
        f("receipt_id", &ProductDropWrapper::receipt);
    }
};

} // namespace Tzor::Client::Model
