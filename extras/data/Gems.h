#pragma once
// Functions for gems, which players of our other games make to strengthen their heroes.

#include "data/player/InventoryManager.h"
#include "model/gamedata/Store.h"

namespace Tzor::Client::Gamedata {

int GetCommonGemQuantity(const GemData& gem); // how many gems of the first tier it takes to make this gem
std::string GetStatsText(const GemData& gem); // a line for each value that isn't 0

void UpdateGemNotifications(const Krel::InventoryManager& inventory); // a badge for each gem that can be crafted

} // namespace Tzor::Client::Gamedata
