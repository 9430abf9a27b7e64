// The purchases of StoreController, from the tap on an offer until its drops are shown.

#include "store/ProductsManager.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/HeldLoadingView.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/StoreUtilities.h"
#include "ui/store/checkout/StoreCardCheckoutPopupController.h"
#include "ui/store/page/StoreController.h"
#include "ui/store/products/ChestBundles.h"
#include "ui/store/reveal/TreasureRevealController.h"
#include "ui/store/upsell/UpsellPopupController.h"

namespace Krel::UI {

using Tzor::Client::Error;
using Tzor::Client::Model::ProductDropWrapper;

namespace {

// Undoes the lock taken at the start of a purchase or claim. After a failure no drops fly, so
// nothing else would unlock the bar.
void ShowFailedPurchase(const Tzor::Client::ResponseError& error)
{
    GlobalHudController::LockTopBar(false);
    StoreUtilities::ShowPurchaseError(error);
}

void DebitTopBar(const StoreProduct& product)
{
    GlobalTopBarController* bar = GlobalHudController::TopBar();
    // The cast drops fractions, so a price of 0.99 becomes 0 and leaves the bar alone. A price of
    // 250 in hard currency is passed on as -250.
    const int price = static_cast<int>(product.price);
    if (!bar || price <= 0)
        return;
    if (product.priceType == ConsumableType::HARD_CURRENCY)
        bar->UpdateHardCurrency(false, -price);
    else if (product.priceType == ConsumableType::SOFT_CURRENCY)
        bar->UpdateSoftCurrency(false, -price);
}

} // namespace

void StoreController::BuyStoreProduct(const StoreProductPtr& product, glm::vec3 widgetPos)
{
    // Kept for later: the drops start from this place once the purchase has succeeded.
    lastPurchasedWidgetPos = widgetPos;
    if (!product->product)
        return;
    // The order decides where an offer fits several cases. Real money goes straight to the
    // purchase without a checkout here, and a guild offer that is also a bundle gets the guild's
    // checkout.
    if (product->priceType == ConsumableType::IN_APP_PURCHASE)
        BuyProduct(product, {});
    else if (product->sectionType == Section::GUILD)
        OpenCheckout(StoreGuildOfferCheckoutPopupController::TEMPLATE, product);
    else if (ChestBundles::IsBundle(*product))
        OpenCheckout(StoreBundleCheckoutPopupController::TEMPLATE, product);
    else
        OpenCheckout(StoreCheckoutPopupController::TEMPLATE, product);
}

void StoreController::BuyChest(const StoreProductPtr& product, glm::vec3 widgetPos)
{
    lastPurchasedWidgetPos = widgetPos;
    if (product->product)
        OpenCheckout(StoreChestCheckoutPopupController::TEMPLATE, product);
}

void StoreController::OpenCheckout(std::string_view path, const StoreProductPtr& product)
{
    // The window may be closed and the page may be gone by the time the player confirms, so the
    // callback holds handles to both. The product is held by its shared pointer and survives a
    // rebuild.
    if (const Checkout checkout = WindowsManager::Open<StoreCheckoutPopupController>(path, UILayer::POPUP))
        checkout.Get()->Init(product, [self = Engine::Handle(this), product, checkout] {
            if (self)
                self.Get()->OnCheckoutConfirmed(product, checkout);
        });
}

void StoreController::OnCheckoutConfirmed(const StoreProductPtr& product, Checkout checkout)
{
    // Given to BuyProduct, this keeps the checkout open until the purchase is over. The upsell
    // branches call it at once, before the next window opens.
    const auto close = [checkout] {
        if (checkout)
            checkout.Get()->Close();
    };
    const int cost = static_cast<int>(product->price);
    if (StoreUtilities::UserCanBuy(*product) || product->priceType == ConsumableType::IN_APP_PURCHASE) {
        // A chest that the player can't afford leads to the hard currency upsell whatever its
        // price type is, which is why this test comes before the one for soft currency.
        BuyProduct(product, close);
    } else if (product->priceType == ConsumableType::HARD_CURRENCY || product->sectionType == Section::CHESTS) {
        close();
        UpsellPopupController::Open(UpsellState::BUY_HARD_CURRENCY, true, cost);
    } else if (product->priceType == ConsumableType::SOFT_CURRENCY) {
        close();
        // The position is copied because another tap may overwrite the member in the meantime. The
        // balance is checked again, since closing the upsell doesn't prove that the player now has
        // enough. BuyStoreProduct then starts over with a new checkout.
        UpsellPopupController::Open(UpsellState::USE_OTHER_CURRENCY, true, cost,
                                    [self = Engine::Handle(this), product, position = lastPurchasedWidgetPos] {
                                        if (self && StoreUtilities::UserCanBuy(*product))
                                            self.Get()->BuyStoreProduct(product, position);
                                    });
    }
}

// The callback is called once: after an error, or when the store has been fetched again.
void StoreController::BuyProduct(const StoreProductPtr& product, std::function<void()> callback)
{
    const std::string chestId = ChestBundles::FindChestId(*product);
    const GuaranteedItems guaranteed = chestId.empty() ? GuaranteedItems() : ChestBundles::GetGuaranteedItems(*product);
    // Locked before the request goes out. After an error ShowFailedPurchase unlocks it; after a
    // success that is left to the showing of the drops.
    GlobalHudController::LockTopBar(true);
    ProductsManager::Instance().BuyProduct(
        product->product, [=, self = Engine::Handle(this), waiting = HeldLoadingView(LoadingViewType::IAP)](
                              const Error& error, const ProductDropWrapper& result) {
            waiting.Release();
            if (error)
                ShowFailedPurchase(*error);
            if (error && error->statusCode > 0 && self)
                self.Get()->SetRefreshStore(true); // what the server refuses may no longer be on offer
            // Reached on two ways: directly after an error, or as the answer to the fetch. Both
            // release this second loading view first and then run the callback, which closes the
            // checkout if there is one.
            const auto finish = [callback, refreshing = HeldLoadingView(LoadingViewType::UI)] {
                refreshing.Release();
                if (callback)
                    callback();
            };
            if (error || !self)
                return finish();

            DebitTopBar(*product);
            // An answer without drops is treated like an empty list, so the steps below still run
            // and the store is still fetched.
            const std::vector<ProductDrop> drops = result.drops.value_or(std::vector<ProductDrop>());
            // An empty chest id marks a plain product, whose drops fly out at once. With an id,
            // the reveal of the chest comes first.
            if (chestId.empty())
                self.Get()->ShowDropsReceived(drops);
            else
                self.Get()->ShowDropsReceived(drops, chestId, guaranteed);
            // Fetch calls `finish` even if it fails, so the loading view and the checkout don't
            // stay behind.
            self.Get()->Fetch(finish);
        });
}

void StoreController::ClaimSubscription(const StoreProductPtr& product, glm::vec3 widgetPos)
{
    // Unlike the other buy methods, this one also accepts a null offer.
    if (!product || !product->product)
        return;
    lastPurchasedWidgetPos = widgetPos;
    GlobalHudController::LockTopBar(true);
    ProductsManager::Instance().ClaimSubscription(
        product->product, [self = Engine::Handle(this), waiting = HeldLoadingView()](const Error& error,
                                                                                     const ProductDropWrapper& result) {
            waiting.Release();
            if (error)
                ShowFailedPurchase(*error);
            if (!self)
                return;
            // Any error asks for a new catalogue here, whereas BuyProduct does so only for errors
            // with a status code.
            if (error)
                return self.Get()->SetRefreshStore(true);
            self.Get()->ShowDropsReceived(result.drops.value_or(std::vector<ProductDrop>()));
            // A claim rebuilds from the catalogue at hand and doesn't fetch. This replaces the
            // offers, so the page must not keep using the old ones.
            self.Get()->InternalUpdateStore();
        });
}

void StoreController::BuyCardShopItem(const StoreProductPtr& product, glm::vec3 widgetPos)
{
    lastPurchasedWidgetPos = widgetPos;
    const std::optional<PrismShopItem>& item = product->shopItem;
    // Offers that don't come from the card shop have no item, and a quantity below 1 leaves
    // nothing to buy.
    if (!item || item->maxQuantity < 1)
        return;
    if (auto* checkout = WindowsManager::Open<StoreCardCheckoutPopupController>(
            StoreCardCheckoutPopupController::TEMPLATE, UILayer::POPUP))
        checkout->Init(product, CardPurchase(*item, false, checkout), CardPurchase(*item, true, checkout));
}

std::function<void()> StoreController::CardPurchase(const PrismShopItem& item, bool all, CardCheckout checkout)
{
    // Captures a copy of the item, not the reference. The offer it came from is replaced at the
    // next rebuild, while the checkout may still hold this function.
    return [=, self = Engine::Handle(this)] {
        const auto purchase = all ? StoreUtilities::OnPurchaseMultiplePrism : StoreUtilities::OnPurchasePrism;
        purchase(item, true, [=](bool succeeded) {
            // The window is looked up only now, as the player may have closed it during the
            // purchase. OnCardsBought handles null.
            if (self)
                self.Get()->OnCardsBought(item.key, all, succeeded, checkout.Get());
        });
    };
}

void StoreController::OnCardsBought(const std::string& id, bool all, bool succeeded,
                                    StoreCardCheckoutPopupController* checkout)
{
    // Comes first, and also after a failure or with the window closed, because the page needs the
    // new state in each case. The search below relies on it too.
    InternalUpdateStore();
    if (!checkout)
        return;
    if (!succeeded)
        return checkout->Close();
    if (all)
        return checkout->PlayBuyAll();

    checkout->ShowSuccessCallout();
    const ProductList& offers = productsBySection[Section::CARDS];
    // The rebuild has made new offer objects, so the bought one is found again by its id. If the
    // shop no longer has it, there is nothing left to show and the window closes.
    const auto offer = std::ranges::find(offers, id, &StoreProduct::id);
    if (offer == offers.end())
        return checkout->Close();
    const PrismShopItem& item = *(*offer)->shopItem;
    // The window's old functions carry the item as it was before the purchase. They are replaced
    // together with the offer, so that the next purchase uses the current item.
    checkout->Refresh(*offer, CardPurchase(item, false, checkout), CardPurchase(item, true, checkout));
    checkout->PlayBuyOne();
}

void StoreController::ShowDropsReceived(const std::vector<ProductDrop>& drops)
{
    storeView.ShowFXForDrops(DropFx::CreateFxConfigsForDrops(drops), lastPurchasedWidgetPos);
}

void StoreController::ShowDropsReceived(std::vector<ProductDrop> drops, const std::string& chestId,
                                        const GuaranteedItems& guaranteed)
{
    // Has to happen before `drops` is moved into the reveal. The promised drops are shown
    // separately once the reveal is complete.
    const std::vector<ProductDrop> promised = ChestBundles::SplitGuaranteedFromChestDrops(drops, guaranteed);
    const auto afterwards = [self = Engine::Handle(this), promised] {
        // With no promised drops nothing will fly, so the bar is unlocked here. Otherwise the view
        // unlocks it when the flight ends. If the page is gone, no view is left to do that.
        if (!self || promised.empty())
            return GlobalHudController::LockTopBar(false);
        DropFx::ShowAllBut(promised);
        self.Get()->ShowDropsReceived(promised);
    };
    TreasureRevealController::Open({.treasures = std::move(drops), .onComplete = afterwards, .chestId = chestId});
}

} // namespace Krel::UI
