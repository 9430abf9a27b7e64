#pragma once
// What a player needs to raise a card by a level, what that brings, and which level is the highest.

#include "model/gamedata/GamedataWrapper.h"

namespace Tzor::Client::Gamedata {

// Rarities are numbers from 0 to 3. Any other number counts as 0 (common), except in GetXpReward. The tables can be
// those of cards or of companions.
using CardLevelRequirements = BaseGameData<CardLevelRequirementsData, int>;
using CardCostRequirements = BaseGameData<CardCostRequirementsData, int>;

// What a card needs to reach this level from the one below; 0 for a level that isn't in the table.
int RequiredDuplicatesForLevel(const CardLevelRequirements& table, int level, int rarity);
int RequiredSoftCurrencyForLevel(const CardCostRequirements& table, int level, int rarity);

int MaxLevelForRarity(const CardLevelRequirements& table, int rarity);
int MaxLevelForRarity(const CardCostRequirements& table, int rarity);
bool IsCardMaxLevel(const GamedataWrapper& gamedata, int level, int rarity);

// How many more copies a player can keep of a card with this level and this many duplicates. There is room for the
// copies that all its further upgrades need, and for a reserve to give away.
int RoomForCopies(const GamedataWrapper& gamedata, int level, int duplicates, int rarity);
bool IsMaxStack(const GamedataWrapper& gamedata, int level, int duplicates, int rarity); // no room for another copy

// The experience that upgrading a card to this level gives; 0 for an unknown rarity.
int GetXpReward(const GamedataWrapper& gamedata, int level, int rarity);

} // namespace Tzor::Client::Gamedata
