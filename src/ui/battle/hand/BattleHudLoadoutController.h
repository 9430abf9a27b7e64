#pragma once
// A side's hand: four cards, the one that comes next, and the ability. It mirrors the battle's model of that hand,
// keeps track of what is selected, and passes taps and drags on to the BattleHudSpawnController. Part of a HUD, so it
// ends before its battle.

#include "battle/game/KrelPlayer.h"
#include "simulation/match/AIEvent.h"
#include "ui/battle/hand/BattleHudLoadoutAbilitySlot.h"
#include "ui/battle/hand/BattleHudLoadoutNextSlot.h"
#include "ui/battle/hand/BattleHudLoadoutSlot.h"
#include "ui/framework/widgets/InputLayerController.h"

#include <deque>

namespace Tzor::FTE {
class FtueComponent;
}

namespace Krel::UI {

class BattleHudSpawnController;

class BattleHudLoadoutController : public Engine::Component,
                                   public BattleHudLoadoutSlot::IBattleHudLoadoutSlotListener,
                                   public InputLayerController::IInputLayerListener
{
public:
    // If `placement` is null, the cards can't be played, only looked at. The callback may be empty.
    void Init(PlayerTags owner, BattleHudSpawnController* placement, std::function<void()> onSelectionChange);
    void PlayIntro();

    void OnManaUpdate(float mana);
    void OnLoadoutUpdate();
    void AddNextCardToQueue(const CardData* card, float cooldownSeconds); // ignores null

    void DeselectSlot(BattleHudLoadoutSlot& slot); // cancels the card's placement, and the card returns to its slot

    int CurrentManaCost() const; // what all selected cards cost together; -1 if none is selected
    const std::vector<BattleHudLoadoutSlot*>& TrayCards() const { return trayCards; }
    BattleHudLoadoutNextSlot* NextCard() const { return nextCard.Get(); }          // null before Init
    BattleHudLoadoutAbilitySlot* AbilityCard() const { return specialCard.Get(); } // null if the template has none

    // The Debug functions change only what the slots show, until the hand changes. The card must outlive the slots.
    void DebugSetCardSlot(int index, const CardData* card);
    void DebugSetNextCard(const CardData* card);

    template <class F> static void Fields(F& f)
    {
        f("next", &BattleHudLoadoutController::nextCardContainer);
        f("cards", &BattleHudLoadoutController::cardsContainer);
        f("inputArea", &BattleHudLoadoutController::inputArea);
        f("ability", &BattleHudLoadoutController::specialCard);
    }

private:
    struct NextCardConfig
    {
        const CardData* card;
        float cooldownTime; // seconds
    };

    void OnEnable() override;
    void OnDisable() override;
    void OnAIEvent(const Tzor::Simulation::AIEvent& event);
    void PutCardsBack();
    void OnFastUpdate(bool begins);

    void CreateSlots();
    void RemindOfCards(bool isEnergyFull);
    Engine::Routine DealCards();
    void ShowNextCard(NextCardConfig next);
    void UpdateNextCard();

    void OnSlotClicked(BattleHudLoadoutSlot& slot) override;
    void OnSlotBeginDrag(BattleHudLoadoutSlot& slot, glm::vec2 position) override;
    void OnSlotDrag(BattleHudLoadoutSlot& slot, glm::vec2 position) override;
    void OnSlotEndDrag(BattleHudLoadoutSlot& slot, glm::vec2 position) override;
    bool IsSlotSelected(const BattleHudLoadoutSlot& slot) const override;
    void OnLayerPointerDown(Engine::PointerEvent& event) override;
    void OnLayerPointerUp(Engine::PointerEvent& event) override;
    void OnLayerBeginDrag(Engine::PointerEvent& event) override;

    void Select(BattleHudLoadoutSlot& slot);
    void StartPlacement(const BattleHudLoadoutSlot& slot, std::optional<glm::vec2> finger);
    void DeselectOthers(const BattleHudLoadoutSlot* kept);
    void ProcessSlotResponse(BattleHudLoadoutSlot& slot, glm::vec2 position);
    void OnResponse(BattleHudLoadoutSlot& slot, const CardData* played, bool accepted);

    Engine::Handle<Engine::SceneObject> nextCardContainer;
    Engine::Handle<Engine::SceneObject> cardsContainer;
    Engine::Handle<InputLayerController> inputArea;
    Engine::Handle<BattleHudLoadoutAbilitySlot> specialCard;

    const KrelPlayer* player = nullptr; // null before Init
    Engine::Handle<BattleHudSpawnController> spawnController;
    std::function<void()> onCardSelectionChange;
    Engine::Handle<BattleHudLoadoutNextSlot> nextCard;
    std::vector<BattleHudLoadoutSlot*> trayCards;     // the hand's slots, below this object in the tree
    std::vector<BattleHudLoadoutSlot*> selectedSlots; // a touch of the arena places the first one's card
    std::deque<NextCardConfig> nextCardQueue;
    bool cardBeingDragged = false;

    Engine::Handle<Tzor::FTE::FtueComponent> firstTroop; // the slot at which the tutorial shows how a card is played
    float idleSeconds = 0;                               // for how long the player has left full energy unused
    float patience = 10; // idle seconds until a reminder: time to read a hint (about 5 s) and to act
    bool isReminded = false;
};

} // namespace Krel::UI
