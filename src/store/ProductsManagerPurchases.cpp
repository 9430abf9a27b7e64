// Purchases of ProductsManager, and the receipts that are left from earlier runs.

#include "data/player/AnalyticsManager.h"
#include "engine/device/Preferences.h"
#include "engine/scene/SceneObject.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "model/gamedata/Store.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/ICards.h"
#include "net/services/Drops.h"
#include "net/services/ProductService.h"
#include "store/ProductsManager.h"
#include "store/UnconfirmedPurchases.h"
#include "store/ads/RewardedAds.h"
#include "store/billing/InAppPurchaseManager.h"

namespace Krel {

using namespace Tzor::Client;

namespace {

ProductService& StoreService()
{
    return ClientManager::Instance().Get<ProductService>();
}

void ReportPaidPurchase(const Model::Product& product, const Model::ProductDropWrapper& result)
{
    // The analytics event is skipped if no manager exists, but the flag for a paying player is set
    // in either case.
    if (const AnalyticsManager* analytics = AnalyticsManager::Existing())
        analytics->ReportRevenueEvent(product, result.receipt);
    Engine::Preferences::Instance().SetInt(Constants::HAS_PAID_KEY, 1);
}

} // namespace

void ProductsManager::BuyProduct(const ProductPtr& product, Drops callback)
{
    if (!IsIAP(*product)) {
        // A product with no row in the game data counts as an ordinary one and is bought. Free
        // tokens are used whenever the total is above 0, so the product's currency is spent only
        // once they have run out.
        if (const CatalogData* row = GetCatalogData(*product); !row || row->category != "VIDEO_AD")
            CallBuyProduct(product, product->tokens && GetTotal(*product->tokens) > 0, {}, std::move(callback));
    } else if (product->productBundleId.empty() || !InAppPurchaseManager::InAppPurchaseAvailable()) {
        // The answer comes before the function returns, and a callback that still waits for
        // another real-money purchase stays in place.
        callback(ResponseError{.message = "Invalid Product ID", .silent = true}, {});
    } else {
        // Only one real-money purchase can wait at a time. The new callback is stored before the
        // old one is answered with Aborted, so each gets its own answer.
        if (const Drops replaced = std::exchange(inAppPurchaseCallback, std::move(callback)))
            replaced(ResponseError::Aborted(), {});
        // Set before the platform is asked, because the server's reply is matched to the waiting
        // buyer by this id.
        inAppPurchaseId = product->id;
        InAppPurchaseManager::Instance().PurchaseItem(product);
    }
}

void ProductsManager::CallBuyProduct(const ProductPtr& product, bool useFreeTokens,
                                     const std::optional<std::string>& receipt, Drops callback)
{
    // Comes before the request, so that what is stored dates from before the reply's drops are
    // applied.
    Neighbour<ICards>().StorePreviousCardIds();
    // The receipt is on the disk before the request leaves. If the game ends before the reply,
    // ValidateOldReceipts finds it at a later login.
    if (receipt && IsIAP(*product))
        StoreLocalPurchase(product->id, *receipt);
    StoreService().Buy({product->id, receipt, useFreeTokens},
                       BuyProductCallback(product, useFreeTokens, receipt, std::move(callback)));
}

bool ProductsManager::IsDecided(const Error& error)
{
    // Only 400 to 419 count as a final refusal: 404 is decided, while 420 or 500 leaves the
    // receipt stored for another attempt.
    return !error || (error->statusCode >= 400 && error->statusCode <= 419);
}

// Builds the handler for the replies to CallBuyProduct and BuyPVPChestWithTimer. It first settles
// the receipt, then applies drops and tokens, and only then calls back, so callers see the
// player's new state. It captures copies of its arguments, since the reply comes after the caller
// has returned.
ProductsManager::Drops ProductsManager::BuyProductCallback(ProductPtr product, bool useFreeTokens,
                                                           std::optional<std::string> receipt, Drops callback)
{
    return [=, self = Engine::Handle(this)](const Error& error, const Model::ProductDropWrapper& result) {
        // If the manager is gone, the reply is dropped and a stored receipt stays for a later
        // login.
        ProductsManager* manager = self.Get();
        if (!manager)
            return;
        const bool isPaid = receipt && IsIAP(*product);
        // An undecided error keeps the record. The deletion comes before the callbacks, so none of
        // them still finds a settled receipt in the store.
        if (isPaid && IsDecided(error))
            DeleteLocalPurchase(*receipt);
        if (!error) {
            UpdateClientWithDrops(result.drops.value_or(std::vector<Model::ProductDrop>()));
            if (useFreeTokens && result.tokens)
                manager->UpdateTokens(*product, *result.tokens, true);
            // A purchase can change products whose row has growth, so the list is fetched again.
            // Nobody waits for this fetch, hence the empty callback.
            if (const CatalogData* row = GetCatalogData(*product); row && !row->growth.empty())
                manager->GetProductsList([](const Error&) {});
        }
        // The receipt of an earlier run may be answered while the player is buying something else.
        const bool isAwaited = isPaid && product->id == manager->inAppPurchaseId;
        // The buyer is whoever called BuyProduct; the callback below belongs to whoever called
        // CallBuyProduct. The member is emptied before the call, so a buyer that starts another
        // purchase from its callback doesn't lose the new one.
        if (const Drops buyer = isAwaited ? std::exchange(manager->inAppPurchaseCallback, nullptr) : nullptr)
            buyer(error, result);
        if (callback)
            callback(error, result);
        if (isPaid && !error)
            ReportPaidPurchase(*product, result);
    };
}

// The caller may hold a product of an earlier fetch, so the catalogue's product of the same id is updated too.
void ProductsManager::UpdateTokens(Product& product, const Model::ProductTokens& tokens, bool withUsedCount) const
{
    for (Product* each : {&product, Find(product.id).get()}) {
        if (!each)
            continue;
        // The reply's maxFreeTokens is ignored if the product already has tokens. With 3 and a
        // used count of 4 held, a reply with a used count of 5 gives 3 and 5 if withUsedCount is
        // set, otherwise 3 and 4. If both pointers lead to the same product, the second pass
        // changes nothing.
        const Model::ProductTokens held = each->tokens.value_or(tokens);
        each->tokens = tokens;
        each->tokens->maxFreeTokens = held.maxFreeTokens;
        each->tokens->totalUsedCount = withUsedCount ? tokens.totalUsedCount : held.totalUsedCount;
    }
}

void ProductsManager::PurchaseFailed(const std::string& text)
{
    // Does nothing if no buyer waits, for example after ResetIAPCallback or once the server's
    // reply has been passed on.
    if (const Drops buyer = std::exchange(inAppPurchaseCallback, nullptr))
        buyer(ResponseError{.message = text, .silent = true}, {});
}

void ProductsManager::ValidateOldReceipts(std::function<void()> done)
{
    // Purchases reported by the platform are stored first, so that the loop below can already send
    // them. Without billing, only the stored ones are considered.
    if (InAppPurchaseManager* billing = InAppPurchaseManager::Existing())
        for (const InAppPurchaseManager::ItemsToRestore& item : billing->TakeItemsToRestore()) {
            // A purchase that is already stored stays as it is: several products can have this SKU, and the record says
            // which of them was bought.
            const bool isStored =
                std::ranges::count(GetLocalPurchases().purchases, item.token, &LocalPurchase::receipt);
            if (const ProductPtr product = FindProductByBundleId(item.bundleId); product && !isStored)
                StoreLocalPurchase(product->id, item.token);
        }

    // Sends the first record whose product is in the catalogue and leaves the others for later
    // calls. CallBuyProduct stores the receipt again, which moves it to the end: with A and B
    // stored, A is sent, and if it stays undecided, the next call starts with B. If nothing can be
    // sent, done is called at once.
    for (const LocalPurchase& purchase : GetLocalPurchases().purchases)
        if (const ProductPtr product = Find(purchase.productId))
            return CallBuyProduct(product, false, purchase.receipt, [product, done](const Error& error, const auto&) {
                // By now the handler has deleted the record of a decided receipt. An undecided one
                // is neither deleted nor consumed, so it can be sent again.
                if (IsDecided(error))
                    InAppPurchaseManager::Consume(product->productBundleId);
                done();
            });
    done();
}

void ProductsManager::StartPVPChestTimer(const std::string& recipeId, const std::string& productId, Done callback)
{
    StoreService().StartPVPChestTimer(recipeId, productId, std::move(callback));
}

void ProductsManager::BuyPVPChestWithTimer(const ProductPtr& product, Drops callback)
{
    Neighbour<ICards>().StorePreviousCardIds();
    // Without a receipt and with false for free tokens, the shared handler only applies the drops
    // and, for a product with growth, fetches the list again.
    StoreService().BuyPVPChestWithTimer(product->id, BuyProductCallback(product, false, {}, std::move(callback)));
}

void ProductsManager::ClaimSubscription(const ProductPtr& product, Drops callback)
{
    StoreService().ClaimSubscription(
        product->id, [=, self = Engine::Handle(this)](const Error& error, const Model::ProductDropWrapper& result) {
            if (!error && self) {
                // The used count that the product held is kept, unlike after a purchase with free
                // tokens.
                if (result.tokens)
                    self.Get()->UpdateTokens(*product, *result.tokens, false);
                product->subscriptionNextClaimAt = result.subscriptionNextClaimAt;
            }
            callback(error, result);
        });
}

void ProductsManager::ClaimStarChest(Drops callback)
{
    StoreService().ClaimStarChest(std::move(callback));
}

// The server answers with a shop, not with drops, so what was bought has to be passed in and is
// added here. The drops come before the answer and the broadcast, so that both find them with the
// player.
ProductsManager::Shop ProductsManager::AfterPrismPurchase(Model::ProductDrop bought, Shop callback)
{
    return [bought, answer = PrismCallback(std::move(callback))](const Error& error, const auto& shop) {
        using namespace Tzor::Trevane;
        if (!error)
            UpdateClientWithDrops({bought});
        answer(error, shop);
        if (!error)
            GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::PRODUCT_PURCHASE_SUCCESSFUL);
    };
}

void ProductsManager::BuyPrismShopItem(const Model::PrismShopItem& item, Shop callback)
{
    StoreService().BuyPrismShopItem(item, AfterPrismPurchase(item, std::move(callback)));
}

void ProductsManager::BuyMultiplePrismShopItems(const Model::PrismShopItem& item, Shop callback)
{
    // Only the copy that is credited gets the full quantity; the request carries the item
    // unchanged. An item with quantity 1 and maxQuantity 5 credits 5.
    Model::ProductDrop bought = item;
    bought.quantity = item.maxQuantity;
    StoreService().BuyMultiplePrismShopItems(item, AfterPrismPurchase(bought, std::move(callback)));
}

void ProductsManager::PurchaseEssence(int quantity, Done callback)
{
    StoreService().PurchaseEssence(quantity, std::move(callback));
}

void ProductsManager::PurchaseSticker(const std::string& stickerId, const std::string& currencyType, int currencyAmount,
                                      Done callback)
{
    StoreService().PurchaseSticker(stickerId, currencyType, currencyAmount, std::move(callback));
}

void ProductsManager::RequestPVPChestAd(Drops callback)
{
    // The ad's answer is just an error or none, so the drops passed on are empty even on success.
    Object().Get<RewardedAds>()->Request("TAPDAQ_PVP_CHEST", [callback](const Error& error) { callback(error, {}); });
}

void ProductsManager::RequestFreeChestUpgrade(Drops callback)
{
    Object().Get<RewardedAds>()->Request("TAPDAQ_FREE_UPGRADE",
                                         [callback](const Error& error) { callback(error, {}); });
}

} // namespace Krel
