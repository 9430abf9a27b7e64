#pragma once
// Characters' stats by level, the factors of their damage, and the rows that their tables refer to. Missing constants
// have default values. For our other games, which have heroes and enemies; the simulation computes this game's units.

#include "extras/data/GameplayCommon.h"
#include "model/gamedata/GamedataWrapper.h"

namespace Tzor::Client::Gamedata {

enum class StatDataType
{
    INITIATIVE,
    HEALTH,
    STRENGTH,
    DEFENSE,
    EVASION,
    LUCK,
};

using Quax::GameplayCommon::ClassTypes;
using Quax::GameplayCommon::TargetTypes;

// One value of a character, at its first and at its last level.
struct StatInfo
{
    std::string id; // "Health"
    int base = 0;
    int max = 0;
};

StatInfo GetInfo(const StatData& stats, StatDataType type);
std::vector<StatInfo> GetStatInfoList(const StatData& stats); // in the order of StatDataType
// ValueOf takes the name of a stat ("Luck"), GetValue that of a column ("LuckBase", "LuckMax"). Unknown names give 0.
StatInfo ValueOf(const StatData& stats, std::string_view name);
int GetValue(const StatData& stats, std::string_view column);

// A value at this level, between base and max. Companions reach max at the highest level of their rarity.
int CalculateCharacterStatGrowth(const GamedataWrapper& gamedata, int base, int max, int level);
int CalculateCompanionStatGrowth(const GamedataWrapper& gamedata, int base, int max, int rarity, int level);

// The stat of a companion with this rarity, or of a character if the rarity is -1.
int Growth(const GamedataWrapper& gamedata, const StatInfo& value, int level, int rarity);

// Enemies grow in two phases, slowly at first.
int CalculateEnemyStatGrowth(const GamedataWrapper& gamedata, int base, int max, int level);
int CalculateActorStatGrowth(const GamedataWrapper& gamedata, ClassTypes type, int base, int max, int level,
                             int rarity);

// These factors are percentages.
int GetAdaptiveMultiplier(int enemyCount);
int GetActorAttackFactor(const GamedataWrapper& gamedata, int sourceAttribute);
int GetAbilityTargetFactor(const GamedataWrapper& gamedata, TargetTypes type);
int CalculateEnemyAbilityMight(const GamedataWrapper& gamedata, int rarity); // rarity: 1 (common) to 5 (legendary)

// These return null if the game data has no such row.
const EvolutionData* GetNextEvoData(const GamedataWrapper& gamedata, const EvolutionData& evolution);
const std::vector<GamedataKeyValueStringInteger>* GetNextEvoCharacterRequiredItems(const GamedataWrapper& gamedata,
                                                                                   const EvolutionData& evolution);
const FamilyData* GetFamilyData(const GamedataWrapper& gamedata, const PropertyData& property);

} // namespace Tzor::Client::Gamedata
