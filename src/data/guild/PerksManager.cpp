/*
 * Turns the table of guild perks, which holds the full values for every level, into a list of what
 * rises at each level. The constructor compares each row with the one before it, and the lookups
 * and descriptions work on the result. Shared keeps one instance in the service locator and
 * rebuilds it when the game data is replaced.
 */
#include "data/guild/PerksManager.h"

#include "data/gamedata/Consumables.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/ServiceLocator.h"
#include "foundation/text/Text.h"
#include "json/Find.h"

#include <fmt/format.h>

namespace Krel {

using Tzor::Client::Gamedata::GuildPerksData;
using Tzor::Trevane::Localize;

namespace {

// The first row is compared with this number of slots, so a row with 2 adds nothing and a row with
// 3 is shown with 3.
constexpr int CHEST_SLOTS_WITHOUT_PERKS = 2;

// 0.125 gives "12.5" and 0.1 gives "10": the format drops trailing zeros and rounds to six digits,
// which hides the inexactness of floats.
std::string PerkPercent(float share)
{
    return fmt::format("{:g}", share * 100);
}

// Gives the full new value, not the difference: from 0.1 to 0.15 it is 0.15, and for an unchanged
// 0.1 it is 0.
template <class T> T IfRisen(T value, T before)
{
    return value > before ? value : 0;
}

} // namespace

std::vector<PerksManager::Description> PerksManager::GuildPerks::GetDescriptions() const
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    std::string items;
    for (const auto& increase : questItemsIncrease) {
        // An item that can't be found is shown by its key.
        const auto item = gamedata ? Tzor::Client::Consumables::FindItemByKey(*gamedata, increase.key) : std::nullopt;
        items += items.empty() ? "" : ", ";
        items +=
            Localize("ID_GUILD_PERK_INCREASED", {item ? item->name : increase.key, PerkPercent(GetValue(increase))});
    }

    std::vector<Description> lines;
    if (xpIncrease != 0)
        lines.push_back({"icon_perk_experience", Localize("ID_GUILD_PERK_DONATION_XP", {PerkPercent(xpIncrease)})});
    if (scIncrease != 0)
        lines.push_back({"icon_perk_gold", Localize("ID_GUILD_PERK_DONATION_SC", {PerkPercent(scIncrease)})});
    if (!items.empty())
        lines.push_back({"icon_perk_quests", items});
    if (freeChestQty > 0)
        lines.push_back(
            {"icon_chest_free", Localize("ID_GUILD_PERK_FREE_CHEST_SLOTS", {std::to_string(freeChestQty)})});
    if (cardDiscount > 0)
        lines.push_back({"icon_perk_discount", Localize("ID_GUILD_PERK_SHOP_DISCOUNT", {PerkPercent(cardDiscount)})});
    return lines;
}

PerksManager& PerksManager::Shared()
{
    using Tzor::Trevane::Services::ServiceLocator;
    if (!ServiceLocator::IsRegistered<PerksManager>())
        ServiceLocator::Register(std::make_shared<PerksManager>());
    PerksManager& shared = *ServiceLocator::Get<PerksManager>();
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    // A weak pointer notices new data without keeping the old alive. Without game data the perks
    // stay as they are.
    if (gamedata && shared.madeOf.lock() != gamedata) {
        // Assigned in place, so references to the shared instance stay good, though pointers to
        // its records don't. The assignment also empties madeOf, which therefore has to be set
        // afterwards.
        shared = PerksManager(gamedata->guildPerks.items);
        shared.madeOf = gamedata;
    }
    return shared;
}

PerksManager::PerksManager(const std::vector<GuildPerksData>& rows)
{
    GuildPerksData before{.freeChestQty = CHEST_SLOTS_WITHOUT_PERKS};
    for (const GuildPerksData& row : rows) {
        GuildPerks added{.level = row.level,
                         .xpIncrease = IfRisen(row.expIncrease, before.expIncrease),
                         .scIncrease = IfRisen(row.scIncrease, before.scIncrease),
                         .freeChestQty = IfRisen(row.freeChestQty, before.freeChestQty),
                         .cardDiscount = IfRisen(row.cardDiscount, before.cardDiscount)};
        for (const auto& item : row.questItemsIncrease) {
            const auto earlier = std::ranges::find_if(before.questItemsIncrease,
                                                      [&](const auto& other) { return other.key == item.key; });
            // Listed if the row before lacks the item or has less of it.
            if (earlier == before.questItemsIncrease.end() || GetValue(item) > GetValue(*earlier))
                added.questItemsIncrease.push_back(item);
        }
        perks.push_back(std::move(added));
        // The raw row, not the reduced record, whose zeros would make an unchanged value look like
        // a rise.
        before = row;
    }
}

const PerksManager::GuildPerks* PerksManager::GetPerksForLevel(int level) const
{
    return Json::FindRow(perks, level, &GuildPerks::level);
}

float PerksManager::GetUserCardDiscount(int guildLevel) const
{
    // The discount is recorded only where it rises, so the highest such level up to the guild's
    // own decides. With 0.05 at level 3 and 0.1 at level 6, a guild of level 5 gets 0.05. The
    // order of the records doesn't matter here.
    const GuildPerks* latest = nullptr;
    for (const GuildPerks& added : perks)
        if (added.level <= guildLevel && added.cardDiscount > 0 && (!latest || added.level > latest->level))
            latest = &added;
    return latest && guildLevel > 0 ? latest->cardDiscount : 0;
}

} // namespace Krel
