#pragma once
// The treasures that the opening of a chest shows, and their order. The server has already granted them.

#include "model/store/ProductDrop.h"

#include <functional>

namespace Krel::UI {

// One drop. `quantity` is what the player has kept, and `overflowQty` what was beyond their limit.
using TreasureConfig = Tzor::Client::Model::ProductDrop;

struct TreasureRevealConfig
{
    std::vector<TreasureConfig> treasures{};
    std::function<void(const TreasureConfig&)> onReveal{}; // called when a treasure has come out
    std::function<void()> onComplete{};                    // called just before the window closes; must capture Handles
    bool sortTreasures = true;                             // order: items, then cards from common to legendary
    std::string chestId = "bronze";                        // which chest is opened
    int tournamentWins = 0;
    std::string tournamentName{}; // as shown; empty outside of tournaments
};

// A drop, with the amount that the player had before it.
struct RevealStep
{
    TreasureConfig treasure;
    int startCount = 0;
    int softCurrencyBefore = 0; // the player's gold before they were paid for surplus copies

    int EndCount() const { return startCount + treasure.quantity; }
};

int GetTreasureRarity(const TreasureConfig& treasure); // the rarity of a card; common for anything else

// Puts drops of the same item into one step. `startCount` is worked out from the amounts that the player has now.
std::vector<RevealStep> PlanReveal(const std::vector<TreasureConfig>& treasures, bool sort,
                                   const std::function<int(const TreasureConfig&)>& amountOwned);

int GetAmountOwned(const TreasureConfig& treasure); // 0 for items that aren't counted

} // namespace Krel::UI
