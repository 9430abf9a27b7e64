#pragma once
// One of the two sides of a battle, as the HUD needs it: its score, its hand, and its mana at the last update. Lives as
// long as the battle.

#include "battle/game/LoadoutController.h"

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

    KrelPlayer() = default; // a side without a match, until KrelGame::Init
    KrelPlayer(PlayerTags owner, int slot, std::string nickname, Tzor::Simulation::AISystem& simulation);

    int Score() const;                                            // 0 to 3
    int Objective() const { return simulation->Objective(slot); } // side towers it felled: 1 or 2 for one, 3 for both
    bool Ready() const { return simulation != nullptr; }

    int Mana() const { return mana; } // less the cost of plays that the match hasn't run yet
    int ManaThreshold() const;        // ticks per point of mana, at the present rate
    void FollowMana();                // sends MANA_UPDATE if the mana has changed
    void SendManaUpdate() const;      // on the battle's bus

    const LoadoutController& Hand() const { return hand; }
    Tzor::Simulation::AICardLoadout& Loadout() const { return simulation->Loadout(slot); }

private:
    Tzor::Simulation::AISystem* simulation = nullptr;
    LoadoutController hand;
    int mana = 0;
};

} // namespace Krel
