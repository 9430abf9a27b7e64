#pragma once
// One of the two sides of a battle: its place in the simulation, its score, its
// mana as it was seen last, and its hand. Lives as long as the battle.

#include "simulation/AICardLoadout.h"

#include <string>

namespace Tzor::Simulation {
class AISystem;
struct AIEvent;
} // namespace Tzor::Simulation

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

    KrelPlayer() = default;
    KrelPlayer(PlayerTags owner, int slot, std::string nickname, const Tzor::Simulation::AISystem& simulation);

    int Score() const { return score; }
    void SetScore(int value); // 0 to 3
    int Mana() const { return mana; }

    // True if the mana that can be spent has changed.
    bool FollowMana(const Tzor::Simulation::AISystem& simulation);

    // The hand. A played card makes place for the next one.
    const Tzor::Simulation::AICardData* GetCardFromTray(Tzor::Simulation::AISystem& simulation, int index) const;
    void UseCard(Tzor::Simulation::AISystem& simulation, const std::string& cardId) const;
    void LoadCard(Tzor::Simulation::AISystem& simulation) const;

private:
    int score = 0;
    int mana = 0;
};

} // namespace Krel
