#pragma once
// The store's products. Screens hold the products that they show, since a new catalogue replaces all.

#include "model/events/StampEvent.h"
#include "model/store/ProductDrop.h"
#include "json/Fields.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

// The platform store's view of a product that costs real money.
struct ProductInfo
{
    std::string id; // at the platform store
    std::string locTitle;
    std::string locDesc;
    std::string price; // as shown
    float priceVal = 0;
    std::string currency; // the currency's code

    template <class F> static void Fields(F& f)
    {
        f("id", &ProductInfo::id);
        f("locTitle", &ProductInfo::locTitle);
        f("locDesc", &ProductInfo::locDesc);
        f("price", &ProductInfo::price);
        f("price_val", &ProductInfo::priceVal);
        f("currency", &ProductInfo::currency);
    }
};

struct Product
{
    std::string id;
    std::string name;
    std::string description;
    Consumables::Types currencyType{};
    float price = 0;
    bool gacha = false;
    bool oneTimeOnly = false;
    int totalDrops = 0;
    bool prism = false;
    int prismRefresh = 0;
    bool clubCard = false; // a subscription
    int clubCardDays = 0;  // how long the subscription lasts
    std::string productBundleId;
    std::vector<ProductDrop> featuredItems;
    std::optional<ProductTokens> tokens;
    float tokenRefresh = 0;        // hours
    int expiresAt = 0;             // UTC seconds; 0 or less: never
    std::string category;          // the store section
    std::string recipeName;        // the inventory item that counts how many the player owns
    int subscriptionExpiresAt = 0; // UTC seconds, like the next
    int subscriptionNextClaimAt = 0;
    Json::Value payload;
    bool bought = false;
    std::string guildGifts; // "item:quantity,item:quantity"
    std::string guildProductGiftId;

    // These three are set by the client; they aren't part of the JSON.
    std::optional<ProductInfo> productInfo;
    std::weak_ptr<Product> originalProduct; // the product that a sale offers at a lower price
    std::shared_ptr<const std::vector<ProductDrop>> parsedGuildGifts;

    template <class F> static void Fields(F& f)
    {
        f("_id", &Product::id);
        f("name", &Product::name);
        f("desc", &Product::description);
        f("currencyType", &Product::currencyType);
        f("price", &Product::price);
        f("gacha", &Product::gacha);
        f("one_time_only", &Product::oneTimeOnly);
        f("tot_drops", &Product::totalDrops);
        f("prism", &Product::prism);
        f("prism_refresh", &Product::prismRefresh);
        f("club", &Product::clubCard);
        f("club_card_days", &Product::clubCardDays);
        f("bundle_id", &Product::productBundleId);
        f("items", &Product::featuredItems);
        f("tokens", &Product::tokens);
        f("token_refresh", &Product::tokenRefresh);
        f("expires", &Product::expiresAt);
        f("category", &Product::category);
        f("recipe_name", &Product::recipeName);
        f("sub_exp_at", &Product::subscriptionExpiresAt);
        f("sub_next_claim", &Product::subscriptionNextClaimAt);
        f("payload", &Product::payload);
        f("bought", &Product::bought);
        f("guild_gifts", &Product::guildGifts);
        f("guild_product_gift_id", &Product::guildProductGiftId);
    }
};

using Products = std::vector<std::shared_ptr<Product>>;

struct ProductWrapper
{
    Products products;

    template <class F> static void Fields(F& f) { f("products", &ProductWrapper::products); }
};

// An item of the shop that sells cards.
struct PrismShopItem : ProductDrop
{
    int id = 0;
    int price = 0; // for one
    bool bought = false;
    int maxQuantity = 0;
    int priceMulti = 0; // for all that are left
    bool buyMulti = false;

    template <class F> static void Fields(F& f)
    {
        ProductDrop::Fields(f);
        f("_uid", &PrismShopItem::id);
        f("price", &PrismShopItem::price);
        f("bought", &PrismShopItem::bought);
        f("max_qty", &PrismShopItem::maxQuantity);
        f("price_multi", &PrismShopItem::priceMulti);
        f("multi", &PrismShopItem::buyMulti);
    }
};

struct PrismShop
{
    std::string id;
    int64_t expiresAt = 0; // UTC seconds
    int refreshCount = 0;
    std::vector<PrismShopItem> products;
    int refreshPrice = 0;

    template <class F> static void Fields(F& f)
    {
        f("_pid", &PrismShop::id);
        f("expires_at", &PrismShop::expiresAt);
        f("p_count", &PrismShop::refreshCount);
        f("products", &PrismShop::products);
        f("price", &PrismShop::refreshPrice);
    }
};

// The whole store.
struct StoreResponse
{
    std::optional<Products> products;
    std::optional<PrismShop> prismShop;
    std::optional<std::vector<UserStampEvent>> userStampEvents;

    template <class F> static void Fields(F& f)
    {
        f("products", &StoreResponse::products);
        f("prism_shop", &StoreResponse::prismShop);
        f("stamp_events", &StoreResponse::userStampEvents);
    }
};

} // namespace Tzor::Client::Model
