#include "ui/battle/hand/BattleHudLoadoutController.h"

#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "model/gamedata/Cards.h"
#include "tutorial/FtueComponent.h"
#include "tutorial/FtueManager.h"
#include "ui/battle/hand/BattleHudManaBarController.h"
#include "ui/battle/placement/BattleHudSpawnController.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<BattleHudLoadoutController> loadoutClass;

static constexpr char FIRST_TROOP[] = "HAND_FIRST_TROOP"; // the tutorial's name for the slot with the first fighter
static constexpr char ABILITY_HINT[] = "ID_FTE_ABILITY";

void BattleHudLoadoutController::Init(PlayerTags owner, BattleHudSpawnController* placement,
                                      std::function<void()> onSelectionChange)
{
    KrelGame& game = KrelGame::Instance();
    player = &game.GetPlayerByTag(owner);
    spawnController = placement;
    onCardSelectionChange = std::move(onSelectionChange);
    game.onAIEvent.Add({this, &BattleHudLoadoutController::OnAIEvent});
    game.Clock().onFastUpdate.Add({this, &BattleHudLoadoutController::OnFastUpdate});

    CreateSlots();
    nextCard = UIPrefabsManager::Load<BattleHudLoadoutNextSlot>("Krel/Cards/LoadoutNextSlot", nextCardContainer.Get());
    ShowNextCard({player->Hand().NextCard(), 0});
    if (BattleHudLoadoutAbilitySlot* ability = specialCard.Get()) {
        const auto explain = [] { Tzor::FTE::FtueManager::HintInFteBattles(ABILITY_HINT); };
        if (const CardData* card = player->Hand().SpecialCard())
            ability->Init(card, card->model->cooldown, placement ? explain : std::function<void()>(), owner);
        else
            ability->Object().SetActive(false);
        if (!placement)
            ability->DisableInputFunctionality();
    }
}

void BattleHudLoadoutController::CreateSlots()
{
    for (const CardData* card : player->Hand().Tray()) {
        auto* slot = UIPrefabsManager::Load<BattleHudLoadoutSlot>("Krel/Cards/LoadoutSlot", cardsContainer.Get());
        if (!slot)
            return;
        const int index = static_cast<int>(trayCards.size());
        slot->Object().name = fmt::format("Slot{}", index);
        if (auto* marker = slot->Object().Get<Tzor::FTE::FtueComponent>())
            marker->SetId(marker->Id() + std::to_string(index));
        slot->Init(card, *this, Object(), index);
        if (!spawnController)
            slot->DisableInputFunctionality();
        trayCards.push_back(slot);
    }

    // The hand is shuffled, so the tutorial can't name a fighter by the number of its slot.
    const auto troop = std::ranges::find_if(trayCards, [](const BattleHudLoadoutSlot* slot) {
        return slot->Card() && slot->Card()->model->cardType == GameplayCommon::CardTypes::TROOP;
    });
    if (spawnController && troop != trayCards.end()) {
        firstTroop = &(*troop)->Object().Add<Tzor::FTE::FtueComponent>();
        firstTroop.Get()->SetId(FIRST_TROOP);
    }
}

void BattleHudLoadoutController::OnEnable()
{
    if (inputArea)
        inputArea.Get()->AddListener(this);
}

void BattleHudLoadoutController::OnDisable()
{
    if (inputArea)
        inputArea.Get()->RemoveListener(this);
}

void BattleHudLoadoutController::PlayIntro()
{
    StartRoutine(DealCards());
}

Engine::Routine BattleHudLoadoutController::DealCards()
{
    for (BattleHudLoadoutSlot* slot : trayCards) {
        slot->PlayIntro();
        co_await Engine::Seconds(0.2);
    }
}

void BattleHudLoadoutController::OnManaUpdate(float mana)
{
    for (BattleHudLoadoutSlot* slot : trayCards)
        slot->StateUpdate(mana);
    if (specialCard)
        specialCard.Get()->StateUpdate(mana);
    RemindOfCards(mana >= BattleHudManaBarController::MAX_MANA);
}

// Reminds newcomers who leave all their energy unused, since they may not know what to do. The time until the next
// reminder doubles, since some players wait on purpose.
void BattleHudLoadoutController::RemindOfCards(bool isEnergyFull)
{
    if (!firstTroop)
        return;
    if (!isEnergyFull) {
        idleSeconds = 0;
        if (std::exchange(isReminded, false))
            firstTroop.Get()->RemoveTrigger();
        return;
    }
    idleSeconds += Engine::Clock::Instance().FrameTime();
    if (idleSeconds < patience || !Tzor::FTE::FtueManager::RepeatHint(FIRST_TROOP))
        return;
    idleSeconds = 0;
    patience *= 2;
    isReminded = true;
}

void BattleHudLoadoutController::OnLoadoutUpdate()
{
    if (ActorManager::IsCatchingUp())
        return;
    for (BattleHudLoadoutSlot* slot : trayCards) {
        const CardData* card = player->Hand().GetCardFromTray(slot->SlotIndex());
        if (card == slot->Card())
            continue;
        if (slot->Selected())
            DeselectSlot(*slot);
        slot->ChangeCard(card);
    }
}

void BattleHudLoadoutController::AddNextCardToQueue(const CardData* card, float cooldownSeconds)
{
    if (!card || ActorManager::IsCatchingUp() || (!nextCardQueue.empty() && nextCardQueue.front().card == card))
        return;
    nextCardQueue.push_back({card, cooldownSeconds});
    UpdateNextCard();
}

void BattleHudLoadoutController::UpdateNextCard()
{
    if (!nextCard || !nextCard.Get()->Ready() || nextCardQueue.empty())
        return;
    const NextCardConfig next = nextCardQueue.front();
    nextCardQueue.pop_front();
    ShowNextCard(next);
}

void BattleHudLoadoutController::ShowNextCard(NextCardConfig next)
{
    if (nextCard)
        nextCard.Get()->Init(next.card, next.cooldownTime, [this] { UpdateNextCard(); });
}

// While the battle catches up or goes back, the slots don't follow the hand's changes. Afterwards they show its current
// cards.
void BattleHudLoadoutController::OnFastUpdate(bool begins)
{
    if (begins)
        return;
    OnLoadoutUpdate();
    nextCardQueue.clear();
    if (nextCard && nextCard.Get()->Card() != player->Hand().NextCard())
        ShowNextCard({player->Hand().NextCard(), 0});
}

void BattleHudLoadoutController::OnAIEvent(const Tzor::Simulation::AIEvent& event)
{
    using enum Tzor::Simulation::AIEventTypes;
    if (!spawnController)
        return;
    if (event.eventType == RESET_LOADOUT)
        PutCardsBack();

    // The slot notes its own casts. Only this event tells it of a cast from before the player rejoined the battle.
    if (event.eventType == ACTIVATE_SPECIAL && specialCard)
        if (const auto tower = KrelGame::Instance().Simulation().GetAgentFromID(event.agentIndex);
            tower && tower.Team() == 0) {
            specialCard.Get()->PlayAbilityUsed();
            Tzor::FTE::FtueManager::FollowedHint(ABILITY_HINT);
        }
}

// Returns the selected or dragged cards to their slots, but not those that were already dropped: their plays aren't
// answered yet, and the player could make them twice.
void BattleHudLoadoutController::PutCardsBack()
{
    DeselectOthers(nullptr);
    OnLoadoutUpdate();
}

int BattleHudLoadoutController::CurrentManaCost() const
{
    int cost = selectedSlots.empty() ? -1 : 0;
    for (const BattleHudLoadoutSlot* slot : selectedSlots)
        cost += slot->Card() ? slot->Card()->model->cost : 0;
    return cost;
}

bool BattleHudLoadoutController::IsSlotSelected(const BattleHudLoadoutSlot& slot) const
{
    return std::ranges::find(selectedSlots, &slot) != selectedSlots.end();
}

void BattleHudLoadoutController::Select(BattleHudLoadoutSlot& slot)
{
    if (!IsSlotSelected(slot))
        selectedSlots.push_back(&slot);
    if (onCardSelectionChange)
        onCardSelectionChange();
}

// `finger` is empty after a tap on the slot. The card's preview then appears only when the player touches the arena.
void BattleHudLoadoutController::StartPlacement(const BattleHudLoadoutSlot& slot, std::optional<glm::vec2> finger)
{
    if (spawnController)
        spawnController.Get()->StartUnitPlacement(*slot.Card(), finger);
}

void BattleHudLoadoutController::DeselectSlot(BattleHudLoadoutSlot& slot)
{
    if (spawnController && slot.Card())
        spawnController.Get()->CancelPlacement(*slot.Card());
    slot.DeselectSlot();
    std::erase(selectedSlots, &slot);
    cardBeingDragged &= !selectedSlots.empty();
    if (onCardSelectionChange)
        onCardSelectionChange();
}

void BattleHudLoadoutController::DeselectOthers(const BattleHudLoadoutSlot* kept)
{
    for (BattleHudLoadoutSlot* slot : std::vector(selectedSlots.rbegin(), selectedSlots.rend()))
        if (slot != kept)
            DeselectSlot(*slot);
}

void BattleHudLoadoutController::OnSlotClicked(BattleHudLoadoutSlot& slot)
{
    DeselectOthers(&slot);
    cardBeingDragged = false;
    Select(slot);
    if (!slot.tapToUse)
        StartPlacement(slot, std::nullopt);
}

// A second finger may drag a second card, so the first one stays selected.
void BattleHudLoadoutController::OnSlotBeginDrag(BattleHudLoadoutSlot& slot, glm::vec2 position)
{
    if (!cardBeingDragged)
        DeselectOthers(&slot);
    cardBeingDragged = true;
    Select(slot);
    StartPlacement(slot, position);
}

void BattleHudLoadoutController::OnSlotDrag(BattleHudLoadoutSlot& slot, glm::vec2 position)
{
    if (spawnController)
        spawnController.Get()->UpdateUnitPosition(*slot.Card(), position);
}

void BattleHudLoadoutController::OnSlotEndDrag(BattleHudLoadoutSlot& slot, glm::vec2 position)
{
    cardBeingDragged = false;
    ProcessSlotResponse(slot, position);
}

void BattleHudLoadoutController::OnLayerPointerDown(Engine::PointerEvent& event)
{
    if (!selectedSlots.empty() && !selectedSlots.front()->WaitingForResponse() && !cardBeingDragged)
        StartPlacement(*selectedSlots.front(), event.position);
}

void BattleHudLoadoutController::OnLayerPointerUp(Engine::PointerEvent& event)
{
    if (cardBeingDragged || !spawnController)
        return;
    if (selectedSlots.empty())
        spawnController.Get()->ProcessClick(nullptr, event.position, {});
    else
        ProcessSlotResponse(*selectedSlots.front(), event.position);
}

// Passes a drag that begins outside the hand to the selected card, as if it had begun on that card.
void BattleHudLoadoutController::OnLayerBeginDrag(Engine::PointerEvent& event)
{
    if (selectedSlots.empty() || cardBeingDragged)
        return;
    BattleHudLoadoutSlot& slot = *selectedSlots.front();
    event.selected = event.dragTarget = &slot.Object();
    slot.OnBeginDrag(event);
}

void BattleHudLoadoutController::ProcessSlotResponse(BattleHudLoadoutSlot& slot, glm::vec2 position)
{
    if (slot.WaitingForResponse() || !spawnController)
        return;
    if (KrelGame::Instance().MatchEnded()) // a drag may go on until the HUD has disappeared
        return DeselectSlot(slot);
    slot.SetWaitingForResponse(true);
    spawnController.Get()->ProcessClick(slot.Card(), position,
                                        [living = Engine::Handle(this), &slot, played = slot.Card()](bool accepted) {
                                            if (living)
                                                living.Get()->OnResponse(slot, played, accepted);
                                        });
}

// The answer may come a second after the card was dropped. By then the player may have selected another card.
void BattleHudLoadoutController::OnResponse(BattleHudLoadoutSlot& slot, const CardData* played, bool accepted)
{
    if (slot.Card() != played)
        return;
    const bool wasSelected = IsSlotSelected(slot);
    slot.SetWaitingForResponse(false);
    DeselectSlot(slot);
    if (accepted) {
        slot.ChangeCard(nullptr);
    } else if (wasSelected) {
        Select(slot);
        StartPlacement(slot, std::nullopt);
        slot.ShowSelected();
    }
}

void BattleHudLoadoutController::DebugSetCardSlot(int index, const CardData* card)
{
    if (index < 0 || index >= std::ssize(trayCards))
        return;
    DeselectSlot(*trayCards[index]);
    trayCards[index]->ChangeCard(card);
}

void BattleHudLoadoutController::DebugSetNextCard(const CardData* card)
{
    ShowNextCard({card, 0});
}

} // namespace Krel::UI
