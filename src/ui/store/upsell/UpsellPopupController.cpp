/*
 * Runs the window that appears when a price can't be met, and decides which of its two views is
 * shown. Init stores the completion, which stays pending while the player moves from the soft
 * currency view to the store view. A purchase and the trip to the store both end in
 * UpsellComplete.
 */
#include "ui/store/upsell/UpsellPopupController.h"

#include "engine/scene/ComponentClass.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/upsell/UpsellViews.h"

namespace Krel::UI {

static const Engine::ComponentClasses<UpsellPopupController> upsellWindowClasses;

void UpsellPopupController::Open(UpsellState state, bool inStore, int cost, Callback onComplete)
{
    if (auto* window = WindowsManager::Open<UpsellPopupController>(UPSELL_POPUP_PREFAB, UILayer::POPUP))
        window->Init(state, inStore, cost, std::move(onComplete));
    else if (onComplete)
        onComplete();
}

void UpsellPopupController::Init(UpsellState state, bool /*inStore*/, int cost, Callback onComplete)
{
    onCompleteCallback = std::move(onComplete);
    // With 300 in hand and a cost of 500, the soft currency view is given the missing 200.
    if (state == UpsellState::BUY_HARD_CURRENCY)
        ShowGoToStore();
    else if (upsellPopup)
        upsellPopup.Get()->Init(*this, std::abs(LocalPlayer::Stat().softCurrency - cost));
}

void UpsellPopupController::OfferSoftCurrency(int cost, Callback onComplete)
{
    Init(UpsellState::USE_OTHER_CURRENCY, false, cost, std::move(onComplete));
}

void UpsellPopupController::ShowGoToStore()
{
    if (upsellPopup)
        upsellPopup.Get()->Exit();
    if (goToStorePopup)
        goToStorePopup.Get()->Init(*this, 0, [this] { OnStoreButtonClick(); });
}

void UpsellPopupController::OnStoreButtonClick()
{
    if (auto* hud = GlobalHudController::Find())
        hud->GoToStoreSection(Section::HARD_CURRENCY);
    UpsellComplete();
    // Comes last, so a popup that the completion opened on this layer is closed as well.
    WindowsManager::CloseAllOnLayer(UILayer::POPUP);
}

void UpsellPopupController::UpsellComplete()
{
    // Emptied before the call, so a completion that leads back to this method isn't run twice.
    if (const Callback completion = std::exchange(onCompleteCallback, nullptr))
        completion();
    Close();
}

} // namespace Krel::UI
