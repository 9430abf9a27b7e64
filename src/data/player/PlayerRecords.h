#pragma once
// Reads values from the records of account, statistics and inventory.

#include "model/Consumables.h"
#include "model/player/Inventory.h"
#include "model/player/UserStat.h"

#include <string_view>

namespace Tzor::Client::Model {

std::string_view GetDisplayName(std::string_view nickname); // the nickname without its discriminator, which follows '#'

int GetWinStreak(const UserStat& stat); // 0 after a defeat
int GetTotalPremiumCurrency(const UserStat& stat);
int GetCurrency(const UserStat& stat, Consumables::Types type); // the player's amount; 0 if the type is no currency

int GetItemQuantity(const Inventory& inventory, std::string_view itemId); // for gems, recipes and potions
const InventoryToken* GetToken(const Inventory& inventory, std::string_view tokenId);

} // namespace Tzor::Client::Model
