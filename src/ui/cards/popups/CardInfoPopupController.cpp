/*
 * Adds level progress, rarity, experience and the upgrade button to the card popup. Both Init
 * methods set their flags before they call ShowCard, because its Refresh comes back here through
 * ShowOwnParts, which reads them. OnClickUpgrade hands the card to the upgrade action, or offers
 * soft currency when the player can't pay.
 */
#include "ui/cards/popups/CardInfoPopupController.h"

#include "data/gamedata/CardLevels.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/CurrentGamedata.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Trevane::UI::ButtonState;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<CardInfoPopupController> cardInfoClasses;

void CardInfoPopupController::Init(UserCardPtr owned, CardPopups::CardAction upgradeAction,
                                   CardPopups::CardAction useAction)
{
    isOwnCopy = true;
    onUpgrade = std::move(upgradeAction);
    ShowCard(std::move(owned), std::move(useAction));
}

// Shows the card at the given level through a display card. No use action is passed, so the use
// button stays hidden. A null model leaves the popup unfilled.
void CardInfoPopupController::Init(const CardModelPtr& shown, int level, bool forceActive)
{
    isOwnCopy = false;
    isForcedActive = forceActive;
    ShowCard(shown ? CardRules::DisplayCard(shown->id, level) : nullptr, {});
}

void CardInfoPopupController::ShowOwnParts(int level)
{
    SafeSetActive(topBarContainer, isOwnCopy);
    if (LoadoutSlotController* picture = slot.Get()) {
        // In the tournament view the picture gets a display card at that level, so the player's
        // own card isn't changed.
        picture->Init(tournamentView ? CardRules::DisplayCard(card->id, level) : card, nullptr, isForcedActive,
                      tournamentView);
        picture->ToggleProgressBar(ShowsProgress());
    }
    SafeSetActive(barRoom, ShowsProgress());
    if (Engine::Label* rarity = rarityText.Get()) {
        rarity->SetText(UICardUtility::GetLocalizedRarity(static_cast<GameplayCommon::RarityTypes>(model->rarity)));
        rarity->SetColor(::UI::UIColorsHelper::GetRarityColor(model->rarity).textColor);
    }
    RichTextExtension::Text(unitTypeText, UICardUtility::GetLocalizedCardType(model->cardType));
    RichTextExtension::Text(xpGainText, fmt::format(Constants::INLINE_CURRENCY_TEXT, Constants::INLINE_CURRENCY_XP) +
                                            std::to_string(GetXpGain()));
    ShowProgress();
}

void CardInfoPopupController::ShowProgress()
{
    using Style = MaterialPresetAnimation::MaterialStyles;
    const CardProgress progress = CardProgress::Of(*card);
    const bool upgradable = PreviewsUpgrade();
    if (upgradable)
        SetUpgradableView();
    else
        SetDefaultView();
    // Comes after the view is chosen, so that an object listed in both groups ends up hidden at
    // the highest level.
    if (progress.IsMax())
        ToggleObjects(hideInMaxState, false);
    SafeSetActive(maxLevelGroup, ShowsProgress() && progress.IsMax());
    RichTextExtension::Text(maxLevelText, std::to_string(card->level));
    RichTextExtension::Text(upgradeCostText, UICardUtility::PriceText(progress.cost));

    SafeSetActive(upgradeButton, ShowsProgress() && onUpgrade);
    if (auto* button = upgradeButton.Get()) {
        // A card that can be upgraded but not paid for keeps an active button, with its text
        // marked invalid, since the tap then leads to the currency offer.
        button->SetState(upgradable ? ButtonState::ACTIVE : ButtonState::DISABLED);
        if (upgradable)
            button->SetTextMaterial(progress.CanPay() ? Style::IDLE : Style::INVALID);
    }
}

// Both groups are set in either view, so a Refresh can switch in both directions.
void CardInfoPopupController::SetDefaultView() const
{
    ToggleObjects(showWhenUpgradable, false);
    ToggleObjects(hideWhenUpgradable, true);
}

void CardInfoPopupController::SetUpgradableView() const
{
    ToggleObjects(showWhenUpgradable, true);
    ToggleObjects(hideWhenUpgradable, false);
}

int CardInfoPopupController::GetXpGain() const
{
    const auto data = Tzor::Client::Gamedata::CurrentGamedata();
    // The reward is that of the next level: a card at level 8 asks for level 9. A copy that isn't
    // the player's own gives 0.
    return isOwnCopy && data ? GetXpReward(*data, card->level + 1, model->rarity) : 0;
}

void CardInfoPopupController::OnClickUpgrade()
{
    // IsClosing stops a second tap from upgrading again while the popup closes.
    if (!model || !PreviewsUpgrade() || IsClosing())
        return;
    const CardProgress progress = CardProgress::Of(*card);
    if (progress.CanPay()) {
        if (onUpgrade)
            onUpgrade(card);
        Close();
    } else if (auto* upsell = OpenPopup<CardPopups::ISoftCurrencyUpsell>()) {
        // The callback goes back through OnClickUpgrade, which works out the progress anew and
        // then takes the paying branch. The check before it keeps a player who still can't pay
        // from getting the offer again at once.
        upsell->OfferSoftCurrency(progress.cost, [self = Engine::Handle(this), progress] {
            if (self && progress.CanPay())
                self.Get()->OnClickUpgrade();
        });
    }
}

} // namespace Krel::UI
