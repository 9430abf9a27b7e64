/*
 * OnUpdate picks a card and Play picks the cell and sends it, at most one card per update.
 * isWaiting keeps the next card back until the battle has answered.
 */
#include "app/console/AutoPlayer.h"

#include "simulation/match/AIWorld.h"

namespace Krel {

using namespace Tzor::Simulation;
using GameplayCommon::CardTypes;

namespace {

constexpr int OWN_BANK_Y = 12;     // the row of cells at the player's own bank of the river
constexpr int ENEMY_TOWERS_Y = 25; // the row of the enemy's towers, at which spells are aimed

} // namespace

void AutoPlayer::OnUpdate()
{
    if (!battle || isWaiting || battle->GameState() != KrelGame::GameStates::RUNNING ||
        battle->Clock().IsFastUpdating())
        return;
    AISystem& simulation = battle->Simulation();
    const int mana = simulation.GetAvailableEnergy(battle->Player().slot);
    // With 4 mana and costs of 6, 4 and 3 in the tray, the second card is played. An empty place
    // is skipped.
    for (int i = 0; i < AICardLoadout::MAX_TRAY_COUNT; ++i) {
        const AICardData* card = battle->Player().Loadout().GetCardFromTray(i);
        if (card && card->model->cost <= mana) {
            Play(*card);
            return;
        }
    }
}

void AutoPlayer::Play(const AICardData& card)
{
    const int x = isOnLeftLane ? AIWorld::GRID_LANE_A_X_LEFT : AIWorld::GRID_LANE_B_X_LEFT;
    // Changes even if the card is then refused, so the next try goes to the other lane.
    isOnLeftLane = !isOnLeftLane;
    const bool isSpell = card.model->cardType == CardTypes::SPELL;
    const IntVector2 cell = battle->Simulation().SnapInSpawnableArea(
        {x, isSpell ? ENEMY_TOWERS_Y : OWN_BANK_Y}, static_cast<int>(card.model->cardType), card.model->freeSpawn);
    // Set before sending, or an immediate answer would be overwritten and no card would ever
    // follow.
    isWaiting = true;
    battle->SendSpawnCardAction(card, AIWorld::SnapToGrid(cell), [living = Engine::Handle<AutoPlayer>(this)](bool) {
        if (AutoPlayer* self = living.Get())
            self->isWaiting = false;
    });
}

} // namespace Krel
