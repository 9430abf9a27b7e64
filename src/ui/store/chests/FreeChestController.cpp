/*
 * Shows how many free chests can be opened, claims one on a tap and, after enough of them, first
 * offers a better one for an ad. Refresh draws the state from the store's product; it runs after
 * the button is enabled, after a fetch of the store, when the timer ends and after a claim. A tap
 * leads to Claim at once or through the popup, which answers with WatchAd or with a plain claim.
 */
#include "ui/store/chests/FreeChestController.h"

#include "data/gamedata/Gamedata.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "store/ProductsManager.h"
#include "store/ads/AdSettings.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/HeldLoadingView.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/chests/ChestViews.h"
#include "ui/store/reveal/RevealPlan.h"
#include "ui/store/rewards/RewardClaim.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::ConstantWrapper;
using Tzor::Client::Gamedata::CurrentGamedata;

static const Engine::ComponentClasses<FreeChestController, FreeChestUpgradePopupController> freeChestClasses;

namespace {

// The free chest's product; null if it can't be had for tokens. Don't keep it: every fetch of the store replaces it.
ProductsManager::ProductPtr FindFreeChest()
{
    const ProductsManager* catalogue = ProductsManager::Existing();
    const auto chests =
        catalogue ? catalogue->FilterByCategory(ProductCategory::FREE_CHEST) : ProductsManager::ProductList();
    return !chests.empty() && chests.front()->tokens ? chests.front() : nullptr;
}

// Both the popup's picture and the claim after the ad use this id, so the player is shown the
// chest that was offered.
std::string UpgradedChestId()
{
    return ConstantWrapper().GetFyberUpgradeProduct();
}

} // namespace

void FreeChestController::OnEnable()
{
    if (ProductsManager* catalogue = ProductsManager::Existing())
        catalogue->RegisterOnGetStoreComplete({this, &FreeChestController::Refresh});
    CallAfter(0, &FreeChestController::Refresh); // not at once, since the timer may not be active yet
}

void FreeChestController::OnDisable()
{
    if (ProductsManager* catalogue = ProductsManager::Existing())
        catalogue->UnregisterOnGetStoreComplete({this, &FreeChestController::Refresh});
}

void FreeChestController::Refresh()
{
    const auto chest = FindFreeChest();
    Tzor::Client::Model::ProductTokens none;
    auto& tokens = chest ? *chest->tokens : none;
    const bool isWaiting = chest && tokens.expiresAt > LocalPlayer::ServerTime();
    const bool isOpen = chest && !isWaiting;
    // `tokens` refers to the product's own record, so the new count lasts until the product is
    // replaced, and OnClick reads it too.
    if (isOpen && GetTotal(tokens) < 1)
        tokens.count = 1; // a chest has arrived since the server last counted

    // With 3 images and 5 chests, `lit` is 3: the clip is "BtnFreeChestOpen03" and images 0 to 2
    // are lit.
    const int lit = isOpen ? std::min<int>(GetTotal(tokens), chestImages.size()) : 0;
    chestsAnim.Get()->Play(isOpen ? fmt::format("BtnFreeChestOpen0{}", lit) : "BtnFreeChestCooldown");
    for (int i = 0; i < std::ssize(chestImages); ++i) {
        chestImages[i].Get()->SetSprite(UIPrefabsManager::LoadSprite(
            i < lit ? "Krel/CommonIcons/PVP/pf_icon_free_chest_on" : "Krel/CommonIcons/PVP/pf_icon_free_chest_off"));
        SafeSetActive(chestImages[i], i < tokens.maxFreeTokens);
    }
    tooltip.Get()->ToggleActive(!isOpen);
    SafeSetActive(openText, isOpen);
    SafeSetActive(timer, isWaiting);
    if (isWaiting)
        timer.Get()->Init(static_cast<double>(tokens.expiresAt), [this] { Refresh(); });
}

void FreeChestController::OnClick()
{
    const auto chest = FindFreeChest();
    if (!chest || GetTotal(*chest->tokens) < 1)
        return tooltip.Get()->OpenGlobalTooltip();
    // If the constant is 5, used counts of 0 to 4 claim at once and 5 brings up the offer.
    if (chest->tokens->totalUsedCount >= ConstantWrapper().GetFyberUpgradeCount())
        OfferUpgrade();
    else
        Claim({});
}

void FreeChestController::OfferUpgrade()
{
    using Popup = FreeChestUpgradePopupController;
    Popup* popup = WindowsManager::Open<Popup>(Popup::TEMPLATE, UILayer::POPUP);
    // A popup that can't be opened mustn't cost the player the chest, so the plain one is claimed.
    if (!popup)
        return Claim({});
    // This button may be gone by the time the player answers, so the callbacks check a handle
    // before they use it.
    const Engine::Handle self(this);
    popup->Init(
        [self, popup] {
            if (self)
                self.Get()->WatchAd(popup);
        },
        [self] {
            if (self)
                self.Get()->Claim({});
        });
}

void FreeChestController::WatchAd(Engine::Handle<WindowController> offer)
{
    // The callback holds the loading view, so it stays up until the answer comes. The view is
    // released and the offer closed on success and failure alike; only then is the error shown or
    // the chest claimed.
    ProductsManager::Existing()->RequestFreeChestUpgrade(
        [self = Engine::Handle(this), offer,
         waiting = HeldLoadingView(LoadingViewType::UI)](const Tzor::Client::Error& error, const auto&) {
            waiting.Release();
            if (offer)
                offer.Get()->Close();
            if (error) {
                Engine::LogWarning("There was an error o updgrade FreeChest");
                ::UI::FyberUtils::ShowFyberTransactionError();
            } else if (self) {
                self.Get()->Claim(UpgradedChestId());
            }
        });
}

// The id only chooses which chest the reveal shows; the product bought is the same with or without
// the ad. An empty id stands for the reveal's default.
void FreeChestController::Claim(const std::string& shownChestId)
{
    const auto chest = FindFreeChest();
    if (!chest)
        return;
    // Always uses a token, so that the chest is never bought for its price.
    ProductsManager::Existing()->CallBuyProduct(
        chest, true, {},
        RewardClaim{.owner = this,
                    .chestId = shownChestId.empty() ? TreasureRevealConfig().chestId : shownChestId,
                    .onGranted = [this] { Refresh(); }}
            .Begin());
}

void FreeChestUpgradePopupController::Init(Callback watch, Callback deny)
{
    onClickWatch = std::move(watch);
    onClickDeny = std::move(deny);
    betterChest.Get()->SetSprite(GetChestPicture(UpgradedChestId(), true));
}

void FreeChestUpgradePopupController::OnClickWatch()
{
    // The popup stays open until the request for the ad is answered, so both buttons are turned
    // off: another tap could ask for a second ad or claim the plain chest as well.
    denyButton.Get()->interactable = acceptButton.Get()->interactable = false;
    if (onClickWatch)
        onClickWatch();
}

void FreeChestUpgradePopupController::OnClickDeny()
{
    if (onClickDeny)
        onClickDeny();
    Close();
}

} // namespace Krel::UI
