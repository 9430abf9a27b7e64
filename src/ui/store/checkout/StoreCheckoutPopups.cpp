/*
 * Fills the store's checkout popups and hands the player's confirmation back to the code that
 * opened them. Init keeps the callback and calls the virtual SetView, which the bundle, guild and
 * chest checkouts override to show their own parts. OnClickBuy runs the kept callback and leaves
 * the popup open. For an offer that ends in the future, Init also starts a routine that closes the
 * popup at that time.
 */
#include "ui/store/checkout/StoreCheckoutPopups.h"

#include "data/store/Products.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/store/StoreUtilities.h"
#include "ui/store/cells/StoreItemCell.h"
#include "ui/store/cells/StoreTiles.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<StoreCheckoutPopupController, StoreBundleCheckoutPopupController,
                                      StoreGuildOfferCheckoutPopupController, StoreChestCheckoutPopupController>
    checkoutClasses;

void StoreCheckoutPopupController::Init(const StoreProductPtr& product, Callback onBuy)
{
    buyCallback = std::move(onBuy);
    // The view found for viewId can be null, so SetView tests config.productView before it reads a
    // name or description from it.
    const DecoratorConfig config{StoreProductView::GetStoreProductViewForKey(product->viewId)};
    SetView(product, config);
    ConfigureDecorators(decorators, config);
    LockTopBar(false);
    // A routine left from an earlier Init would close the popup when that earlier offer ends.
    ending.Stop();
    // An expiresAt that isn't in the future, such as 0, starts no routine, so the popup doesn't
    // close by itself.
    if (product->expiresAt > LocalPlayer::ServerTime())
        ending = StartRoutine(CloseAt(product->expiresAt));
}

Engine::Routine StoreCheckoutPopupController::CloseAt(double time)
{
    co_await Engine::Until([time] { return LocalPlayer::ServerTime() >= time; });
    Close();
}

void StoreCheckoutPopupController::SetView(const StoreProductPtr& product, const DecoratorConfig& config)
{
    if (titleText && config.productView)
        titleText.Get()->SetText(Localize("ID_STORE_CHECKOUT_TITLE_FORMAT", {config.productView->nameLoc}));
    if (descriptionText && config.productView)
        descriptionText.Get()->SetText(Localize("ID_STORE_CHECKOUT_DESC_FORMAT", {config.productView->descLoc}));
    ShowPrice(*product);
}

// Kept apart from SetView because the chest checkout shows a price without running the base's
// SetView.
void StoreCheckoutPopupController::ShowPrice(const StoreProduct& product)
{
    if (auto* buy = button.Get()) {
        buy->SetText(StoreUtilities::FormatPrice(product));
        buy->SetTextMaterial(StoreUtilities::GetPriceMaterialStyle(product));
    }
}

void StoreCheckoutPopupController::LockTopBar(bool locked)
{
    if (topBarContainer)
        topBarContainer.Get()->LockUpdates(locked, true);
}

void StoreCheckoutPopupController::OnClickBuy()
{
    // Set before the callback runs, so that whatever the purchase changes during that call finds
    // the bar already locked. Init unlocks it.
    LockTopBar(true);
    if (button)
        button.Get()->interactable = false;
    // The member is emptied before the call, so a second click finds nothing to run. The local
    // copy also keeps the callback alive if the call itself closes the popup.
    if (const Callback buy = std::exchange(buyCallback, nullptr))
        buy();
}

void StoreCheckoutPopupController::OnClickShowProbabilities()
{
    StoreUtilities::ShowProbabilities();
}

void StoreBundleCheckoutPopupController::SetView(const StoreProductPtr& product, const DecoratorConfig& config)
{
    StoreCheckoutPopupController::SetView(product, config);
    if (!cellContainer)
        return;
    if (auto* cell =
            UIPrefabsManager::Load<StoreLargeCellController>(StoreLargeCellController::TEMPLATE, cellContainer.Get())) {
        cell->Init(product);
        // The base's SetView has already put the price on the buy button.
        cell->HidePrice();
    }
}

void StoreGuildOfferCheckoutPopupController::SetView(const StoreProductPtr& product, const DecoratorConfig& config)
{
    StoreBundleCheckoutPopupController::SetView(product, config);
    StoreItemCell::ShowGuildGifts(*product, guildGiftsContainer.Get());
}

// Doesn't call the base's SetView, so the title and description labels stay as they are, and the
// price has to be shown from here.
void StoreChestCheckoutPopupController::SetView(const StoreProductPtr& product, const DecoratorConfig&)
{
    if (chestIcon)
        chestIcon.Get()->SetSprite(GetChestPicture(product->id, true));
    ShowPrice(*product);
    // A product without an inner product has no chest data; the contents then stay untouched.
    if (const auto chest = product->product ? GetChestDataForProduct(*product->product) : std::nullopt;
        chest && contents)
        contents.Get()->Show(*chest);
}

} // namespace Krel::UI
