/*
 * Reads a side's score and spendable mana from the simulation by slot; FollowMana remembers the
 * mana it last saw, so each call compares with the one before.
 */
#include "battle/KrelPlayer.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Simulation;

KrelPlayer::KrelPlayer(PlayerTags owner, int slot, std::string nickname, AISystem& simulation)
    : owner(owner), slot(slot), nickname(std::move(nickname)), simulation(&simulation),
      mana(simulation.GetAvailableEnergy(slot))
{
}

int KrelPlayer::Score() const
{
    return std::clamp(simulation->Score(slot), 0, 3);
}

bool KrelPlayer::FollowMana()
{
    const int previous = std::exchange(mana, simulation->GetAvailableEnergy(slot));
    return mana != previous;
}

} // namespace Krel
