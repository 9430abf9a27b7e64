#pragma once
// The bridge between the catalogue and the platform's store (BillingPlugin): it fetches prices, starts purchases, has
// the server judge their receipts, and consumes them once the server has decided. The first reply that brings a billing
// key makes the bridge, and a reply with another key replaces it. Main thread only.

#include "engine/scene/Singleton.h"
#include "model/store/Product.h"

#include <deque>
#include <map>

namespace Krel {

class InAppPurchaseManager : public Engine::Singleton<InAppPurchaseManager>
{
public:
    using ProductInfo = Tzor::Client::Model::ProductInfo;
    using Prices = std::map<std::string, ProductInfo>; // by SKU

    // A purchase that the platform still reports as owned.
    struct ItemsToRestore
    {
        std::string bundleId;
        std::string token; // the purchase's receipt
        bool operator==(const ItemsToRestore&) const = default;
    };

    // The key is the value of the header "android-key". With the same value again, the bridge and a purchase under way
    // are kept.
    static void Initialize(const std::string& key);
    static bool InAppPurchaseAvailable() { return Existing() && Existing()->isBillingAvailable; }
    static void Consume(const std::string& sku);

    bool IsBillingAvailable() const { return isBillingAvailable; }
    bool IsBillingInitialized() const { return isBillingInitialized; } // also true if billing can't start
    const Prices& ProductList() const { return productList; }

    // Answers exactly once; without prices if billing isn't available.
    virtual void GetProducts(const std::vector<std::string>& skus, std::function<void(const Prices&)> completion) = 0;
    // ProductsManager hears how the purchase ends.
    virtual void PurchaseItem(const std::shared_ptr<Tzor::Client::Model::Product>& product) = 0;

    std::vector<ItemsToRestore> TakeItemsToRestore() { return std::exchange(itemList, {}); }

protected:
    bool isBillingAvailable = false;
    bool isBillingInitialized = false;
    Prices productList;
    std::vector<ItemsToRestore> itemList;

private:
    std::string srcKey; // the key that Initialize got
};

class InAppPurchase_Android : public InAppPurchaseManager
{
public:
    void GetProducts(const std::vector<std::string>& skus, std::function<void(const Prices&)> completion) override;
    void PurchaseItem(const std::shared_ptr<Tzor::Client::Model::Product>& product) override;

    // The plugin calls these functions by their names.
    void BillingReady(const std::string& result);
    void StartupProductsReady() { isBillingInitialized = true; }
    void ProductCallback(const std::string& text);
    void PurchaseCallback(const std::string& info) { RunValidation(info, false); }
    void ConsumePurchaseCallback(const std::string& info) { RunValidation(info, true); }
    void CacheOldProducts(const std::string& info);
    void ClearCacheProducts() { itemList.clear(); }

    template <class F> static void Fields(F& f)
    {
        f.Method("BillingReady", &InAppPurchase_Android::BillingReady);
        f.Method("StartupProductsReady", &InAppPurchase_Android::StartupProductsReady);
        f.Method("ProductCallback", &InAppPurchase_Android::ProductCallback);
        f.Method("PurchaseCallback", &InAppPurchase_Android::PurchaseCallback);
        f.Method("ConsumePurchaseCallback", &InAppPurchase_Android::ConsumePurchaseCallback);
        f.Method("CacheOldProducts", &InAppPurchase_Android::CacheOldProducts);
        f.Method("ClearCacheProducts", &InAppPurchase_Android::ClearCacheProducts);
    }

private:
    void OnDestroy() override;
    void RunValidation(const std::string& info, bool consume);

    std::shared_ptr<Tzor::Client::Model::Product> product;        // the product of the latest purchase
    std::deque<std::function<void(const Prices&)>> priceRequests; // the plugin answers them in order
};

} // namespace Krel
