#include "data/player/PlayerRecords.h"

#include "data/gamedata/Gamedata.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Neighbour.h"
#include "net/neighbours/IGameItems.h"

#include <algorithm>
#include <cmath>

namespace Tzor::Client::Model {

namespace {

// The seconds in which one point of energy comes back; 0 or less if energy never runs out.
double RecoverSeconds()
{
    return Gamedata::ConstantWrapper().GetEnergyRecoverMinutes() * 60;
}

} // namespace

std::string_view GetDisplayName(std::string_view nickname)
{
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

EnergyInfo GetPvpEnergy(const UserStat& stat)
{
    return {stat.pvpEnergyRecoveryTime, stat.pvpEnergyMax, 0};
}

EnergyInfo GetPveEnergy(const UserStat& stat)
{
    return {stat.pveEnergyRecoveryTime, stat.pveEnergyMax, stat.pveExtraEnergy};
}

int GetFreeEnergyAvailable(const EnergyInfo& energy, double now)
{
    const double left = energy.recoveryTime - now;
    const double period = RecoverSeconds();
    if (left <= 0 || period <= 0)
        return energy.maximum;
    return static_cast<int>(std::floor(std::max(energy.maximum - left / period, -1e9)));
}

int GetEnergyLeft(const EnergyInfo& energy, double now)
{
    return GetFreeEnergyAvailable(energy, now) + energy.extra;
}

double GetTimeForNextEnergyPoint(const EnergyInfo& energy, double now)
{
    const double period = RecoverSeconds();
    return period <= 0 || GetEnergyLeft(energy, now) >= energy.maximum ? 0
                                                                       : std::fmod(energy.recoveryTime - now, period);
}

int GetItemQuantity(const Inventory& inventory, std::string_view itemId)
{
    for (const auto* items : {&inventory.gems, &inventory.recipes, &inventory.potions})
        for (const InventoryItem& item : *items)
            if (item.id == itemId)
                return item.quantity;
    return 0;
}

std::vector<InventoryItem> GetItemsOfType(const Inventory& inventory, Consumables::Types type)
{
    std::vector<InventoryItem> found;
    for (const auto* items : {&inventory.gems, &inventory.recipes, &inventory.potions})
        for (const InventoryItem& item : *items)
            if (type != Consumables::Types::NONE && Neighbour<IGameItems>().TypeOf(item.id) == type)
                found.push_back(item);
    return found;
}

const InventoryToken* GetToken(const Inventory& inventory, std::string_view tokenId)
{
    const auto token = std::ranges::find(inventory.tokens, tokenId, &InventoryToken::id);
    return token != inventory.tokens.end() ? &*token : nullptr;
}

} // namespace Tzor::Client::Model
