/*
 * Answers the calls of BillingPlugin with products made up from their SKUs and receipts signed on
 * the spot. A purchase is stored under OWNED_KEY from its confirmation until ConsumeProduct
 * removes it, so GetInitialProducts can report it after a restart. Answers leave through
 * TellBridge, as queued messages. InitializeIAB must come first, since availability and signatures
 * need its key.
 */
#include "data/store/ReceiptFormats.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Neighbour.h"
#include "foundation/events/MainThreadManager.h"
#include "foundation/storage/Digest.h"
#include "foundation/storage/StoredRecord.h"
#include "foundation/text/Culture.h"
#include "net/client/ClientManager.h"
#include "net/transport/Url.h"
#include "simulation/data/ParseNumber.h"
#include "store/ITestStoreScreens.h"
#include "store/billing/BillingPlugin.h"

namespace Krel {

namespace {

using Tzor::Client::Model::ProductInfo;

// A real store remembers on its own servers what a player owns; the test store remembers it on the device.
constexpr char OWNED_KEY[] = "test_store_owned";
using OwnedPurchases = std::map<std::string, std::string>; // signed receipts by SKU

OwnedPurchases ReadOwned()
{
    return Tzor::Trevane::ReadStored<OwnedPurchases>(OWNED_KEY);
}

void WriteOwned(const OwnedPurchases& owned)
{
    Tzor::Trevane::WriteStored(OWNED_KEY, owned);
    Engine::Preferences::Instance().Flush();
}

void TellBridge(const char* handler, std::string text)
{
    // The receiver is looked up when the event runs, so the answer goes to the bridge that exists
    // by then and is dropped if there is none. Only the pointer in handler is captured, so its
    // text must outlive the event, as a literal does.
    Tzor::Trevane::MainThreadManager::Instance().QueueEvent([handler, text = std::move(text)] {
        if (Engine::SceneObject* receiver = Engine::World::Instance().Find(BillingPlugin::RECEIVER))
            receiver->SendMessage(handler, text);
    });
}

ProductInfo Describe(const std::string& sku)
{
    // "vortiglade.dew_handful.499" gives 499 cents. Without a dot, npos + 1 is 0 and the whole SKU
    // is tried as a number.
    const int cents = Tzor::Simulation::ParseNumber<int>(sku.substr(sku.rfind('.') + 1)).value_or(99);
    // 499 cents become a priceVal of 4,990,000, in millionths of a dollar, which ProductCallback
    // divides back to 4.99.
    return {.id = sku,
            .price = Tzor::Trevane::Culture::Current().FormatPrice(cents / 100.0, "USD"),
            .priceVal = static_cast<float>(cents) * 10'000,
            .currency = "USD"};
}

class TestStore : public BillingPlugin
{
    void InitializeIAB(const std::string& newKey) override
    {
        // The key is stored first because IsBillingAvailable, called next, needs it.
        key = newKey;
        TellBridge("BillingReady", IsBillingAvailable() ? "true" : "false");
    }

    bool IsBillingAvailable() override
    {
        const auto server = Tzor::Client::ParseUrl(Tzor::Client::ClientManager::Instance().GetURI());
        return server && server->IsLoopback() && !key.empty();
    }

    void GetInitialProducts() override
    {
        // The receipts are queued before StartupProductsReady, which marks the bridge as
        // initialized.
        for (const auto& [sku, message] : ReadOwned())
            TellBridge("CacheOldProducts", message);
        TellBridge("StartupProductsReady", "");
    }

    void GetProducts(const std::string& skusAsJson) override
    {
        std::vector<ProductInfo> products;
        for (const std::string& sku : Json::Parse<std::vector<std::string>>(skusAsJson))
            products.push_back(Describe(sku));
        TellBridge("ProductCallback", Json::WriteText(products));
    }

    void PurchaseProduct(const std::string& sku) override
    {
        // A SKU stays owned until it is consumed. The word "Error" makes the bridge's
        // RunValidation report a failure.
        if (ReadOwned().contains(sku))
            return TellBridge("PurchaseCallback", "Error: already owned");
        const ProductInfo product = Describe(sku);
        // The key is copied into the callback, which then needs nothing from this object when the
        // player answers.
        Tzor::Client::Neighbour<ITestStoreScreens>().ConfirmTestPurchase(product, [sku, key = key](bool isConfirmed) {
            if (!isConfirmed)
                return TellBridge("PurchaseCallback", "Cancel");
            // Read anew, since the stored purchases may have changed while the question was open.
            OwnedPurchases owned = ReadOwned();
            owned[sku] = Tzor::Client::Model::SignTestPurchase(
                {.orderId = Tzor::Trevane::ToHex(Tzor::Trevane::RandomBytes(12)),
                 .productId = sku,
                 .purchaseTime = static_cast<int64_t>(Engine::Clock::Instance().UtcTime() * 1000)},
                key);
            // Stored before the bridge is told: if the game ends before the purchase is consumed,
            // the next start reports it again.
            WriteOwned(owned);
            TellBridge("ConsumePurchaseCallback", owned[sku]);
        });
    }

    void ConsumeProduct(const std::string& sku) override
    {
        OwnedPurchases owned = ReadOwned();
        owned.erase(sku);
        WriteOwned(owned);
    }

    std::string key;
};

} // namespace

std::unique_ptr<BillingPlugin> BillingPlugin::Desktop()
{
    return std::make_unique<TestStore>();
}

} // namespace Krel
