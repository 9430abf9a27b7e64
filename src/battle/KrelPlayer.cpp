#include "battle/KrelPlayer.h"

#include "simulation/AISystem.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Simulation;

KrelPlayer::KrelPlayer(PlayerTags owner, int slot, std::string nickname, const AISystem& simulation)
    : owner(owner), slot(slot), nickname(std::move(nickname)), mana(simulation.GetAvailableEnergy(slot))
{
}

void KrelPlayer::SetScore(int value)
{
    score = std::clamp(value, 0, 3);
}

bool KrelPlayer::FollowMana(const AISystem& simulation)
{
    const int previous = std::exchange(mana, simulation.GetAvailableEnergy(slot));
    return mana != previous;
}

const AICardData* KrelPlayer::GetCardFromTray(AISystem& simulation, int index) const
{
    return simulation.Loadout(slot).GetCardFromTray(index);
}

void KrelPlayer::UseCard(AISystem& simulation, const std::string& cardId) const
{
    simulation.Loadout(slot).UseCard(cardId);
}

void KrelPlayer::LoadCard(AISystem& simulation) const
{
    simulation.Loadout(slot).LoadCard();
}

} // namespace Krel
