#pragma once
// The platform's store, as a port. It answers later, on the main thread, by messages with one text to the scene object
// named "InAppPurchaseManager"; InAppPurchase_Android lists them. Each function's comment names the messages that
// answer it.
//
// The desktop's is a test store that charges nothing. It is available only while the game server is on this machine. It
// takes a product's price from the end of its SKU, in cents: "vortiglade.dew_handful.499". Any other costs 99 cents.

#include <memory>
#include <string>

namespace Krel {

class BillingPlugin
{
public:
    static constexpr char RECEIVER[] = "InAppPurchaseManager";

    virtual ~BillingPlugin() = default;

    virtual void InitializeIAB(const std::string& key) = 0; // answer: BillingReady
    virtual bool IsBillingAvailable() = 0;
    // Answers: CacheOldProducts for each owned purchase, then StartupProductsReady.
    virtual void GetInitialProducts() = 0;
    virtual void GetProducts(const std::string& skusAsJson) = 0; // answer: ProductCallback
    virtual void PurchaseProduct(const std::string& sku) = 0;    // answer: PurchaseCallback or ConsumePurchaseCallback
    virtual void ConsumeProduct(const std::string& sku) = 0;     // no answer; lets the player buy the product again

    static std::unique_ptr<BillingPlugin> Desktop();
};

} // namespace Krel
