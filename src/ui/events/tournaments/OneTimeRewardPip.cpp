/*
 * Shows one reward on the track of wins and answers taps on it. SetReward picks the picture, and
 * SetState picks the animation and decides what a tap does: explain the reward, claim it or say
 * that it has been claimed. A claim is handed to onClaim, and the state changes when the owner
 * calls SetState.
 */
#include "ui/events/tournaments/OneTimeRewardPip.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardRules.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/events/EventHelpers.h"
#include "ui/events/tournaments/TournamentOneTimeRewardTooltipController.h"
#include "ui/store/chests/ChestViews.h"
#include "ui/store/products/StoreProductView.h"

namespace Krel::UI {

static const Engine::ComponentClasses<OneTimeRewardPip> rewardPipClasses;

static Engine::AssetRef<Engine::Sprite> FindPipSprite(const std::string& productId, const StoreProductView& view)
{
    using Tzor::Client::Consumables::Types;
    // Chests are told by their id, before the type of the product is looked at.
    if (NamesChest(productId))
        return GetChestPicture(productId);
    // The names of the icons count from 1 with two digits, so rarity 0 gives icon_card_rarity_01.
    if (view.consumableType == Types::CARD)
        return FindNamedIcon(fmt::format("icon_card_rarity_{:02}", view.CardRarity() + 1));
    if (view.consumableType == Types::SOFT_CURRENCY)
        return FindNamedIcon("Currency/pf_icon_sc_small");
    if (view.consumableType == Types::HARD_CURRENCY)
        return FindNamedIcon("Currency/pf_icon_hc_small");
    return FindNamedIcon(view.image);
}

void OneTimeRewardPip::SetReward(const std::string& productId)
{
    // Stored even if no picture can be found, because the tooltip needs the id.
    productReward = productId;
    if (const ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(productId); view && icon)
        if (const auto sprite = FindPipSprite(productId, *view))
            icon.Get()->SetSprite(sprite);
}

void OneTimeRewardPip::SetState(State state)
{
    // The clips stand in the order of State, which serves as the index: CLAIMED_NO_FILL is 2 and
    // takes the third. A new state needs a clip at the same place, or at() throws.
    constexpr std::array CLIPS = {"TournamentOneTimeRewardIdle", "TournamentOneTimeRewardCollect",
                                  "TournamentOneTimeRewardCollectedNoFill", "TournamentOneTimeRewardCollectedFill"};
    // Kept even without an animation, since OnClick depends on it.
    currentState = state;
    if (stateAnimation)
        stateAnimation.Get()->Play(CLIPS.at(static_cast<size_t>(state)));
}

void OneTimeRewardPip::OnClick()
{
    if (currentState == State::IDLE)
        GlobalTooltipController::ShowTooltip(
            TournamentOneTimeRewardTooltipController::Create({.wins = index + 1, .product = productReward}), Object(),
            UILayer::DIALOGUE);
    else if (currentState != State::CLAIMABLE)
        GlobalCalloutsController::ShowMessage(Tzor::Trevane::Localize("ID_ALREADY_CLAIMED"));
    else if (onClaim)
        onClaim();
}

} // namespace Krel::UI
