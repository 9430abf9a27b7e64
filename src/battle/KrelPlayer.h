#pragma once
// One of the two sides of a battle: its place in the simulation, its score, its
// mana as it was seen last, and its hand. Lives as long as the battle.

#include "model/match/MatchFound.h"
#include "simulation/AICardLoadout.h"

#include <functional>
#include <string>
#include <vector>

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
    using Levels = std::function<int(int originalLevel, int rarity)>;

    PlayerTags owner = PlayerTags::PLAYER;
    int slot = 0;
    std::string nickname;

    // Gives the side's cards to the simulation, at the levels that the battle mode allows. False if it doesn't know one
    // of them.
    bool Init(Tzor::Simulation::AISystem& simulation, const Tzor::Client::Model::KrelPlayerInfo& info,
              const Levels& levels, bool randomizeHand);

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
