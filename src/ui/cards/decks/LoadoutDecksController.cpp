/*
 * Shows the selected deck and lets the player change it: swap in a card, choose a tower or an
 * ability, rename the deck, or start a training match. Refresh reads the whole state from the
 * CardManager, while changes of deck and card are handed to the owner through the config's
 * callbacks. Equipping runs from OnStartEquip over a tap to EquipCard, which animates the swap and
 * reports it only when the cards have arrived. Two states guard this path: `equipping` spans the
 * whole choice, and `inputBlock` just the animation. Init has to come before everything else, as
 * it makes the slots and stores the callbacks.
 */
#include "ui/cards/decks/LoadoutDecksController.h"

#include "animation/Tween.h"
#include "audio/AudioManager.h"
#include "data/player/CardManager.h"
#include "data/player/SelectedDeck.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "modes/MenuMode.h"
#include "net/client/ClientManager.h"
#include "net/match/MatchSearch.h"
#include "tutorial/FtueComponent.h"
#include "tutorial/FtueManager.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/decks/DeckEditNamePopupController.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<LoadoutDecksController> deckEditorClasses;

static std::string StoredDeckName(int deckId)
{
    const auto deck = CardManager::Instance().GetDeckById(deckId);
    return deck ? deck->name : "";
}

static LoadoutSlotController* CreateDeckSlot(Engine::SceneObject* place)
{
    LoadoutSlotController* slot = LoadoutSlotController::Create(place);
    if (slot)
        slot->Object().Add<Tzor::FTE::FtueComponent>().SetId("DECK_SLOT_");
    return slot;
}

void LoadoutDecksController::Init(Config callbacks, LoadoutSlotController::ISlotEventListener* listener)
{
    config = std::move(callbacks);
    tabListener = listener;
    // The slots are made once. A later Init only replaces the callbacks and the listener, and
    // refreshes what is shown.
    if (deckCards.empty()) {
        for (const auto& place : places)
            deckCards.emplace_back(CreateDeckSlot(place.Get()));
        deckToggleGroup.Get()->Init(this, SelectedDeckId());
    }
    Refresh();
}

void LoadoutDecksController::Refresh()
{
    // Has to be set first, since the name and the tabs below are chosen by it.
    currentDeck = SelectedDeckId();
    ToggleObjects(hideInFTEButtons, !Tzor::FTE::FtueManager::InFteBattles());
    SetDeckName(StoredDeckName(currentDeck));
    RefreshTabs();
    RefreshCards();
    RefreshTowerSlots();
}

void LoadoutDecksController::CheckDeck()
{
    if (currentDeck != SelectedDeckId())
        Refresh();
}

void LoadoutDecksController::RefreshTabs()
{
    auto& tabs = *deckToggleGroup.Get();
    // A tab's index is also the id of its deck, so a tab without a deck is hidden.
    for (int index = 0; index < tabs.ButtonCount(); index++)
        SafeSetActive(tabs.Buttons()[index], CardManager::Instance().GetDeckById(index) != nullptr);
    tabs.SelectButton(currentDeck);
    tabs.ResetStates();
}

void LoadoutDecksController::RefreshCards()
{
    UserCards cards = CardManager::Instance().GetEquippedCards();
    // Pads the list with nulls, so that a slot without a card is hidden rather than left with its
    // old one. Cards beyond the last slot are dropped.
    cards.resize(deckCards.size());
    std::vector<std::string> ids;
    for (size_t index = 0; index < cards.size(); index++) {
        SafeSetActive(deckCards[index], cards[index] != nullptr);
        if (cards[index] && deckCards[index]) {
            deckCards[index].Get()->Init(cards[index], this);
            // Only cards that are shown count towards the average cost, so empty slots don't lower
            // it.
            ids.push_back(cards[index]->id);
        }
    }
    deckCostText.Get()->SetText(UICardUtility::AverageCostText(ids));
    // A refresh may come in the middle of equipping, and the wiggling has to match the state
    // afterwards.
    ToggleCardsWiggle(equipping && !inputBlock);
}

void LoadoutDecksController::RefreshTowerSlots()
{
    // The slot's index is ignored, because the same tower goes into both of the deck's tower
    // slots. The editor shows just one of them.
    const auto equipTower = [this](int, const UserCardPtr& card) {
        CardManager::Instance().EquipArenaTowerInBothSlots(SelectedDeckId(), card->id);
        RefreshTowerSlots();
    };
    const auto equipAbility = [this](int, const UserCardPtr& card) {
        CardManager::Instance().EquipAbilityInDeck(SelectedDeckId(), 0, card->id);
        RefreshTowerSlots();
    };
    const CardManager& cards = CardManager::Instance();
    towerSlot.Get()->Init(0, cards.GetEquippedArenaTower(), equipTower, CardTypes::TOWER);
    abilitySlot.Get()->Init(0, cards.GetEquippedAbilityCard(), equipAbility, CardTypes::SPECIAL);
}

void LoadoutDecksController::SetDeckName(std::string_view name)
{
    deckNameText.Get()->SetPlainText(UICardUtility::DeckName(currentDeck, name));
}

void LoadoutDecksController::PlayIntro()
{
    AudioManager::PlayIdFromAudioBank("ui_card_loadout_dropdown");
    sectionAnimation.Get()->Play("DeckManagementIntro");
}

void LoadoutDecksController::PlayIdle()
{
    sectionAnimation.Get()->Play("DeckManagementIdle");
}

// The deck's cards change in a wave that starts at the top left corner.
void LoadoutDecksController::PlayChangeDeckAnim()
{
    for (int index = 0; index < std::ssize(deckCards); index++)
        if (const LoadoutSlotController* slot = deckCards[index].Get()) {
            // The column plus the row, so that diagonals appear together. Slot 6 is in column 2 of
            // row 1, which makes 3 steps and a delay of 0.3 seconds; slot 0 starts at once.
            const int steps = index % CellConfig::CARDS_PER_ROW + index / CellConfig::CARDS_PER_ROW;
            // Stops a fade that is still running from an earlier change of deck, which would
            // otherwise work against the new one.
            Engine::Tween::CancelAll(slot->Object());
            Engine::CanvasGroup::Of(slot->Object()).SetAlpha(0);
            Engine::Tween::To(slot->Object(), "alpha", 1.f, 0.1f).After(0.1f * static_cast<float>(steps));
        }
}

void LoadoutDecksController::ToggleCardsWiggle(bool on)
{
    for (const auto& slot : deckCards)
        if (slot)
            slot.Get()->ToggleWiggle(on);
}

void LoadoutDecksController::OnStartEquip(UserCardPtr card)
{
    // Made on first use and then kept. After a swap, this is the slot that has left the deck, and
    // the next card to equip is shown in it.
    if (!cardToSwitch)
        cardToSwitch = CreateDeckSlot(cardToSwapContainer.Get());
    // A swap in progress still needs cardToSwitch, so a new card must not be put into it until the
    // swap is done.
    if (!cardToSwitch || inputBlock)
        return;
    Object().SetSiblingIndex(Object().Parent()->ChildCount()); // on top, so that cardSwapGroup covers the collection
    equipping = true;
    SafeSetActive(cardSwapGroup, true);
    cardToSwitch.Get()->Init(std::move(card), this);
    ToggleCardsWiggle(true);
}

void LoadoutDecksController::CancelEquipping()
{
    // Does nothing unless a card is being equipped, so it can be called freely, for example
    // whenever the page is left.
    if (!std::exchange(equipping, false))
        return;
    ToggleCardsWiggle(false);
    SafeSetActive(cardSwapGroup, false);
}

// While a card is being equipped, a tap on that card itself puts it into the deck's first slot.
void LoadoutDecksController::OnClickSlot(LoadoutSlotController* slot)
{
    if (!slot || inputBlock)
        return;
    if (equipping) {
        const auto tapped = std::ranges::find(deckCards, Engine::Handle(slot));
        EquipCard(tapped == deckCards.end() ? 0 : tapped - deckCards.begin());
    } else if (tabListener) {
        tabListener.Get()->OnClickSlot(slot);
    }
}

void LoadoutDecksController::EquipCard(size_t slotIndex)
{
    // Blocks input for as long as inputBlock holds the result. The pointer also serves as the sign
    // that a swap is running, which OnClickSlot and OnStartEquip check.
    inputBlock = WindowsManager::Instance()->LoadingLayer()->Hold(LoadingViewType::INVISIBLE);
    ToggleCardsWiggle(false);
    AudioManager::PlayIdFromAudioBank("ui_cardfly");
    // The card is taken now, because cardToSwitch stands for the other slot once the handles are
    // swapped.
    const auto arrive = [this, slotIndex, card = cardToSwitch.Get()->Card()] {
        // The animation moves only the objects. The handles have to follow, so that deckCards
        // keeps the order of the places.
        std::swap(deckCards[slotIndex], cardToSwitch);
        // The slot that leaves the deck is inactive if it had no card, and it must be visible when
        // it is used for the next one.
        SafeSetActive(cardToSwitch, true);
        // Undoes the fixed size from before the animation, so that both slots stretch with their
        // new parents again.
        for (const LoadoutSlotController* slot : {deckCards[slotIndex].Get(), cardToSwitch.Get()})
            Engine::RectTransform::Of(slot->Object()).FillParent();
        // Both states are cleared before the owner is told, so that a refresh from the callback
        // finds the equipping finished and doesn't start the wiggling again.
        inputBlock = nullptr;
        CancelEquipping();
        const auto store = config.onCardEquipped; // a copy, since the owner's refresh replaces it
        store(static_cast<int>(slotIndex), card);
    };
    // Gives both slots a fixed size, since one that stretches would take the size of its new parent.
    for (const LoadoutSlotController* slot : {deckCards[slotIndex].Get(), cardToSwitch.Get()}) {
        Engine::RectTransform& rect = Engine::RectTransform::Of(slot->Object());
        const glm::vec2 size = rect.Size();
        rect.PinTo({0.5f, 0.5f});
        rect.SetSize(size);
    }
    SwapUtility::SwapAnimated(Object(), *deckCards[slotIndex].Get(), *cardToSwitch.Get(), swapAnimDuration, arrive,
                              Engine::Ease::IN_BACK);
}

// While a card is being equipped, no other deck can be shown: it might already hold that card.
void LoadoutDecksController::OnButtonSelected(int index, Tzor::Trevane::UI::ButtonBaseController&)
{
    // Choosing the deck that is already selected is ignored too, which spares the owner a change
    // to the same deck.
    if (const auto change = config.onActiveDeckChange; !equipping && index != SelectedDeckId())
        change(index);
}

void LoadoutDecksController::OnInputAreaClicked()
{
    // Only reports the cancellation. `equipping` stays set until CancelEquipping is called.
    config.onCardEquipped(-1, nullptr);
}

void LoadoutDecksController::OnClickChangeDeckName()
{
    using Popup = DeckEditNamePopupController;
    // The popup starts with the same text that the editor shows, since both pass the stored name
    // through DeckName.
    if (auto* popup = WindowsManager::Open<Popup>(Popup::PATH, UILayer::POPUP))
        popup->Init(currentDeck, UICardUtility::DeckName(currentDeck, StoredDeckName(currentDeck)),
                    [self = Engine::Handle(this)](const std::string& name) {
                        // Updates only the label, since a new name changes nothing else in the
                        // editor. The handle covers an editor that is gone by then.
                        if (self)
                            self.Get()->SetDeckName(name);
                    });
}

void LoadoutDecksController::OnClickTraining()
{
    // The request is sent only after the player has confirmed the warning, and only if the editor
    // still exists.
    const auto start = [self = Engine::Handle(this)] {
        if (self)
            self.Get()->StartTraining();
    };
    Alert::Show({.title = Localize("ID_TRAINING_HEADER"),
                 .message = Localize("ID_TRAINING_WARNING"),
                 .windowActions = {start},
                 .buttonInfo = {"OK"},
                 .uiLayer = UILayer::POPUP});
}

void LoadoutDecksController::StartTraining()
{
    using namespace Tzor::Client;
    // The match is loaded only if the reply contains one and the menu is still the current mode.
    // Otherwise the reply is dropped and the player stays where they are.
    ClientManager::Instance().Get<MatchSearch>().SendTrainingMatchRequest(
        MatchRequestForSelectedDeck(), training.Expect([](const std::optional<Model::KrelMatchFoundResponse>& match) {
            if (MenuMode* menu = MenuMode::Current(); menu && match)
                menu->LoadIntoKrelGameMode(*match, Model::HubScreens::LOADOUT);
        }));
}

} // namespace Krel::UI
