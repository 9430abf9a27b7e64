/*
 * Turns a list of treasures into the steps of a reveal, each with the amounts from which its
 * counters start. PlanReveal merges equal treasures, sorts them if asked and then works out the
 * starting amounts from what the player owns. These amounts must already include the treasures, as
 * they are subtracted again here.
 */
#include "ui/store/reveal/RevealPlan.h"

#include "data/guild/CurrentGuild.h"
#include "data/player/CardManager.h"
#include "data/player/PlayerRecords.h"
#include "engine/Log.h"
#include "net/client/ClientManager.h"
#include "ui/cards/CardRules.h"

#include <algorithm>

namespace Krel::UI {

using Tzor::Client::Consumables::Types;

namespace {

// Whether two drops are of the same thing. A currency may come with its item's key or without one.
bool IsSameTreasure(const TreasureConfig& a, const TreasureConfig& b)
{
    return a.type == b.type && (a.key == b.key || a.type == Types::SOFT_CURRENCY || a.type == Types::HARD_CURRENCY);
}

std::vector<RevealStep> MergeTreasures(const std::vector<TreasureConfig>& treasures)
{
    std::vector<RevealStep> steps;
    for (size_t i = 0; i < treasures.size(); ++i) {
        const TreasureConfig& next = treasures[i];
        // Equal treasures join the step of the first one, which keeps its place and its key: 100
        // gold, a card and 50 gold become 150 gold and the card. The starting counts rely on this,
        // since each card then has just one step.
        const auto same =
            std::ranges::find_if(steps, [&](const RevealStep& step) { return IsSameTreasure(step.treasure, next); });
        if (next.type == Types::NONE && next.key.empty()) {
            Engine::LogError("Invalid treasure {}", i);
        } else if (same == steps.end()) {
            steps.push_back({next});
        } else {
            same->treasure.quantity += next.quantity;
            same->treasure.overflowQty += next.overflowQty;
            same->treasure.overflowCurrency += next.overflowCurrency;
        }
    }
    return steps;
}

} // namespace

int GetTreasureRarity(const TreasureConfig& treasure)
{
    const CardModelPtr card = treasure.type == Types::CARD ? CardRules::Find(treasure.key) : nullptr;
    return card ? card->rarity : 0;
}

std::vector<RevealStep> PlanReveal(const std::vector<TreasureConfig>& treasures, bool sort,
                                   const std::function<int(const TreasureConfig&)>& amountOwned)
{
    std::vector<RevealStep> steps = MergeTreasures(treasures);
    if (sort)
        std::ranges::stable_sort(steps, {}, [](const RevealStep& step) {
            // Everything but cards comes first, then the cards from the lowest rarity up. Cards
            // without a known model have rarity 0, so -1 still puts the other treasures before
            // them. The stable sort keeps the order among equals.
            return step.treasure.type == Types::CARD ? GetTreasureRarity(step.treasure) : -1;
        });

    // Several steps may bring gold, so the amounts are worked out backwards from the last step.
    int gold = amountOwned({.type = Types::SOFT_CURRENCY, .key = {}});
    // Say the player now has 1000 gold, from a step of 100 gold and then a card with 50 gold for
    // its overflow. The card's step is handled first and has 950 gold before it, so the gold step
    // starts at 850. Amounts that would fall below 0 are shown as 0.
    for (auto last = steps.rbegin(); last != steps.rend(); ++last) {
        RevealStep& step = *last;
        const TreasureConfig& treasure = step.treasure;
        gold -= treasure.overflowCurrency;
        step.softCurrencyBefore = std::max(gold, 0);
        if (treasure.type == Types::SOFT_CURRENCY)
            step.startCount = std::max(gold -= treasure.quantity, 0);
        else
            step.startCount = std::max(amountOwned(treasure) - treasure.quantity, 0);
    }
    return steps;
}

int GetAmountOwned(const TreasureConfig& treasure)
{
    const auto* client = Tzor::Client::ClientManager::Existing();
    const auto* stat = client ? client->UserStat() : nullptr;
    // Without the player's data the treasure counts as all they own, so PlanReveal lets the
    // counters of treasures other than gold start at 0.
    if (!stat)
        return treasure.quantity;
    switch (treasure.type) {
    case Types::TEAM_XP:
        return stat->xp;
    case Types::SOFT_CURRENCY:
        return stat->softCurrency;
    case Types::HARD_CURRENCY:
        return GetTotalPremiumCurrency(*stat);
    case Types::GUILD_XP:
        return CurrentGuild::GetGuildXp();
    case Types::CARD: {
        const UserCardPtr card = CardManager::Instance().GetUserCardById(treasure.key);
        return card ? card->accumulated : 0;
    }
    // For other types no amount is known here. PlanReveal raises the negative difference to 0, so
    // their counters start there.
    default:
        return 0;
    }
}

} // namespace Krel::UI
