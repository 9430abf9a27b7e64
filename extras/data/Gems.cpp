/*
 * Works out what a gem costs in gems of the first tier, writes its values as text and keeps the
 * crafting badges in step with the inventory. The badges depend on the current game data, the
 * player's level and the quantities owned, so they are only as fresh as the last call of
 * UpdateGemNotifications.
 */
#include "extras/data/Gems.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/Neighbour.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IBadges.h"
#include "json/Json.h"

#include <array>

namespace Tzor::Client::Gamedata {

int GetCommonGemQuantity(const GemData& gem)
{
    // Each tier takes twice as many as the one before: tier 1 gives 1, tier 4 gives 8. The shift
    // stops at 30 because 2 to the power of 31 doesn't fit in an int.
    return gem.tier < 1 ? 0 : 1 << std::min(gem.tier - 1, 30);
}

std::string GetStatsText(const GemData& gem)
{
    const std::array<std::pair<const char*, int>, 6> lines = {{{"Health", gem.health},
                                                               {"Strength", gem.strength},
                                                               {"Defense", gem.defense},
                                                               {"Evasion", gem.evasion},
                                                               {"Crit Rate", gem.luck},
                                                               {"Initiative", gem.initiative}}};
    std::string text;
    for (const auto& [name, value] : lines)
        if (value != 0)
            text += fmt::format("{}: {}\n", name, value);
    return text;
}

void UpdateGemNotifications(const Krel::InventoryManager& inventory)
{
    using Events::NotificationType;
    const auto gamedata = CurrentGamedata();
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    if (!gamedata || !stat)
        return;
    for (const GemData& gem : gamedata->gems.items) {
        // For gems above the player's level, badges are neither stored nor removed.
        if (gem.requiredLevel > stat->level)
            continue;
        // A gem that requires no items counts as craftable, since all_of is true for an empty
        // list.
        const bool canCraft = std::ranges::all_of(gem.requiredItems, [&](const auto& required) {
            return inventory.GetQuantity(required.key) >= GetValue(required);
        });
        if (canCraft)
            Neighbour<IBadges>().StoreNewNotification(NotificationType::GEM_CRAFTING, gem.id, Json::Write(gem));
        else
            Neighbour<IBadges>().RemoveNotification(NotificationType::GEM_CRAFTING, gem.id);
    }
}

} // namespace Tzor::Client::Gamedata
