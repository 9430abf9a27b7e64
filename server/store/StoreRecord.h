#pragma once
// What the server remembers of a player's dealings with the store. Times are UTC seconds; weeks count from 1970.

#include "model/store/Product.h"

#include <map>

namespace Tzor::Server {

struct FreeChests
{
    int count = 0;
    int64_t nextAt = 0;      // when the next chest arrives; 0: before the first chest
    int used = 0;            // chests opened since an ad was last offered
    bool isUpgraded = false; // an ad was watched to improve the next chest

    template <class F> static void Fields(F& f)
    {
        f("count", &FreeChests::count);
        f("next_at", &FreeChests::nextAt);
        f("used", &FreeChests::used);
        f("upgraded", &FreeChests::isUpgraded);
    }
};

struct Subscription
{
    std::string productId;
    int64_t expiresAt = 0;
    int64_t nextClaimAt = 0;
    int purchases = 100; // how often in a row it was bought, which limits expiresAt; old records lack this and get 100

    template <class F> static void Fields(F& f)
    {
        f("product", &Subscription::productId);
        f("expires_at", &Subscription::expiresAt);
        f("next_claim_at", &Subscription::nextClaimAt);
        f("purchases", &Subscription::purchases);
    }
};

struct StoreRecord
{
    std::string billingKey;                      // the key with which the player's test store signs
    std::vector<std::string> orders;             // ids of the orders whose receipts were accepted
    Client::Model::ProductDropWrapper lastOrder; // what the last order has brought
    std::map<std::string, int64_t> boughtIn;     // one-time offers that were bought, with the week of the purchase
    Client::Model::PrismShop cardShop;           // holds the prices before any discount
    FreeChests freeChests;
    Subscription subscription;
    Client::Model::UserStampEvent stamps; // only the counts and the id are set
    int stars = 0;                        // stars collected towards the star chest
    int64_t chestAdAt = 0;                // when an ad last shortened a timer

    template <class F> static void Fields(F& f)
    {
        f("billing_key", &StoreRecord::billingKey);
        f("orders", &StoreRecord::orders);
        f("last_order", &StoreRecord::lastOrder);
        f("bought_in", &StoreRecord::boughtIn);
        f("card_shop", &StoreRecord::cardShop);
        f("free_chests", &StoreRecord::freeChests);
        f("subscription", &StoreRecord::subscription);
        f("stamps", &StoreRecord::stamps);
        f("stars", &StoreRecord::stars);
        f("chest_ad_at", &StoreRecord::chestAdAt);
    }
};

} // namespace Tzor::Server
