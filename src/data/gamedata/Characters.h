#pragma once
// How characters' values grow, and what their tables refer to.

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

// One value of a character: at the first level, and where its growth ends.
struct StatInfo
{
    std::string id; // "Health"
    int base = 0;
    int max = 0;
};

StatInfo GetInfo(const StatData& stats, StatDataType type);
std::vector<StatInfo> GetStatInfoList(const StatData& stats); // in the order of StatDataType

// A value at this level, between base and max. Companions reach the end at the highest level of their rarity.
int CalculateCharacterStatGrowth(const GamedataWrapper& gamedata, int base, int max, int level);
int CalculateCompanionStatGrowth(const GamedataWrapper& gamedata, int base, int max, int rarity, int level);

// Null if there is none.
const EvolutionData* GetNextEvoData(const GamedataWrapper& gamedata, const EvolutionData& evolution);
const FamilyData* GetFamilyData(const GamedataWrapper& gamedata, const PropertyData& property);

} // namespace Tzor::Client::Gamedata
