/*
 * Adds to the common section what three kinds of store section need: a guild discount, guild
 * details with gifts, and the claiming of a running subscription. The base class calls the SetView
 * overrides from Init, and each of them runs the base's SetView before its own part. The card shop
 * and the guild section also listen for guild events from OnCreate on, so their guild data is
 * refreshed between two calls of Init.
 */
#include "ui/store/sections/SpecialSections.h"

#include "data/guild/PerksManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<StoreCardShopDisplayController, StoreGuildDisplayController,
                                      StoreSubscriptionsDisplayController>
    specialDisplayClasses;

void StoreCardShopDisplayController::OnCreate()
{
    GameEventsManager& events = GameEventsManager::Instance();
    events.RegisterListener(GameEventsConstants::ON_GUILD_LEVEL_UP,
                            {this, &StoreCardShopDisplayController::OnGuildLevelUp});
    events.RegisterListener(GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE,
                            {this, &StoreCardShopDisplayController::SetDiscountText});
}

void StoreCardShopDisplayController::SetView()
{
    StoreDisplayController::SetView();
    SetDiscountText();
}

void StoreCardShopDisplayController::SetDiscountText()
{
    const float discount = PerksManager::Shared().GetUserCardDiscount(LocalPlayer::Stat().guildLevel);
    SafeSetActive(discountLabel, discount > 0);
    // The discount is a fraction: 0.125 is shown as 12.5 and 0.1 as 10, since four significant
    // digits hide the rounding of the float. At zero the label is hidden and the text is left
    // alone.
    if (discountText && discount > 0)
        discountText.Get()->SetText(
            Localize("ID_STORE_CARD_SHOP_GUILD_DISCOUNT_FORMAT", {fmt::format("{:.4g}", discount * 100)}));
}

void StoreCardShopDisplayController::OnIntroToStore()
{
    StoreDisplayController::OnIntroToStore();
    if (Engine::ClipPlayer* shopkeeper = shopkeeperAnim.Get()) {
        shopkeeper->Replay("Shopkeeper_Intro");
        // Queued after Replay, so that the idle clip follows once the intro has ended.
        shopkeeper->Queue("Shopkeeper_idle");
    }
}

void StoreGuildDisplayController::OnCreate()
{
    for (const std::string_view event :
         {GameEventsConstants::ON_CURRENT_GUILD_UPDATED, GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE})
        GameEventsManager::Instance().RegisterListener(event, {this, &StoreGuildDisplayController::SetGuildInfo});
}

void StoreGuildDisplayController::SetView()
{
    StoreDisplayController::SetView();
    SetGuildInfo();
    // Init has sorted the products by now, so the front one is the cheapest. An empty list has no
    // front to read.
    if (!Config().products.empty())
        StoreItemCell::ShowGuildGifts(*Config().products.front(), guildGiftsContainer.Get());
}

void StoreGuildDisplayController::SetGuildInfo()
{
    if (guildInfo)
        guildInfo.Get()->Set(LocalPlayer::Stat().guildName, LocalPlayer::Stat().guildIcon);
}

bool StoreSubscriptionsDisplayController::Claimable() const
{
    // A claim time equal to the server's time already counts as due.
    return Config().activeSubscription && Config().subscriptionNextClaimAt <= LocalPlayer::ServerTime();
}

void StoreSubscriptionsDisplayController::SetView()
{
    StoreDisplayController::SetView();
    const StoreProductPtr& running = Config().activeSubscription;
    SafeSetActive(subscriptionActiveGroup, running != nullptr);
    if (!running)
        return;
    if (const auto view = StoreProductView::GetStoreProductViewForKey(running->viewId); view && activeSubscriptionCell)
        activeSubscriptionCell.Get()->Init(*view);
    ShowClaimable(Claimable());
    // Has to follow ShowClaimable, which can show the timer again. With the next claim and the
    // expiry both at 2000 there is nothing left to count down to. With the claim at 1900 the timer
    // runs, and its end enables the button without another SetView.
    if (Config().subscriptionNextClaimAt >= running->product->subscriptionExpiresAt)
        SafeSetActive(nextClaimTimer, false); // today's share was the last one
    else if (nextClaimTimer && !Claimable())
        nextClaimTimer.Get()->Init(Config().subscriptionNextClaimAt, [this] { ShowClaimable(true); });
}

void StoreSubscriptionsDisplayController::ShowClaimable(bool claimable)
{
    using Tzor::Trevane::UI::ButtonState;
    SafeSetActive(nextClaimTimer, !claimable);
    if (activeSubscriptionButton)
        activeSubscriptionButton.Get()->SetState(claimable ? ButtonState::ACTIVE : ButtonState::DISABLED);
}

void StoreSubscriptionsDisplayController::OnClickClaim()
{
    if (const StoreProductPtr running = Config().activeSubscription; running && running->buyAction)
        running->buyAction(running, activeSubscriptionButton.Get()->Object().WorldPosition());
}

} // namespace Krel::UI
