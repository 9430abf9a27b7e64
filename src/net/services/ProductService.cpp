/*
 * Sends the store's requests: products, chests, subscriptions, the prism shop, essence, stickers
 * and stamp events. Purchases and claims that yield drops pass them to the callback, and the
 * caller has to apply them; ClaimStampEvent is the exception and applies them itself. The prism
 * shop calls share one answer type, an optional shop, so a caller can treat a fetch, a paid
 * refresh and a purchase alike.
 */
#include "net/services/ProductService.h"

#include "net/requests/Endpoints.h"
#include "net/services/Drops.h"

namespace Tzor::Client {

void ProductService::List(Answer<Model::ProductWrapper> callback)
{
    Send(Endpoints::PRODUCTS, {}, std::move(callback));
}

void ProductService::GetProductsAndPrismShop(Answer<std::optional<Model::StoreResponse>> callback)
{
    SendForUpdate(Endpoints::STORE, {}, std::move(callback));
}

void ProductService::Buy(const Model::BuyProductRequest& request, Drops callback)
{
    Send(Endpoints::BUY_PRODUCT, request, std::move(callback));
}

void ProductService::BuyPVPChestWithTimer(const std::string& productId, Drops callback)
{
    // Names the one field that matters for a timed chest; the request's other fields keep their
    // defaults.
    Send(Endpoints::BUY_TIMED_CHEST, {.productId = productId}, std::move(callback));
}

void ProductService::StartPVPChestTimer(const std::string& recipeId, const std::string& productId, Done callback)
{
    Send(Endpoints::START_CHEST_TIMER, {{"recipe_id", recipeId}, {"product_id", productId}}, std::move(callback));
}

void ProductService::ClaimStarChest(Drops callback)
{
    Send(Endpoints::CLAIM_STAR_CHEST, {}, std::move(callback));
}

void ProductService::ClaimSubscription(const std::string& productId, Drops callback)
{
    Send(Endpoints::CLAIM_SUBSCRIPTION, {{"product_id", productId}}, std::move(callback));
}

void ProductService::GetPrismShop(Shop callback)
{
    SendForUpdate(Endpoints::PRISM_SHOP, {}, std::move(callback));
}

void ProductService::PayToRefreshPrismShop(Shop callback)
{
    SendForUpdate(Endpoints::REFRESH_PRISM_SHOP, {}, std::move(callback));
}

void ProductService::BuyPrismShopItem(const Model::PrismShopItem& item, Shop callback)
{
    SendForUpdate(Endpoints::BUY_PRISM_ITEM, item, std::move(callback));
}

void ProductService::BuyMultiplePrismShopItems(Model::PrismShopItem item, Shop callback)
{
    // The item was passed by value, so the flag is set on a copy and the caller's item can still
    // be used for a single purchase.
    item.buyMulti = true;
    BuyPrismShopItem(item, std::move(callback));
}

void ProductService::IsTapdaqRewardsReady(const std::string& productId, Done callback)
{
    // The spelling of field names differs between requests: productId here, product_id in
    // ClaimSubscription. Copy them exactly from the request concerned.
    Send(Endpoints::AD_REWARD_READY, {{"productId", productId}}, std::move(callback));
}

void ProductService::PurchaseEssence(int essenceQuantity, Done callback)
{
    Send(Endpoints::BUY_ESSENCE, {{"qty", essenceQuantity}}, std::move(callback));
}

void ProductService::PurchaseSticker(const std::string& stickerId, const std::string& currencyType, int currencyAmount,
                                     Done callback)
{
    // The quantity is the amount of currency, not the number of stickers.
    Send(Endpoints::BUY_STICKER, {{"stickerId", stickerId}, {"type", currencyType}, {"qty", currencyAmount}},
         std::move(callback));
}

void ProductService::ClaimStampEvent(const std::string& type, const std::string& eventId,
                                     Answer<Model::ClaimStampEventResponse> callback)
{
    Send(Endpoints::CLAIM_STAMP_EVENT, {{"type", type}, {"eventId", eventId}},
         [callback = std::move(callback)](const Error& error, const Model::ClaimStampEventResponse& result) {
             // The drops are applied before the callback, so a screen that refreshes there shows
             // the new amounts. After an error nothing is applied, but the callback still runs.
             if (!error)
                 UpdateClientWithDrops(result.drops);
             callback(error, result);
         });
}

} // namespace Tzor::Client
