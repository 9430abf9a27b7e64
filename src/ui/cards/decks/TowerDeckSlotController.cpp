/*
 * Shows the tower or ability that a deck uses and lets the player replace it. Init takes the state
 * anew and redraws the slot from it. A tap on the change button opens TowerSelectController, whose
 * choice goes through OnChangeCard to the slot's owner. The slot doesn't take over the chosen card
 * itself: it shows it once Init is called again.
 */
#include "ui/cards/decks/TowerDeckSlotController.h"

#include "data/gamedata/Cards.h"
#include "data/gamedata/Leagues.h"
#include "data/notifications/NotificationsManager.h"
#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/decks/TowerSelectController.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Events::NotificationType;
using Tzor::Trevane::Localize;
using Tzor::Trevane::UI::ButtonState;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<TowerDeckSlotController> towerSlotClasses;

void TowerDeckSlotController::Init(int index, UserCardPtr equipped, OnEquipped onEquipped, CardTypes type)
{
    const CardModelPtr model = equipped ? CardRules::Find(equipped->id) : nullptr;
    slotIndex = index;
    // A card that the game data lacks is dropped, so the slot counts as locked, and the click
    // handlers need to check only this field. The lookup stands before the move, which empties
    // `equipped`.
    card = model ? std::move(equipped) : nullptr;
    onCardEquipped = std::move(onEquipped);
    slotType = type;
    if (auto* button = changeButton.Get()) {
        button->SetState(card ? ButtonState::ACTIVE : ButtonState::DISABLED);
        button->interactable = true; // so that a tap says why the slot is locked
    }
    SetUpCard(model.get());
    SetUpTexts(model.get());
    if (notifierWidget)
        notifierWidget.Get()->SetType(NewsType());
}

void TowerDeckSlotController::SetUpCard(const CardModel* model)
{
    UICharacterCardView::CharConfig config;
    if (model) {
        config = UICharacterCardView::CharConfig::Of(*model);
        if (GetAvailableType(*model) == Tzor::Client::Gamedata::AvailableType::UNRELEASED)
            config.spritePath = UICharacterCardView::UNRELEASED_ICON;
    } else {
        config.spritePath = UICharacterCardView::LOCKED_ICON;
        config.state = UICharacterCardView::State::INACTIVE;
        config.showCost = false;
    }
    // Set after both branches, since the frame follows the slot's type even when the slot is
    // locked.
    config.framePath = slotType == CardTypes::TOWER ? Constants::CARD_TOWER_FRAME : Constants::CARD_ABILITY_FRAME;
    UICharacterCardView::Show(cardView, cardContainer.Get(), config);
}

void TowerDeckSlotController::SetUpTexts(const CardModel* model)
{
    const auto data = Tzor::Client::Gamedata::CurrentGamedata();
    RichTextExtension::Text(slotTypeText, TextForType("ID_GLOBAL_SLOT_TYPE_"));
    RichTextExtension::Text(nameText,
                            model ? UICardUtility::GetLocalizedName(*model) : Localize("ID_GLOBAL_SLOT_LOCKED"));
    // Without a card both league texts are emptied, or those of the previous card would stay.
    RichTextExtension::Text(leagueName, model ? Localize(GetNameForLeagueNumber(*data, model->arenaUnlock)) : "");
    RichTextExtension::Text(leagueNumber, model ? UICardUtility::ArenaText(model->arenaUnlock) : "");
}

// The type's name completes the key, so each prefix needs a text for towers and one for abilities.
std::string TowerDeckSlotController::TextForType(std::string_view keyPrefix) const
{
    return Localize(std::string(keyPrefix) + UICardUtility::CardTypeName(slotType));
}

NotificationType TowerDeckSlotController::NewsType() const
{
    return slotType == CardTypes::TOWER ? NotificationType::NEW_TOWERS : NotificationType::NEW_ABILITIES;
}

// Falls back on the slot's own object, so that a flying card has a target even without a
// container.
glm::vec3 TowerDeckSlotController::SwapTarget() const
{
    return (cardContainer ? *cardContainer.Get() : Object()).WorldPosition();
}

void TowerDeckSlotController::OnChangeCard(const UserCardPtr& chosen)
{
    // Init assigns onCardEquipped, which would otherwise destroy the function while it still runs.
    if (const OnEquipped tell = onCardEquipped) // a copy, since the call leads to another Init
        tell(slotIndex, chosen);
}

void TowerDeckSlotController::OnClickChange()
{
    if (!card)
        return CardPopups::ShowCallout(TextForType("ID_CALLOUT_LOCKED_SLOT_TYPE_"), true);
    CardManager::Instance().RemoveNewCardNotificationForId(card->id);
    if (auto* window = WindowsManager::Open<TowerSelectController>(TowerSelectController::PATH, UILayer::POPUP))
        window->Init(card, slotIndex, [self = Engine::Handle(this)](const UserCardPtr& chosen) {
            if (self)
                self.Get()->OnChangeCard(chosen);
        });
    // Clears the news of the whole type, while the call further up clears that of the equipped
    // card. It runs even if the window didn't open.
    Tzor::Events::NotificationsManager::Instance().RemoveAllNotifications(NewsType());
}

void TowerDeckSlotController::OnClickCard()
{
    if (!card)
        return CardPopups::ShowCallout(TextForType("ID_CALLOUT_EMPTY_SLOT_TYPE_"), true);
    CardManager::Instance().RemoveNewCardNotificationForId(card->id);
    CardPopups::ShowInfo(card);
}

} // namespace Krel::UI
