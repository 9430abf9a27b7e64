/*
 * Fills the popup that describes a tournament and turns a click on its join button into a decision
 * about payment. GetPath picks the template by the rewards that the tournament has, and Init fills
 * its labels, prizes and reward widgets and looks up the entry product. OnClickJoin then tries a
 * free entry, the player's balance and an offer from the store, in that order. Each way that
 * succeeds ends in Join, which passes the choice to the stored callback and closes the popup.
 */
#include "ui/events/tournaments/TournamentConfirmController.h"

#include "data/player/PlayerRecords.h"
#include "data/store/Products.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LocalPlayer.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/store/upsell/UpsellPopupController.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<TournamentOneTimeWidgetController, TournamentConfirmController>
    tournamentConfirmClasses;

// "10 Bristleboar" or "250 Gold" where the widget shows the product's contents, else the product's name.
static std::string DescribeReward(const StoreProductView& view, const LiveEventRewardsDropWidget::ViewConfig& shown)
{
    if (shown.id == view.viewId)
        return view.nameLoc;
    // The widget's main text comes first, then the name: that of the card if there is a card
    // model, else that of the consumable with the shown id.
    return Localize(
        "ID_TOURNAMENT_REWARD_FORMAT",
        {shown.mainText, shown.cardModel
                             ? UICardUtility::GetLocalizedName(*shown.cardModel)
                             : Tzor::Client::Model::ToConsumable({.type = view.consumableType, .key = shown.id}).name});
}

void TournamentOneTimeWidgetController::Init(const Config& config)
{
    atWins.Get()->SetText(AtWinsText(config.wins));
    SafeSetActive(claimedIcon, config.claimed);
    const ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(config.productId);
    // Without a view, the drop widget is hidden and the quantity label keeps its text.
    SafeSetActive(dropWidget, view != nullptr);
    if (!view)
        return;
    // Must come before the next line, which reads back the config that is set here.
    dropWidget.Get()->Init(LiveEventRewardsDropWidget::GetDropConfigForView(*view));
    quantity.Get()->SetText(DescribeReward(*view, dropWidget.Get()->Config()));
}

const char* TournamentConfirmController::GetPath(const TournamentData& tournament)
{
    // One-time rewards take precedence: a tournament that also has a top reward still gets this
    // template.
    if (!tournament.oneTimeRewardsAtWins.empty())
        return "Krel/10.0_Tournament/10.1.1_TournamentConfirmOneTimeReward";
    return tournament.topReward.empty() ? "Krel/10.0_Tournament/10.1.1_TournamentConfirm"
                                        : "Krel/10.0_Tournament/10.1.1_TournamentConfirmCard";
}

void TournamentConfirmController::Init(TournamentDataPtr data, TournamentConfig instance, TournamentJoinCallback join)
{
    // Nothing is stored without data, so entryProduct stays null and OnClickJoin returns before it
    // uses the tournament.
    if (!data)
        return;
    tournament = std::move(data);
    tournamentConfig = std::move(instance);
    onJoin = std::move(join);
    entryProduct = FindProductById(tournament->entryProduct);

    RichTextExtension::Text(name, Localize(tournament->nameLocId));
    RichTextExtension::Text(description, Localize(tournament->descLocId));
    RichTextExtension::Text(extendedDescription, Localize(tournament->extendedDescLocId));
    RichTextExtension::Text(joinText, TournamentManager::GetEntryFeeText(*tournament));
    RichTextExtension::Text(atNoWins, AtWinsText(0));
    RichTextExtension::Text(atTopWins, AtWinsText(tournament->maxWins));
    ShowTournamentIcons(*tournament, icon, bgIcon);
    // The prize for 0 wins is what the player gets in the worst case, and the one for maxWins is
    // the best.
    ShowTournamentPrize(*tournament, 0, guaranteedCurrency, guaranteedCards);
    ShowTournamentPrize(*tournament, tournament->maxWins, topCurrency, topCards);

    if (!tournament->topReward.empty())
        AddReward(finalRewardContainer, tournament->maxWins, tournament->topReward);
    // Two lists that belong together by index. If there are rewards at 3, 6 and 9 wins but just
    // two products, the third widget is made without a product id.
    const auto& products = tournament->oneTimeRewardsProduct;
    for (size_t index = 0; index < tournament->oneTimeRewardsAtWins.size(); ++index)
        AddReward(oneTimeRewardsContainer, tournament->oneTimeRewardsAtWins[index],
                  index < products.size() ? products[index] : "");
}

void TournamentConfirmController::AddReward(const Engine::Handle<Engine::SceneObject>& container, int wins,
                                            std::string productId) const
{
    using Widget = TournamentOneTimeWidgetController;
    // One number covers all rewards up to it: if the highest claimed is 6, the rewards at 3 and 6
    // wins are marked as claimed and the one at 9 is not.
    const bool claimed = TournamentManager::Instance().GetHighestWinsClaimed(tournamentConfig.id) >= wins;
    // A template without this container gets no widget, so Init can add rewards without knowing
    // which template is loaded.
    if (auto* widget = container ? UIPrefabsManager::Load<Widget>(Widget::PATH, container.Get()) : nullptr)
        widget->Init({wins, std::move(productId), claimed});
}

// Only checks hard and soft currency. For other currencies, the server decides.
bool TournamentConfirmController::CanPay() const
{
    // Reads entryProduct without a check, so callers must have made sure that it isn't null, as
    // OnClickJoin does. A balance equal to the price is enough: 100 pays for 100.
    const ConsumableType currency = entryProduct->currencyType;
    return (currency != ConsumableType::HARD_CURRENCY && currency != ConsumableType::SOFT_CURRENCY) ||
           entryProduct->price <= static_cast<float>(GetCurrency(LocalPlayer::Stat(), currency));
}

void TournamentConfirmController::OnClickJoin()
{
    if (!entryProduct)
        return;
    // Asked before the balance, so a free entry is used even by a player who could pay.
    if (TournamentManager::HasFreeEntry(*tournament))
        return Join(true);
    if (CanPay())
        return Join(false);

    const int cost = static_cast<int>(entryProduct->price);
    // Just hard and soft currency can get here, since CanPay accepts all others. What isn't hard
    // currency below is therefore soft.
    if (entryProduct->currencyType == ConsumableType::HARD_CURRENCY)
        return UpsellPopupController::Open(UpsellState::BUY_HARD_CURRENCY, false, cost);
    // The offer also calls back if the player has bought nothing.
    UpsellPopupController::Open(UpsellState::USE_OTHER_CURRENCY, false, cost, [self = Engine::Handle(this)] {
        // The popup may be gone by the time the offer calls back, so the lambda holds a handle
        // instead of a bare pointer. The balance is checked again, and if it is still too low, the
        // popup stays open.
        if (self && self.Get()->CanPay())
            self.Get()->Join(false);
    });
}

void TournamentConfirmController::Join(bool useFreeTokens)
{
    // Empties the member before the call, so a second click or a late callback from the store
    // can't join twice. The id is that of the TournamentConfig, not of the game data row.
    if (const TournamentJoinCallback join = std::exchange(onJoin, nullptr))
        join({tournamentConfig.id, useFreeTokens});
    Close();
}

} // namespace Krel::UI
