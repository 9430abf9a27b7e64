/*
 * Passes prices, purchases and receipts between ProductsManager and the platform's plugin.
 * Initialize makes the scene object that receives the plugin's messages; BillingReady then asks
 * for old purchases, and StartupProductsReady ends the start. Price requests wait in a queue that
 * ProductCallback serves from the front. A purchase goes from PurchaseItem through the plugin to
 * RunValidation, which hands the receipt to ProductsManager.
 */
#include "store/billing/InAppPurchaseManager.h"

#include "data/store/ReceiptFormats.h"
#include "engine/Port.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/text/Base64.h"
#include "store/ProductsManager.h"
#include "store/billing/BillingPlugin.h"
#include "json/Json.h"

namespace Krel {

namespace {

const Engine::ComponentClasses<InAppPurchase_Android> billingClass;

BillingPlugin& Plugin()
{
    return Engine::Port<BillingPlugin>::Get();
}

bool Mentions(const std::string& text, std::string_view word)
{
    return text.find(word) != std::string::npos;
}

} // namespace

void InAppPurchaseManager::Initialize(const std::string& key)
{
    if (InAppPurchaseManager* present = Existing()) {
        if (present->srcKey == key)
            return;
        present->Object().Destroy();
    }
    Engine::SceneObject& object = Engine::World::Instance().Create(BillingPlugin::RECEIVER);
    object.keptAcrossScenes = true;
    InAppPurchaseManager& bridge = object.Add<InAppPurchase_Android>();
    // The key is kept as it came, because the check above compares it with the next one as it
    // comes; the plugin gets the unscrambled form.
    bridge.srcKey = key;
    // This comes last, since the answer, BillingReady, needs the object that was just made.
    Plugin().InitializeIAB(Tzor::Client::Model::UnscrambleBillingKey(key));
}

void InAppPurchaseManager::Consume(const std::string& sku)
{
    Plugin().ConsumeProduct(sku);
}

void InAppPurchase_Android::OnDestroy()
{
    // Requests still waiting get an empty answer. The queue is emptied first, so a completion that
    // asks for prices again doesn't change the list being walked.
    for (const auto& completion : std::exchange(priceRequests, {}))
        completion({});
}

void InAppPurchase_Android::BillingReady(const std::string& result)
{
    isBillingAvailable = Plugin().IsBillingAvailable();
    // With "true" the start ends later, in StartupProductsReady, after the old purchases.
    // Otherwise they aren't asked for and that message won't follow, so it ends here.
    if (result == "true")
        Plugin().GetInitialProducts();
    else
        isBillingInitialized = true;
}

void InAppPurchase_Android::GetProducts(const std::vector<std::string>& skus,
                                        std::function<void(const Prices&)> completion)
{
    productList.clear();
    if (!isBillingAvailable)
        return completion({});
    priceRequests.push_back(std::move(completion));
    Plugin().GetProducts(Json::WriteText(skus));
}

void InAppPurchase_Android::ProductCallback(const std::string& text)
{
    // An error or unreadable text leaves the list empty, yet the completion still runs, with no
    // prices.
    productList.clear();
    try {
        if (!Mentions(text, "Error"))
            for (ProductInfo& info : Json::Parse<std::vector<ProductInfo>>(text)) {
                info.priceVal /= 1'000'000;
                productList.emplace(info.id, info);
            }
    } catch (const Json::Error& error) {
        Engine::LogError("the platform's prices can't be read: {}", error.what());
    }
    if (priceRequests.empty())
        return;
    // The completion is taken off the queue before the call and given a copy of the list, because
    // it may call GetProducts, which adds to the queue and clears productList.
    const auto completion = std::move(priceRequests.front());
    priceRequests.pop_front();
    completion(Prices(productList));
}

void InAppPurchase_Android::PurchaseItem(const std::shared_ptr<Tzor::Client::Model::Product>& bought)
{
    Tzor::Client::Neighbour<Tzor::Client::IClientDisplay>().HideLoading(Tzor::Client::LoadingView::SERVER);
    if (!isBillingAvailable)
        return ProductsManager::Instance().PurchaseFailed("Error: billing isn't available");
    // RunValidation compares the receipt with this product, so it is set before the plugin can
    // answer.
    product = bought;
    Plugin().PurchaseProduct(product->productBundleId);
}

void InAppPurchase_Android::RunValidation(const std::string& info, bool consume)
{
    ProductsManager& catalogue = ProductsManager::Instance();
    if (Mentions(info, "Error") || Mentions(info, "Cancel"))
        return catalogue.PurchaseFailed(info);

    // `info` names the product that was paid for. That may be an earlier purchase than the latest.
    const auto purchase = Tzor::Client::Model::ParseReceipt(info);
    // A receipt that can't be parsed is put down to the latest purchase, if there is one. If the
    // latest is "a.499" and the receipt names "b.99", the catalogue is searched for "b.99"
    // instead.
    const bool isLatest = product && (!purchase || purchase->productId == product->productBundleId);
    const auto paid = isLatest ? product : catalogue.FindProductByBundleId(purchase ? purchase->productId : "");
    if (!paid) {
        CacheOldProducts(info); // kept for the next login, when the catalogue may have the product
        return catalogue.PurchaseFailed("Error: unknown product");
    }
    catalogue.CallBuyProduct(paid, false, Tzor::Trevane::ToBase64(info),
                             [consume, sku = paid->productBundleId](const Tzor::Client::Error& error, const auto&) {
                                 // While the server hasn't decided, the purchase stays owned, so
                                 // the platform can report it again at a later start. The SKU is a
                                 // copy, as product may have changed by then.
                                 if (consume && ProductsManager::IsDecided(error))
                                     Consume(sku);
                             });
}

void InAppPurchase_Android::CacheOldProducts(const std::string& info)
{
    const auto purchase = Tzor::Client::Model::ParseReceipt(info);
    if (!purchase)
        return Engine::LogError("AndroidReceipt: Unable to parse Receipt");
    const ItemsToRestore item{purchase->productId, Tzor::Trevane::ToBase64(info)};
    // The same receipt can arrive more than once, from the platform and from RunValidation, but is
    // listed once.
    if (std::ranges::count(itemList, item) == 0)
        itemList.push_back(item);
}

} // namespace Krel
