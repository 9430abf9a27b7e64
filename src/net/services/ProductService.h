#pragma once
// The store's requests to the server. Keeps no state: ProductsManager holds the catalogue and controls each purchase.

#include "model/store/Product.h"
#include "model/store/Purchase.h"
#include "net/requests/Service.h"

namespace Tzor::Client {

class ProductService : public Service
{
public:
    using Service::Service;
    using Drops = Answer<Model::ProductDropWrapper>;
    using Shop = Answer<std::optional<Model::PrismShop>>; // empty if the reply has no card shop

    void List(Answer<Model::ProductWrapper> callback);
    void GetProductsAndPrismShop(Answer<std::optional<Model::StoreResponse>> callback); // empty if the reply has none

    void Buy(const Model::BuyProductRequest& request, Drops callback);
    void BuyPVPChestWithTimer(const std::string& productId, Drops callback);
    void StartPVPChestTimer(const std::string& recipeId, const std::string& productId, Done callback);
    void ClaimStarChest(Drops callback);
    void ClaimSubscription(const std::string& productId, Drops callback);

    void GetPrismShop(Shop callback);
    void PayToRefreshPrismShop(Shop callback);
    void BuyPrismShopItem(const Model::PrismShopItem& item, Shop callback);
    void BuyMultiplePrismShopItems(Model::PrismShopItem item, Shop callback);

    // Answers without an error once the server has granted the reward for a watched ad. Errors aren't shown.
    void IsTapdaqRewardsReady(const std::string& productId, Done callback);
    void IsFyberRewardsReady(const std::string& productId, Done callback) // the same, named after another ad network
    {
        IsTapdaqRewardsReady(productId, std::move(callback));
    }

    void PurchaseEssence(int essenceQuantity, Done callback); // buys soft currency with hard currency
    void PurchaseSticker(const std::string& stickerId, const std::string& currencyType, int currencyAmount,
                         Done callback);

    // When ClaimStampEvent answers, the player already has the drops.
    void ClaimStampEvent(const std::string& type, const std::string& eventId,
                         Answer<Model::ClaimStampEventResponse> callback);
};

} // namespace Tzor::Client
