#pragma once
// The deck editor, the first cell of the cards page: the selected deck's name, cards, tower and ability, and a tab for
// each deck. A card that is being equipped waits below the deck, whose cards wiggle until one is tapped.

#include "ui/cards/collection/CardRows.h"
#include "ui/cards/decks/TowerDeckSlotController.h"
#include "ui/framework/controls/ButtonBaseToggleGroup.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

class LoadoutDecksController : public ScrollViewCell,
                               public Tzor::Trevane::UI::IButtonBaseToggleGroupDelegate,
                               public LoadoutSlotController::ISlotEventListener
{
public:
    // What the editor asks of its owner, who stores the change and then refreshes the editor.
    struct Config
    {
        std::function<void(int deckId)> onActiveDeckChange;
        std::function<void(int slotIndex, const UserCardPtr& card)> onCardEquipped; // -1 and null: the player cancels
    };

    // The listener is notified of taps on the deck's cards, except while a card is being equipped.
    void Init(Config callbacks, LoadoutSlotController::ISlotEventListener* listener);
    void Refresh();
    void CheckDeck(); // refreshes the editor if another deck has been selected meanwhile
    void SetDeckName(std::string_view name);

    void PlayIntro();
    void PlayIdle();
    void PlayChangeDeckAnim();

    bool EquipState() const { return equipping; }
    void OnStartEquip(UserCardPtr card);
    void CancelEquipping();

    void OnClickSlot(LoadoutSlotController* slot) override;
    bool ValidateSelection(int, Tzor::Trevane::UI::ButtonBaseController&) override { return !equipping; }
    void OnButtonSelected(int index, Tzor::Trevane::UI::ButtonBaseController&) override;
    void OnInputAreaClicked();
    void OnClickChangeDeckName();
    void OnClickTraining();

    template <class F> static void Fields(F& f)
    {
        f("tabs", &LoadoutDecksController::deckToggleGroup);
        f("places", &LoadoutDecksController::places);
        f("towerSlot", &LoadoutDecksController::towerSlot);
        f("abilitySlot", &LoadoutDecksController::abilitySlot);
        f("deckName", &LoadoutDecksController::deckNameText);
        f("deckCost", &LoadoutDecksController::deckCostText);
        f("sectionAnimation", &LoadoutDecksController::sectionAnimation);
        f("hideInFTE", &LoadoutDecksController::hideInFTEButtons);
        f("cardSwapGroup", &LoadoutDecksController::cardSwapGroup);
        f("cardToSwap", &LoadoutDecksController::cardToSwapContainer);
        f("swapAnimDuration", &LoadoutDecksController::swapAnimDuration);
        f.Method("CheckDeck", &LoadoutDecksController::CheckDeck);
        f.Method("OnInputAreaClicked", &LoadoutDecksController::OnInputAreaClicked);
        f.Method("OnClickChangeDeckName", &LoadoutDecksController::OnClickChangeDeckName);
        f.Method("OnClickTraining", &LoadoutDecksController::OnClickTraining);
    }

private:
    void RefreshTabs();
    void RefreshCards();
    void RefreshTowerSlots();
    void ToggleCardsWiggle(bool on);
    void EquipCard(size_t slotIndex);
    void StartTraining();

    // The template sets all of these, so none of them is null.
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseToggleGroup> deckToggleGroup;
    ObjectGroup places; // the parents of the deck's cards, in their order
    Engine::Handle<TowerDeckSlotController> towerSlot;
    Engine::Handle<TowerDeckSlotController> abilitySlot;
    Engine::Handle<Engine::Label> deckNameText;
    Engine::Handle<Engine::Label> deckCostText;
    Engine::Handle<Engine::ClipPlayer> sectionAnimation;
    ObjectGroup hideInFTEButtons;
    Engine::Handle<Engine::SceneObject> cardSwapGroup;
    Engine::Handle<Engine::SceneObject> cardToSwapContainer;
    float swapAnimDuration = 0.5f; // seconds

    Config config;
    Engine::Handle<LoadoutSlotController::ISlotEventListener> tabListener;
    std::vector<Engine::Handle<LoadoutSlotController>> deckCards; // one in each of `places`; inactive without a card
    Engine::Handle<LoadoutSlotController> cardToSwitch;           // the slot of the card that is being equipped
    int currentDeck = 0;
    bool equipping = false;
    std::shared_ptr<void> inputBlock; // blocks input while two cards are swapped
    ServerRequest training{this};
};

} // namespace Krel::UI
