#pragma once
// The three sections of the store that show more than their offers.

#include "ui/framework/widgets/InfoWidgets.h"
#include "ui/store/cells/StoreItemCell.h"
#include "ui/store/sections/StoreDisplayController.h"

namespace Krel::UI {

// The card shop, with its shopkeeper and the discount of the player's guild. The server's prices already include the
// discount.
class StoreCardShopDisplayController : public StoreDisplayController
{
public:
    void OnIntroToStore() override;
    void SetDiscountText();

    template <class F> static void Fields(F& f)
    {
        StoreDisplayController::Fields(f);
        f("shopkeeper", &StoreCardShopDisplayController::shopkeeperAnim);
        f("discount", &StoreCardShopDisplayController::discountLabel);
        f("discountText", &StoreCardShopDisplayController::discountText);
    }

private:
    void OnCreate() override;
    void OnGuildLevelUp(const std::any& /*previousLevel*/) { SetDiscountText(); }
    void SetView() override;
    void SortProducts(std::vector<StoreProductPtr>&) const override {} // the cards keep the server's order

    Engine::Handle<Engine::ClipPlayer> shopkeeperAnim;
    Engine::Handle<Engine::SceneObject> discountLabel;
    Engine::Handle<Engine::Label> discountText;
};

// Offers for guilds. Also shows the player's guild, and the gifts that its members get when the first offer is bought.
class StoreGuildDisplayController : public StoreDisplayController
{
public:
    void SetGuildInfo();

    template <class F> static void Fields(F& f)
    {
        StoreDisplayController::Fields(f);
        f("guildGifts", &StoreGuildDisplayController::guildGiftsContainer);
        f("guildInfo", &StoreGuildDisplayController::guildInfo);
    }

private:
    void OnCreate() override;
    void SetView() override;

    Engine::Handle<Engine::SceneObject> guildGiftsContainer;
    Engine::Handle<GuildInfoWidgetController> guildInfo;
};

// The subscriptions. A running one has a button that claims its next reward, disabled until that is due.
class StoreSubscriptionsDisplayController : public StoreDisplayController
{
public:
    bool Claimable() const;
    void OnClickClaim();

    template <class F> static void Fields(F& f)
    {
        StoreDisplayController::Fields(f);
        f("running", &StoreSubscriptionsDisplayController::subscriptionActiveGroup);
        f("runningCell", &StoreSubscriptionsDisplayController::activeSubscriptionCell);
        f("claim", &StoreSubscriptionsDisplayController::activeSubscriptionButton);
        f("nextClaim", &StoreSubscriptionsDisplayController::nextClaimTimer);
        f.Method("OnClickClaim", &StoreSubscriptionsDisplayController::OnClickClaim);
    }

private:
    const char* DefaultCellPrefab() const override { return StoreSubscriptionCellController::TEMPLATE; }
    void SetView() override;
    void ShowClaimable(bool claimable);

    Engine::Handle<Engine::SceneObject> subscriptionActiveGroup;
    Engine::Handle<StoreItemCell> activeSubscriptionCell;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> activeSubscriptionButton;
    Engine::Handle<::UI::TimerWidgetController> nextClaimTimer;
};

} // namespace Krel::UI
