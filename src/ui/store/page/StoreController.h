#pragma once
// The logic of the store's page. It sorts the catalogue into sections and decides when to fetch it again
// (StoreController.cpp), and it carries out purchases (StoreControllerPurchases.cpp). The page owns it, and it is
// registered as IStoreDropHandler and IStoreRefresher for as long as it lives. Each rebuild of the sections replaces
// all products.

#include "engine/scene/Handle.h"
#include "store/IStoreProvider.h"
#include "ui/store/products/StoreServices.h"
#include "ui/store/rewards/DropFx.h"

namespace Krel::UI {

class StoreCardCheckoutPopupController;
class StoreCheckoutPopupController;

// What a store controller needs of its page.
class IStoreView
{
public:
    virtual ~IStoreView() = default;

    virtual void RefreshStore() = 0; // called after each rebuild
    virtual void OnFetchFailed() {}
    virtual void ShowFXForDrops(DropFx::Configs /*configs*/, glm::vec3 /*origin*/) {} // must then unlock the top bar
};

class StoreController : public Engine::Tracked, public IStoreDropHandler, public IStoreRefresher
{
public:
    using Section = Tzor::Client::Model::Section;
    using ProductList = std::vector<StoreProductPtr>;

    static constexpr char PREFS_STORE_CLOSEST_EXPIRE_TIME_KEY[] = "store_closest_expire_time";

    // The heading of a section. It comes from the first of the section's products whose payload has a "display". For
    // the card shop only `expireTimestamp` is set. The title, message and info are text keys.
    struct SectionInfo
    {
        std::string title;
        std::string message;
        std::string headerImage; // a path below Krel/CommonIcons
        std::string info;
        std::string prefab;         // the end of the template's name; if empty, the section's default
        double expireTimestamp = 0; // UTC seconds; 0 if the section has no end or was over at the rebuild

        template <class F> static void Fields(F& f)
        {
            f("title", &SectionInfo::title);
            f("msg", &SectionInfo::message);
            f("img", &SectionInfo::headerImage);
            f("info_txt", &SectionInfo::info);
            f("pf", &SectionInfo::prefab);
        }
    };

    // The view and the provider must outlive the controller.
    StoreController(IStoreView& view, IStoreProvider& provider);
    ~StoreController() override;
    StoreController(const StoreController&) = delete;

    // -- The sections: StoreController.cpp

    void GetStore(bool forceUpdate); // fetches the catalogue if need be, and rebuilds the sections
    bool ShouldUpdateStore() const;
    void InternalUpdateStore(); // rebuilds the sections from the current catalogue
    void CheckStoreUpdate();    // call it once a second; fetches after SetRefreshStore and at a subscription's end

    bool RefreshStore() const override { return refreshStore; }
    void SetRefreshStore(bool refresh) override { refreshStore = refresh; }

    // Null if the section has no such data, or before the first rebuild. Valid until the next rebuild.
    const SectionInfo* GetDisplayInfoSection(Section section) const;
    const ProductList* GetProductsForSection(Section section) const;

    StoreProductPtr GetActiveSubscription() const;  // null if no subscription runs
    int GetSubscriptionDaysRemaining() const;       // 0 if none runs
    int GetActiveSubscriptionExpireTime() const;    // UTC seconds; -1 if none runs
    int GetActiveSubscriptionNextClaimTime() const; // UTC seconds; -1 if none runs

    // UTC seconds when the first section ends, or up to 128 seconds earlier; infinite if none ends.
    static double GetClosestExpireTime();

    // -- Purchases: StoreControllerPurchases.cpp

    void BuyStoreProduct(const StoreProductPtr& product, glm::vec3 widgetPos);
    void BuyChest(const StoreProductPtr& product, glm::vec3 widgetPos);
    void BuyCardShopItem(const StoreProductPtr& product, glm::vec3 widgetPos);
    void ClaimSubscription(const StoreProductPtr& product, glm::vec3 widgetPos);

    void ShowDropsReceived(const std::vector<ProductDrop>& drops) override;
    void ShowDropsReceived(std::vector<ProductDrop> drops, const std::string& chestId,
                           const GuaranteedItems& guaranteed) override;

private:
    using BuyMethod = void (StoreController::*)(const StoreProductPtr&, glm::vec3);
    using Checkout = Engine::Handle<StoreCheckoutPopupController>;
    using CardCheckout = Engine::Handle<StoreCardCheckoutPopupController>;

    void Fetch(std::function<void()> onAnswer = {});
    void AddProduct(const std::shared_ptr<Product>& product);
    void AddCardShop(const Tzor::Client::Model::PrismShop& shop);
    void SetBuyAction(StoreProduct& product, BuyMethod method);
    void SetDisplayInfo(Section section, SectionInfo info, double expiresAt);
    void StoreClosestExpireTime() const;

    void OpenCheckout(std::string_view path, const StoreProductPtr& product);
    void OnCheckoutConfirmed(const StoreProductPtr& product, Checkout checkout);
    void BuyProduct(const StoreProductPtr& product, std::function<void()> callback);
    std::function<void()> CardPurchase(const PrismShopItem& item, bool all, CardCheckout checkout);
    void OnCardsBought(const std::string& id, bool all, bool succeeded, StoreCardCheckoutPopupController* checkout);

    IStoreView& storeView;
    IStoreProvider& storeProvider;
    std::map<Section, SectionInfo> displayInfoBySection;
    std::map<Section, ProductList> productsBySection;
    bool refreshStore = false;
    int subscriptionEndsAt = -1; // UTC seconds; set at the last rebuild
    glm::vec3 lastPurchasedWidgetPos{0};
};

} // namespace Krel::UI
