#pragma once
// What a chest's opening shows, and in which order. The server has granted all of it by then.

#include "model/store/ProductDrop.h"

#include <functional>

namespace Krel::UI {

// One drop. Its quantity is what the player has kept; what didn't fit is its overflow.
using TreasureConfig = Tzor::Client::Model::ProductDrop;

struct TreasureRevealConfig
{
    std::vector<TreasureConfig> treasures{};
    std::function<void(const TreasureConfig&)> onReveal{}; // when each has come out
    std::function<void()> onComplete{};                    // just before the window closes; it captures Handles
    bool sortTreasures = true;                             // items first, then cards from common to legendary
    std::string chestId = "bronze";                        // chooses the chest
    int tournamentWins = 0;
    std::string tournamentName{}; // as shown; empty outside of tournaments
};

// A drop with what the player had of it before.
struct RevealStep
{
    TreasureConfig treasure;
    int startCount = 0;
    int softCurrencyBefore = 0; // before the gold for its overflow

    int EndCount() const { return startCount + treasure.quantity; }
};

int GetTreasureRarity(const TreasureConfig& treasure); // common for all but cards

// Drops of the same thing become one step. The amounts count back from what the player has now.
std::vector<RevealStep> PlanReveal(const std::vector<TreasureConfig>& treasures, bool sort,
                                   const std::function<int(const TreasureConfig&)>& amountOwned);

int GetAmountOwned(const TreasureConfig& treasure); // 0 for what isn't counted

} // namespace Krel::UI
