/*
 * Fills the menu shown for a tapped card and passes the player's choices to a listener. Init and
 * InitRequestable are the two ways in: both go through Open for the picture and the name, then
 * switch groups of objects on or off to suit the card. The card stored by Open is the one that
 * later button presses hand over, so one of the two has to run before a button is pressed. The
 * menu changes no card itself.
 */
#include "ui/cards/collection/CardMenuController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

static const Engine::ComponentClasses<CardMenuController> cardMenuClasses;

void CardMenuController::Init(UserCardPtr shown, ICardMenuListener* newListener)
{
    using Style = MaterialPresetAnimation::MaterialStyles;
    Open(std::move(shown), newListener);
    const CardModelPtr model = CardRules::Find(card->id);
    const CardProgress progress = CardProgress::Of(*card);
    // The price plays no part here: a card with enough duplicates shows its upgrade button even if
    // the player can't pay, and the price then gets the INVALID style below. Towers and abilities
    // are ruled out whatever their progress says.
    const bool upgradable = model && !CardRules::IsTowerOrAbility(*model) && progress.IsUpgradable();
    const bool equipable = CardRules::IsOwned(card->id) && !CardRules::IsEquipped(card->id);
    // Each pair of groups gets opposite values, and both are set each time because the same menu
    // is filled again for other cards.
    ToggleObjects(hideWhenUpgradable, !upgradable);
    ToggleObjects(showWhenUpgradable, upgradable);
    ToggleObjects(hideWhenEquipable, !equipable);
    ToggleObjects(showWhenEquipable, equipable);
    ToggleObjects(showWhenRequestable, false);
    // A template may have no upgrade button, so the handle is checked before use.
    if (auto* button = upgradeButton.Get(); button && upgradable) {
        button->SetText(UICardUtility::PriceText(progress.cost));
        button->SetTextMaterial(progress.CanPay() ? Style::IDLE : Style::INVALID);
    }
}

void CardMenuController::InitRequestable(UserCardPtr shown, ICardMenuListener* newListener)
{
    Open(std::move(shown), newListener);
    ToggleObjects(showWhenRequestable, true);
    ToggleObjects(hideWhenRequestable, false);
}

// `shown` must not be null, as its id is read at once. For a card that the game data doesn't know,
// the name and the picture are left untouched, but the card is still stored for the buttons.
void CardMenuController::Open(UserCardPtr shown, ICardMenuListener* newListener)
{
    card = std::move(shown);
    listener = newListener;
    if (const CardModelPtr model = CardRules::Find(card->id)) {
        // A tower goes by the player's own level: at player level 9 the label says 9, whatever
        // card->level holds. An ability shows its league instead of a level.
        const int level = model->cardType == CardTypes::TOWER ? LocalPlayer::Stat().level : card->level;
        auto config = UICharacterCardView::CharConfig::Of(*model);
        config.SetLabel(model->cardType == CardTypes::SPECIAL ? UICardUtility::ArenaText(model->arenaUnlock)
                                                              : UICardUtility::LevelText(level));
        ::UI::RichTextExtension::Text(cardName, UICardUtility::GetLocalizedName(*model));
        UICharacterCardView::Show(characterCard, cardContainer.Get(), config);
    }
    if (animation)
        animation.Get()->Replay();
}

void CardMenuController::SetTransformToFollow(Engine::SceneObject* anchor)
{
    transformToFollow = anchor;
    // Moves the menu right away; otherwise it could be drawn once at the place of the previous
    // card.
    OnLateUpdate();
}

void CardMenuController::OnLateUpdate()
{
    // The position is copied on each update, so the menu follows its slot while the list moves. If
    // the anchor is gone, the menu stays where it was.
    if (const Engine::SceneObject* anchor = transformToFollow.Get())
        Object().SetWorldPosition(anchor->WorldPosition());
}

void CardMenuController::OnClick()
{
    if (listener)
        listener.Get()->OnClick();
}

void CardMenuController::OnClickUpgrade()
{
    // The listener is told first, so its call has returned when the tutorial hears of the click.
    OnClickInfo();
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::TutorialTriggers::CARD_MENU_UPGRADE_CLICKED);
}

// Takes a pointer to the listener's method, so that the buttons share one check for a listener
// that is gone.
void CardMenuController::Tell(void (ICardMenuListener::*action)(UserCardPtr)) const
{
    if (listener)
        (listener.Get()->*action)(card);
}

} // namespace Krel::UI
