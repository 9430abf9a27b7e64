/*
 * Asks the simulation anew for the score and the mana interval, but keeps its own copy of the
 * mana. FollowMana compares that copy with the simulation and, on a difference, posts the new
 * value through SendManaUpdate. A default-constructed side has no simulation, so Ready() must hold
 * before these calls.
 */
#include "battle/game/KrelPlayer.h"

#include "battle/events/BattleEvents.h"
#include "battle/events/EventManager.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Simulation;

KrelPlayer::KrelPlayer(PlayerTags owner, int slot, std::string nickname, AISystem& simulation)
    : owner(owner), slot(slot), nickname(std::move(nickname)), simulation(&simulation), hand(simulation, slot),
      mana(simulation.GetAvailableEnergy(slot))
{
}

int KrelPlayer::Score() const
{
    return std::clamp(simulation->Score(slot), 0, 3);
}

int KrelPlayer::ManaThreshold() const
{
    return simulation->CurrentState().manaGenerationInterval;
}

void KrelPlayer::SendManaUpdate() const
{
    EventManager::Instance().Post(BattleHudEvent{BattleHudEvent::EventTypes::MANA_UPDATE,
                                                 ManaUpdateConfig{owner, mana, static_cast<float>(ManaThreshold())}});
}

void KrelPlayer::FollowMana()
{
    // Stores the new value before the event goes out, since SendManaUpdate sends the member.
    const int previous = std::exchange(mana, simulation->GetAvailableEnergy(slot));
    if (mana != previous)
        SendManaUpdate();
}

} // namespace Krel
