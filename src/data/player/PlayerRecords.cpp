/*
 * Each function works out its answer from the record passed in and changes nothing. What comes
 * back as a view or a pointer refers to the caller's data, so it must not outlive that data.
 */
#include "data/player/PlayerRecords.h"

#include "json/Find.h"

#include <algorithm>
#include <cmath>

namespace Tzor::Client::Model {

std::string_view GetDisplayName(std::string_view nickname)
{
    // Without a '#', find gives npos and the whole nickname stays; "Ann#12" becomes "Ann".
    return nickname.substr(0, nickname.find('#'));
}

int GetWinStreak(const UserStat& stat)
{
    return std::max(stat.pvpStreak, 0);
}

int GetTotalPremiumCurrency(const UserStat& stat)
{
    return stat.premiumCurrency + stat.iapCurrency;
}

int GetCurrency(const UserStat& stat, Consumables::Types type)
{
    switch (type) {
    case Consumables::Types::SOFT_CURRENCY:
        return stat.softCurrency;
    case Consumables::Types::HARD_CURRENCY:
        return GetTotalPremiumCurrency(stat);
    case Consumables::Types::PRISM_CURRENCY:
        return stat.prismCurrency;
    default:
        return 0;
    }
}

int GetItemQuantity(const Inventory& inventory, std::string_view itemId)
{
    // The first match wins. Tokens aren't searched, so an id found only among them gives 0.
    for (const auto* items : {&inventory.gems, &inventory.recipes, &inventory.potions})
        for (const InventoryItem& item : *items)
            if (item.id == itemId)
                return item.quantity;
    return 0;
}

const InventoryToken* GetToken(const Inventory& inventory, std::string_view tokenId)
{
    return Json::FindRow(inventory.tokens, tokenId, &InventoryToken::id);
}

} // namespace Tzor::Client::Model
