#pragma once
// Functions for the battle's HUD that our other games use: for placing cards, for the slots of a hand, and for any
// component. Screen positions are in pixels. Main thread only.

#include "battle/game/KrelPlayer.h"
#include "ui/battle/hand/BattleHudLoadoutSlot.h"
#include "ui/battle/placement/BattleHudSpawnController.h"

namespace Krel::UI {

// Hides the shade over the ground where no card can be put, and the grid.
inline void HideDropZone(BattleHudSpawnController& placement)
{
    placement.ToggleDropZone(false, false);
}

bool InBounds(glm::vec2 mousePosition); // whether the pointer is over the board

// The world position for the label of a unit that is being placed.
inline glm::vec3 GetUnitUIPosition(const BattleHudSpawnController& placement, const glm::vec3& unit)
{
    return unit + glm::vec3(0, placement.worldUnitUIYOffset, 0);
}

// ProcessClick and CleanUpSpawnInfo, for callers that know them by these older names.
inline void ProcessDragEnd(BattleHudSpawnController& placement, const Tzor::Client::Gamedata::CardData* card,
                           glm::vec2 finger, BattleHudSpawnController::Answer inputAccepted)
{
    placement.ProcessClick(card, finger, std::move(inputAccepted));
}
inline void CleanUpSpawn(BattleHudSpawnController& placement, const std::string& unitId)
{
    placement.CleanUpSpawnInfo(unitId);
}

// Sends the HUD the player's mana and its rate again.
inline void StartManaEscalation(const KrelPlayer& player)
{
    player.SendManaUpdate();
}

enum class SlotAnim
{
    IDLE,
    READY,
    WIGGLE,
};

// Plays the card's clip for being at rest (IDLE), pressed (READY) or selected (WIGGLE). The callback comes at the
// clip's end, and may be empty. A clip with a callback is never queued.
void PlaySlotAnim(BattleHudLoadoutSlot& slot, SlotAnim anim, bool queued, std::function<void()> onComplete);

// Runs the action after that many seconds of game time, unless the component has gone by then.
inline void DelayedAction(Engine::Component& owner, std::function<void()> action, float delay)
{
    owner.CallAfter(delay, std::move(action));
}

} // namespace Krel::UI
