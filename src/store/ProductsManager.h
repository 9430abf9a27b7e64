#pragma once
// The catalogue of what the server offers this player. Every purchase is made through it. Start-up adds it to the
// object that stays for the whole run, before the login; it is empty until the login has fetched the store.
//
// Every fetch replaces all products. A product that a screen or an open purchase holds stays valid, but is no longer
// updated. Callbacks are called exactly once; errors have been shown unless they are silent. Main thread only.

#include "data/store/Products.h"
#include "engine/scene/Singleton.h"
#include "net/neighbours/IProducts.h"
#include "store/IStoreProvider.h"

#include <map>

namespace Tzor::Client::Gamedata {
struct CatalogData;
}

namespace Krel {

class ProductsManager : public Engine::Singleton<ProductsManager>,
                        public UI::IStoreProvider,
                        public Tzor::Client::IProducts,
                        public Tzor::Client::IBilling
{
public:
    using Product = Tzor::Client::Model::Product;
    using ProductPtr = std::shared_ptr<Product>;
    using ProductList = Tzor::Client::Model::Products;
    using CatalogData = Tzor::Client::Gamedata::CatalogData;
    using Done = Tzor::Client::Done;
    using Drops = Tzor::Client::Answer<Tzor::Client::Model::ProductDropWrapper>;
    using Shop = Tzor::Client::Answer<std::optional<Tzor::Client::Model::PrismShop>>;

    // Product::category is the name of one of these values.
    enum class ProductCategory
    {
        PRISM,
        GACHA,
        ESSENCE,
        SPECIALS,
        ITEMS,
        VAULT,
        OFFER,
        HIDDEN,
        PVP_CHEST,
        FREE_CHEST,
        SUBSCRIPTION,
        VIDEO_AD,
        RAINBOW_ROAD,
        STORE_CHEST,
        EVENT,
        TARGETED_OFFER,
        GUILD_OFFER,
        TICKETS,
        HIDDEN_CHEST,
    };

    static constexpr std::string_view SALE_SUFFIX = "_sale";

    // -- The catalogue: ProductsManager.cpp

    ProductList Products() const override;
    const Tzor::Client::Model::PrismShop* PrismShop() const override { return prismShop ? &*prismShop : nullptr; }
    int Revision() const override { return revision; }
    void GetStore(Done onComplete) override;
    void RegisterOnGetStoreComplete(const Engine::Listener<>& listener) override { onGetStoreComplete.Add(listener); }
    void UnregisterOnGetStoreComplete(const Engine::Listener<>& listener) override
    {
        onGetStoreComplete.Remove(listener);
    }

    void GetProductsAndPrismShop(Done callback) override;                     // GetStore without telling the listeners
    void GetProductsList(Done callback);                                      // fetches only the products
    void UpdateProductsWithIAP(ProductList list, std::function<void()> done); // first asks the platform for the prices
    void UpdateProducts(ProductList list);
    void UpdateProductsWithRecipes(const std::map<std::string, int>& amounts) override;

    // Null if there is no such product.
    ProductPtr GetProductById(const std::string& id) const override; // prefers the product's sale, if there is one
    ProductPtr GetOriginalProductById(const std::string& id) const override;
    ProductPtr GetOriginalProduct(const Product& sale) const;
    ProductPtr FindProductByBundleId(const std::string& sku) const;

    ProductList FilterByCategory(ProductCategory category) const;
    ProductList GetBattleChests() const override { return FilterByCategory(ProductCategory::PVP_CHEST); }
    ProductList GetSpecials() const { return FilterByCategory(ProductCategory::SPECIALS); }
    bool SpecialsExist() const { return !GetSpecials().empty(); }

    void UpdatePrismShop(const std::optional<Tzor::Client::Model::PrismShop>& shop);
    void GetPrismShop(Shop callback);
    void PayToRefreshPrismShop(Shop callback);

    static bool UserCanBuy(const Product& product); // false for products that cost real money, even if their price is 0
    static std::string FormatPrice(const Product& product); // markup, with the currency's symbol
    static std::string FormatPrice(const Tzor::Client::Model::GenericProduct& product);

    // -- Purchases: ProductsManagerPurchases.cpp. Unless noted, the player has the drops when the callback is called.

    // Pays with real money, a free token or the product's currency. A product that is paid by watching an ad isn't
    // bought here: nothing happens, and there is no answer.
    void BuyProduct(const ProductPtr& product, Drops callback);
    // Sends the purchase straight to the server. The receipt of a real-money purchase is kept until the server has
    // decided on it.
    void CallBuyProduct(const ProductPtr& product, bool useFreeTokens, const std::optional<std::string>& receipt,
                        Drops callback);
    // Called if the platform's store fails. The callback of BuyProduct gets a silent error with this text.
    void PurchaseFailed(const std::string& text);
    void ResetIAPCallback() override { inAppPurchaseCallback = nullptr; }
    void ValidateOldReceipts() override
    {
        ValidateOldReceipts([] {});
    }
    void ValidateOldReceipts(std::function<void()> done); // called at each login; sends the oldest receipt

    // Whether the server has accepted the receipt or refused it for good. Only then may the purchase be consumed.
    static bool IsDecided(const Tzor::Client::Error& error);

    void StartPVPChestTimer(const std::string& recipeId, const std::string& productId, Done callback);
    void BuyPVPChestWithTimer(const ProductPtr& product, Drops callback);
    void ClaimSubscription(const ProductPtr& product, Drops callback); // doesn't add the drops to the player's items
    void ClaimStarChest(Drops callback);                               // doesn't add the drops to the player's items

    void BuyPrismShopItem(const Tzor::Client::Model::PrismShopItem& item, Shop callback);
    // Buys all pieces of the item that are left.
    void BuyMultiplePrismShopItems(const Tzor::Client::Model::PrismShopItem& item, Shop callback);
    void PurchaseEssence(int quantity, Done callback);
    void PurchaseSticker(const std::string& stickerId, const std::string& currencyType, int currencyAmount,
                         Done callback);

    // -- Rewarded ads. The requests answer without an error once the server has confirmed the reward, and with Aborted
    // if none was earned.

    void RequestPVPChestAd(Drops callback);
    void RequestFreeChestUpgrade(Drops callback);

    // -- Billing, which starts when a reply brings the billing key.

    void Initialize(const std::string& key) override;
    bool IsBillingInitialized() const override;

private:
    void OnCreate() override;
    void OnDestroy() override;

    ProductPtr Find(const std::string& id) const;
    void AnnounceNewSpecial() const;
    void SubstituteSales();
    Shop PrismCallback(Shop callback);
    Shop AfterPrismPurchase(Tzor::Client::Model::ProductDrop bought, Shop callback);
    Drops BuyProductCallback(ProductPtr product, bool useFreeTokens, std::optional<std::string> receipt,
                             Drops callback);
    void UpdateTokens(Product& product, const Tzor::Client::Model::ProductTokens& tokens, bool withUsedCount) const;

    ProductList products;                          // the server's list, to which SubstituteSales adds copies of sales
    std::map<std::string, ProductPtr> productsMap; // the server's products by id; the first if an id is repeated
    std::optional<Tzor::Client::Model::PrismShop> prismShop;
    int revision = 0;
    Engine::Listeners<> onGetStoreComplete;
    std::string inAppPurchaseId; // the product that the player is buying with real money
    Drops inAppPurchaseCallback; // null once it has been called
};

using ProductCategory = ProductsManager::ProductCategory;
JSON_ENUM(ProductsManager::ProductCategory, PRISM, GACHA, ESSENCE, SPECIALS, ITEMS, VAULT, OFFER, HIDDEN, PVP_CHEST,
          FREE_CHEST, SUBSCRIPTION, VIDEO_AD, RAINBOW_ROAD, STORE_CHEST, EVENT, TARGETED_OFFER, GUILD_OFFER, TICKETS,
          HIDDEN_CHEST)

inline bool IsIn(const ProductsManager::Product& product, ProductCategory category)
{
    return product.category == EnumNames(category)[static_cast<size_t>(category)].name;
}

} // namespace Krel
