/*
 * Builds the bubble for a one-time reward and handles its claim. Create loads the template and
 * fills it through Init; showing it is left to the caller. A claim hands onClaim on as the step
 * for a granted reward and onComplete as the step after it was shown. A failed claim reveals the
 * object for leaving the reward, and OnClickLater then runs the same two callbacks in the same
 * order.
 */
#include "ui/events/tournaments/TournamentOneTimeRewardTooltipController.h"

#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "ui/events/tournaments/TournamentHelpers.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/chests/ChestViews.h"
#include "ui/store/rewards/RewardClaim.h"

namespace Krel::UI {

static const Engine::ComponentClasses<TournamentOneTimeRewardTooltipController> oneTimeRewardTooltipClass;

TournamentOneTimeRewardTooltipController* TournamentOneTimeRewardTooltipController::Create(Config config)
{
    auto* tooltip = UIPrefabsManager::Load<TournamentOneTimeRewardTooltipController>(PATH);
    if (tooltip)
        tooltip->Init(std::move(config));
    return tooltip;
}

void TournamentOneTimeRewardTooltipController::Init(Config newConfig)
{
    config = std::move(newConfig);
    // A claimable reward must not vanish at a stray tap, since its owner waits for the callbacks.
    closeOnTap = !config.claimable;
    atWins.Get()->SetText(AtWinsText(config.wins));
    SafeSetActive(button, config.claimable);
    if (config.claimable)
        anim.Get()->Play();

    const ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(config.product);
    // A product without a view hides only the widget; the wins and the claim button still work.
    SafeSetActive(dropWidget, view != nullptr);
    if (view)
        dropWidget.Get()->Init(LiveEventRewardsDropWidget::GetDropConfigForView(*view));
    // While the reward can be claimed, taps on it do nothing: a card's popup would open beneath the claim's dimmer.
    Engine::CanvasGroup::Of(dropWidget.Get()->Object()).interactable = !config.claimable;
}

void TournamentOneTimeRewardTooltipController::OnClickClaimOneTimeReward()
{
    if (!config.claimable)
        return;
    // The tooltip may be gone when the failure arrives, hence the Handle.
    const auto onFailed = [self = Engine::Handle(this)](const Tzor::Client::ResponseError&) {
        if (self)
            SafeSetActive(self.Get()->later, true);
    };
    // The product's key is passed as a chest only if the widget's drop names one; otherwise
    // chestId is left empty.
    const bool isChest = NamesChest(dropWidget.Get()->Config().id);
    // The rewards are shown after the tooltip has gone, so the claim's owner is the WindowsManager.
    TournamentManager::Instance().ClaimOneTimeReward(
        BeginTournamentClaim({.owner = WindowsManager::Existing(),
                              .chestId = isChest ? config.product : "",
                              .blocksInput = true,
                              .origin = dropWidget.Get()->Object().WorldPosition(),
                              .onFailed = onFailed,
                              .onGranted = config.onClaim,
                              .onShown = config.onComplete}));
}

void TournamentOneTimeRewardTooltipController::OnClickLater()
{
    // onClaim closes the tooltip, which may destroy config and the functions in it. The copy keeps
    // onComplete valid for the second call.
    const Config putOff = config;
    putOff.onClaim();
    putOff.onComplete();
}

} // namespace Krel::UI
