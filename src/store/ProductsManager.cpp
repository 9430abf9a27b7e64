/*
 * Keeps the store's catalogue and the prism shop, and answers questions about products and prices.
 * A fetched product list first gets its real-money prices in UpdateProductsWithIAP. Then
 * UpdateProducts replaces `products` and `productsMap` together, announces a new special offer and
 * puts sales in their places. The list and the map share their product objects, so a change made
 * through one shows in the other, but the copies that SubstituteSales inserts are in the list
 * alone. Network callbacks hold a Handle to the manager, since it may be gone when the answer
 * arrives.
 */
#include "store/ProductsManager.h"

#include "data/events/StampEventsManager.h"
#include "data/gamedata/TableLookup.h"
#include "data/notifications/NotificationsManager.h"
#include "data/player/PlayerRecords.h"
#include "engine/device/Preferences.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/CurrencySymbol.h"
#include "foundation/text/Text.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/requests/LoadingScope.h"
#include "net/services/ProductService.h"
#include "store/ads/RewardedAds.h"
#include "store/billing/InAppPurchaseManager.h"
#include "json/Find.h"

namespace Krel {

using namespace Tzor::Client;
using Consumables::Types;
using Tzor::Events::NotificationsManager;
using Tzor::Events::NotificationType;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

const Engine::ComponentClasses<ProductsManager> productsManagerClass;

// A real-money product has no productInfo until the platform has told its price.
bool IsDisplayable(const Model::Product& product)
{
    return !IsIAP(product) || product.productInfo;
}

// The key of a preference of the present player. Empty while nobody is logged in.
std::string PlayersKey(const char* suffix)
{
    const Model::User* user = ClientManager::Instance().User();
    return user ? user->id.value_or("") + suffix : "";
}

// Registers the manager of stamp events on first use. OnDestroy removes it again if it was ever
// made.
StampEventsManager& StampEvents()
{
    if (!ServiceLocator::IsRegistered<StampEventsManager>())
        ServiceLocator::Register(std::make_shared<StampEventsManager>());
    return *ServiceLocator::Get<StampEventsManager>();
}

} // namespace

void ProductsManager::OnCreate()
{
    ServiceLocator::Register<UI::IStoreProvider>(*this);
    ServiceLocator::Register<IProducts>(*this);
    ServiceLocator::Register<IBilling>(*this);
    Object().Add<RewardedAds>();
}

void ProductsManager::OnDestroy()
{
    ServiceLocator::Unregister<UI::IStoreProvider>(*this);
    ServiceLocator::Unregister<IProducts>(*this);
    ServiceLocator::Unregister<IBilling>(*this);
    if (const auto* stampEvents = ServiceLocator::Get<StampEventsManager>())
        ServiceLocator::Unregister(*stampEvents);
}

void ProductsManager::Initialize(const std::string& key)
{
    InAppPurchaseManager::Initialize(key);
}

bool ProductsManager::IsBillingInitialized() const
{
    // Existing is checked first, so the answer is simply false while there is no billing manager.
    return InAppPurchaseManager::Existing() && InAppPurchaseManager::Instance().IsBillingInitialized();
}

void ProductsManager::GetStore(Done onComplete)
{
    // `this` is touched only on success, which GetProductsAndPrismShop reports only while the
    // manager exists.
    GetProductsAndPrismShop([this, onComplete = std::move(onComplete)](const Error& error) {
        if (!error)
            onGetStoreComplete.Call();
        if (onComplete)
            onComplete(error);
    });
}

void ProductsManager::GetProductsAndPrismShop(Done callback)
{
    ClientManager::Instance().Get<ProductService>().GetProductsAndPrismShop(
        [self = Engine::Handle(this), callback](const Error& error, const std::optional<Model::StoreResponse>& store) {
            if (error || !self)
                return callback(error ? error : ResponseError::Aborted());
            if (!store) // the catalogue stays as it is
                return callback({});
            // The prism shop and the stamp events are taken over even if the products turn out to
            // be missing, which is reported as an error further down.
            self.Get()->UpdatePrismShop(store->prismShop);
            StampEvents().UpdateEvents(store->userStampEvents);
            if (store->products)
                return self.Get()->UpdateProductsWithIAP(*store->products, [callback] { callback({}); });
            const ResponseError missing{.message = "ID_ERROR_PROCESSING_REQUEST"};
            ClientErrorManager::Instance().ShowErrorMessage(missing.message);
            callback(missing);
        });
}

// Fetches the products alone: the prism shop, the stamp events and the listeners of GetStore are
// left out. An empty list counts as a failure and keeps the old catalogue.
void ProductsManager::GetProductsList(Done callback)
{
    ClientManager::Instance().Get<ProductService>().List(
        [self = Engine::Handle(this), callback](const Error& error, const Model::ProductWrapper& list) {
            if (error || !self || list.products.empty())
                return callback(error ? error : ResponseError::Aborted());
            self.Get()->UpdateProductsWithIAP(list.products, [callback] { callback({}); });
        });
}

// With billing, the old catalogue stays in place until the prices are in. If there are no bundle
// ids or no billing manager, the list is taken over at once. Real-money products that still lack a
// price are then left out by Products.
void ProductsManager::UpdateProductsWithIAP(ProductList list, std::function<void()> done)
{
    std::vector<std::string> skus;
    for (const ProductPtr& product : list)
        if (!product->productBundleId.empty())
            skus.push_back(product->productBundleId);
    InAppPurchaseManager* billing = InAppPurchaseManager::Existing();
    if (skus.empty() || !billing) {
        UpdateProducts(std::move(list));
        return done();
    }
    billing->GetProducts(skus, [self = Engine::Handle(this), list, done,
                                loading = std::make_shared<LoadingScope>(LoadingScope::BLOCKING)](
                                   const InAppPurchaseManager::Prices& prices) mutable {
        // Lets go of the blocking scope before done() runs, so that it doesn't cover what the
        // caller does next.
        loading.reset();
        for (const ProductPtr& product : list)
            if (const auto price = prices.find(product->productBundleId); price != prices.end())
                product->productInfo = price->second;
        if (!self)
            return;
        self.Get()->UpdateProducts(list);
        done();
    });
}

void ProductsManager::UpdateProducts(ProductList list)
{
    products = std::move(list);
    ++revision;
    productsMap.clear();
    // The first product wins if two share an id. The map is filled before SubstituteSales, so a
    // sale's id leads to the sale as it was received, not to its copy.
    for (const ProductPtr& product : products)
        productsMap.emplace(product->id, product);
    // Must come before SubstituteSales, which gives sales other categories and hides some
    // products.
    AnnounceNewSpecial();
    SubstituteSales();
}

// Stores a badge if the player hasn't been told of the first special offer. A preference holds the end (`expiresAt`) of
// the offer that was announced last, so an offer that returns with another end counts as new.
void ProductsManager::AnnounceNewSpecial() const
{
    const auto special = std::ranges::find_if(products, [](const ProductPtr& product) {
        using enum ProductCategory;
        return IsIn(*product, TARGETED_OFFER) || IsIn(*product, SPECIALS) || IsIn(*product, OFFER);
    });
    const std::string key = PlayersKey("_NEW_SPECIAL_EXPIRES_AT");
    Engine::Preferences& preferences = Engine::Preferences::Instance();
    // Only the first special in the catalogue's order counts. With 1000 stored, an offer that ends
    // at 1000 is passed over, while one that ends at 2000 stores a badge and then 2000.
    if (special == products.end() || key.empty() ||
        (preferences.HasKey(key) && preferences.GetInt(key) == (*special)->expiresAt))
        return;
    NotificationsManager::Instance().StoreNewNotification(NotificationType::STORE, "NewSpecial", 1);
    preferences.SetInt(key, (*special)->expiresAt);
}

// Puts a copy of each sale where its regular product is, in the regular product's category, and hides that product.
void ProductsManager::SubstituteSales()
{
    // The loop runs over a copy of the list, since inserting into `products` would invalidate its
    // iterators.
    const ProductList received = products;
    for (const ProductPtr& sale : received) {
        const ProductPtr regular = Model::GetOriginalProduct(*sale);
        if (!regular)
            continue;
        const auto copy = std::make_shared<Product>(*sale);
        copy->originalProduct.reset();
        copy->category = std::exchange(regular->category, "HIDDEN");
        // In these two categories the copy replaces the sale. In others the sale also stays listed
        // under its own category.
        if (IsIn(*copy, ProductCategory::VAULT) || IsIn(*copy, ProductCategory::ESSENCE))
            sale->category = "HIDDEN";
        // The copy lands just before its regular product. Take A in VAULT, then B, then A's sale:
        // the list becomes the copy in VAULT, A hidden, B, and the sale hidden.
        products.insert(std::ranges::find(products, regular), copy);
    }
}

// The amounts are keyed by recipe name and are added to the inventory, so the same change must not
// be passed twice. An inventory of 1 and an amount of 2 give 3.
void ProductsManager::UpdateProductsWithRecipes(const std::map<std::string, int>& amounts)
{
    for (const auto& [id, product] : productsMap) {
        const auto amount = amounts.find(product->recipeName);
        if (!product->tokens || product->recipeName.empty() || amount == amounts.end())
            continue;
        product->tokens->inventory += amount->second;
        if (!IsIn(*product, ProductCategory::GACHA))
            continue;
        // The notification stays while either number is above 0. Storing it again hands over the
        // product with its new inventory.
        if (product->tokens->count > 0 || product->tokens->inventory > 0)
            NotificationsManager::Instance().StoreNewNotification(NotificationType::GACHA, id, Json::Write(*product));
        else
            NotificationsManager::Instance().RemoveNotification(NotificationType::GACHA, id);
    }
}

// Products in the category HIDDEN are still in this list, so a caller that shows it has to go by
// category, as FilterByCategory does.
ProductsManager::ProductList ProductsManager::Products() const
{
    ProductList shown;
    std::ranges::copy_if(products, std::back_inserter(shown), [](const auto& each) { return IsDisplayable(*each); });
    return shown;
}

ProductsManager::ProductList ProductsManager::FilterByCategory(ProductCategory category) const
{
    ProductList list = Products();
    std::erase_if(list, [category](const ProductPtr& product) { return !IsIn(*product, category); });
    return list;
}

ProductsManager::ProductPtr ProductsManager::Find(const std::string& id) const
{
    return Json::ValueOr(productsMap, id);
}

// A sale comes before its regular product: the id with SALE_SUFFIX is looked up first, and the
// plain id only if there is no such sale.
ProductsManager::ProductPtr ProductsManager::GetProductById(const std::string& id) const
{
    const ProductPtr sale = Find(id + std::string(SALE_SUFFIX));
    return sale ? sale : Find(id);
}

// Finds the product with exactly this id, even while a sale stands in for it.
ProductsManager::ProductPtr ProductsManager::GetOriginalProductById(const std::string& id) const
{
    return id.empty() ? nullptr : Find(id);
}

// Goes by the ids alone. Null if the id lacks the suffix, or if the regular product isn't in the
// catalogue.
ProductsManager::ProductPtr ProductsManager::GetOriginalProduct(const Product& sale) const
{
    return sale.id.ends_with(SALE_SUFFIX) ? Find(sale.id.substr(0, sale.id.size() - SALE_SUFFIX.size())) : nullptr;
}

ProductsManager::ProductPtr ProductsManager::FindProductByBundleId(const std::string& sku) const
{
    const auto* found = Json::FindRow(products, sku, &Product::productBundleId);
    // Products without a bundle id have an empty one, so an empty sku would match one of them.
    return found && !sku.empty() ? *found : nullptr;
}

void ProductsManager::UpdatePrismShop(const std::optional<Model::PrismShop>& shop)
{
    const std::string key = PlayersKey("_LAST_PRISM_SHOP_EXPIRES_AT");
    // Without a shop in the answer, or with nobody logged in, the previous shop stays.
    if (!shop || key.empty())
        return;
    prismShop = shop;
    ++revision;
    Engine::Preferences& preferences = Engine::Preferences::Instance();
    // Rounded to a float before the comparison, just as it is stored, so that the same shop
    // compares as equal.
    const auto expiresAt = static_cast<float>(shop->expiresAt);
    // A player's first shop only has its end stored, without a badge. After that, with 500 stored,
    // a shop that ends at 900 brings a badge, and the same shop fetched again brings none.
    if (preferences.HasKey(key)) {
        if (preferences.GetFloat(key) >= expiresAt)
            return;
        NotificationsManager::Instance().StoreNewNotification(NotificationType::STORE, "NewPrismShop");
    }
    preferences.SetFloat(key, expiresAt);
}

// Wraps a callback so that the new shop is already in place when the caller gets its answer. The
// caller is answered even if the manager has gone.
ProductsManager::Shop ProductsManager::PrismCallback(Shop callback)
{
    return [self = Engine::Handle(this), callback](const Error& error, const std::optional<Model::PrismShop>& shop) {
        if (!error && self)
            self.Get()->UpdatePrismShop(shop);
        callback(error, shop);
    };
}

void ProductsManager::GetPrismShop(Shop callback)
{
    ClientManager::Instance().Get<ProductService>().GetPrismShop(PrismCallback(std::move(callback)));
}

void ProductsManager::PayToRefreshPrismShop(Shop callback)
{
    ClientManager::Instance().Get<ProductService>().PayToRefreshPrismShop(PrismCallback(std::move(callback)));
}

// Tokens and video ads need no currency, so they are checked before the balance. Otherwise the
// price must be in one of the three game currencies and no higher than the balance: 100 is enough
// for 100. Without the player's stats the answer is false.
bool ProductsManager::UserCanBuy(const Product& product)
{
    if ((product.tokens && (product.tokens->count >= 1 || product.tokens->inventory >= 1)) ||
        IsIn(product, ProductCategory::VIDEO_AD))
        return true;
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    const bool isCurrency = product.currencyType == Types::SOFT_CURRENCY ||
                            product.currencyType == Types::HARD_CURRENCY ||
                            product.currencyType == Types::PRISM_CURRENCY;
    return stat && isCurrency && product.price <= static_cast<float>(GetCurrency(*stat, product.currencyType));
}

std::string ProductsManager::FormatPrice(const Product& product)
{
    // The platform's own price text comes first. Without it, a price of 4.99 reads "$4.99 USD".
    if (IsIAP(product))
        return product.productInfo ? product.productInfo->price : fmt::format("${} USD", product.price);
    // Free tokens hide the price: with a total of 3, the text is the currency's symbol, the word
    // for free and "(3)".
    const int free = product.tokens ? GetTotal(*product.tokens) : 0;
    if (free > 0)
        return fmt::format("{}{} ({})", CurrencySymbol(product.currencyType), Tzor::Trevane::Localize("ID_BUTTON_FREE"),
                           free);
    return PriceWithSymbol(product.currencyType, product.price);
}

std::string ProductsManager::FormatPrice(const Model::GenericProduct& product)
{
    return PriceWithSymbol(product.currencyType, product.price);
}

} // namespace Krel
