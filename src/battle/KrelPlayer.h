#pragma once
// One of the two sides of a battle, as the outside sees it: its score, its hand,
// and its mana as it was seen last. Lives as long as the battle.

#include "simulation/AISystem.h"

#include <string>

namespace Krel {

enum class PlayerTags
{
    PLAYER, // on this device, team 0
    OPPONENT,
};

class KrelPlayer
{
public:
    PlayerTags owner = PlayerTags::PLAYER;
    int slot = 0;
    std::string nickname;

    KrelPlayer() = default; // until the battle is set up
    KrelPlayer(PlayerTags owner, int slot, std::string nickname, Tzor::Simulation::AISystem& simulation);

    int Score() const; // 0 to 3
    int Mana() const { return mana; }
    bool FollowMana(); // true if the mana that can be spent has changed
    Tzor::Simulation::AICardLoadout& Loadout() const { return simulation->Loadout(slot); }

private:
    Tzor::Simulation::AISystem* simulation = nullptr;
    int mana = 0;
};

} // namespace Krel
