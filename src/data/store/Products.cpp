/*
 * Derives what screens and other callers need from the store's records. Texts that a product
 * carries, such as its gift list and its payload, are parsed on request. Two results, the parsed
 * gifts and the original product, are then kept in the product itself, so those functions take it
 * non-const.
 */
#include "data/store/Products.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/ReadPayload.h"
#include "data/gamedata/TableLookup.h"
#include "engine/Log.h"
#include "foundation/Constants.h"
#include "foundation/Neighbour.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IGameItems.h"
#include "net/neighbours/IProducts.h"
#include "simulation/data/SplitText.h"

namespace Tzor::Client::Model {

using Consumables::Types;

namespace {

struct OriginalProductId
{
    std::string id;

    template <class F> static void Fields(F& f) { f("original_prod", &OriginalProductId::id); }
};

// Reads entries of the form key:quantity, parted by commas. "a:5,b,c:x" gives one gift, 5 of a: b
// has no colon and is skipped silently, while c is skipped with a warning because x is no number.
std::vector<ProductDrop> ParseGuildGifts(const Product& product)
{
    std::vector<ProductDrop> gifts;
    for (std::string_view entry : Simulation::SplitText(product.guildGifts, ",")) {
        const size_t colon = entry.find(':');
        if (colon == std::string_view::npos)
            continue;
        const std::string key(entry.substr(0, colon));
        if (const auto quantity = Gamedata::ParseValue<int>(entry.substr(colon + 1)))
            gifts.push_back({.type = Neighbour<IGameItems>().TypeOf(key), .key = key, .quantity = *quantity});
        else
            Engine::LogWarning("product {} gives the guild no number of {}", product.id, key);
    }
    // This gift comes last, with quantity 1. A type of NONE becomes CHEST here, while gifts from
    // the list keep it.
    if (!product.guildProductGiftId.empty()) {
        const Types type = Neighbour<IGameItems>().TypeOf(product.guildProductGiftId);
        gifts.push_back(
            {.type = type == Types::NONE ? Types::CHEST : type, .key = product.guildProductGiftId, .quantity = 1});
    }
    return gifts;
}

double SecondsOfSubscription(const Product& product)
{
    return product.subscriptionExpiresAt - ClientManager::Instance().GetUTCTime();
}

} // namespace

GenericProduct MakeGenericProduct(const Product& product)
{
    GenericProduct generic{.id = product.id, .price = product.price, .currencyType = product.currencyType};
    // The first item stands for the whole product. Without items, itemId stays empty and
    // consumableType keeps its default, ABILITY.
    if (!product.featuredItems.empty()) {
        generic.itemId = product.featuredItems.front().key;
        generic.consumableType = product.featuredItems.front().type;
    }
    return generic;
}

GenericProduct MakeGenericProduct(const PrismShopItem& item)
{
    return {.id = item.key,
            .itemId = item.key,
            .price = static_cast<float>(item.price),
            .currencyType = Types::PRISM_CURRENCY,
            .consumableType = item.type};
}

const Gamedata::CatalogData* GetCatalogData(const Product& product)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    return gamedata ? Gamedata::FindByProductId(*gamedata, product.id) : nullptr;
}

bool IsIAP(const Product& product)
{
    return product.currencyType == Types::IN_APP_PURCHASE;
}

bool IsSubscriptionActive(const Product& product)
{
    return SecondsOfSubscription(product) > 0;
}

int SubscriptionDaysRemaining(const Product& product)
{
    // The cast cuts off the fraction: with 36 hours left this is 1, and with 20 hours it is 0
    // although the subscription is still active.
    return static_cast<int>(SecondsOfSubscription(product) / Krel::Constants::TimeConstants::SECONDS_IN_DAY);
}

// Tries the sale's own weak pointer first, then the id in its payload. Once the product it points
// to is gone, the search is repeated.
std::shared_ptr<Product> GetOriginalProduct(Product& sale)
{
    if (const auto known = sale.originalProduct.lock())
        return known;
    const std::string id =
        Gamedata::ReadPayload<OriginalProductId>(sale.payload, sale.id).value_or(OriginalProductId()).id;
    const auto original = id.empty() ? nullptr : Neighbour<IProducts>().GetOriginalProductById(id);
    // Failure isn't remembered, so a later call can still succeed.
    if (!original || !original->productInfo)
        return nullptr;
    sale.originalProduct = original;
    return original;
}

std::shared_ptr<const std::vector<ProductDrop>> GetGuildGifts(Product& product)
{
    // Parsed at the first call and kept, so later changes to the two texts don't show. If no entry
    // could be read, the list is empty rather than null.
    if (!product.parsedGuildGifts && !(product.guildGifts.empty() && product.guildProductGiftId.empty()))
        product.parsedGuildGifts = std::make_shared<const std::vector<ProductDrop>>(ParseGuildGifts(product));
    return product.parsedGuildGifts;
}

std::optional<ChestData> GetChestDataForProduct(const Product& product)
{
    return Gamedata::ReadPayload<ChestDataWrapper>(product.payload, product.id).value_or(ChestDataWrapper()).chestData;
}

int GetTotal(const ProductTokens& tokens)
{
    return tokens.inventory + tokens.count;
}

// Takes from inventory before count and stops at zero: 1 and 2 become 0 and 2, then 0 and 1.
void ForceRemoveToken(ProductTokens& tokens)
{
    if (tokens.inventory >= 1)
        --tokens.inventory;
    else if (tokens.count > 0)
        --tokens.count;
}

std::optional<Gamedata::Consumable> MakeConsumable(const ProductDrop& drop)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    if (!gamedata)
        return {};
    std::optional<Gamedata::Consumable> shown;
    if (!drop.key.empty())
        shown = Consumables::FindItemByKey(*gamedata, drop.key);
    else if (const auto* type = Gamedata::FindByPK(gamedata->itemTypes, static_cast<int>(drop.type)))
        shown = Gamedata::MakeConsumable(*gamedata, *type, drop.quantity);
    // The drop overrules game data on id, type and quantity, and sellValue is cleared whatever the
    // item's own value.
    if (shown) {
        shown->id = drop.key;
        shown->type = drop.type;
        shown->quantity = drop.quantity;
        shown->sellValue = 0;
    }
    return shown;
}

Gamedata::Consumable ToConsumable(const ProductDrop& drop)
{
    return MakeConsumable(drop).value_or(
        Gamedata::Consumable{.id = drop.key, .type = drop.type, .quantity = drop.quantity});
}

std::string GetLayout(const ProductDrop& drop)
{
    const bool isCurrency = drop.type == Types::SOFT_CURRENCY || drop.type == Types::HARD_CURRENCY;
    if (drop.type == Types::CARD)
        return "card_bundle";
    // "gold_chest" of some other type counts as a chest, but a currency with that key stays a
    // currency. Cards have returned already.
    const bool isChest = drop.type == Types::CHEST || (!isCurrency && drop.key.find("chest") != std::string::npos);
    return isChest ? "chest_bundle" : "currency_bundle";
}

} // namespace Tzor::Client::Model
