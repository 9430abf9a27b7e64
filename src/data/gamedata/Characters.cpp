/*
 * Works out a character's values at a level and follows references from one table to another.
 * Member pointers tie each kind of value to its two columns, which lets single lookups and the
 * full list share one array. Characters and companions grow along the same curve in Grow and
 * differ in the level at which it ends: a constant for the former, the highest level of the rarity
 * for the latter.
 */
#include "data/gamedata/Characters.h"

#include "data/gamedata/BattleSetup.h"
#include "data/gamedata/ConstantWrapper.h"
#include "data/gamedata/ConstantsManager.h"
#include "data/gamedata/Tables.h"

#include <array>
#include <cmath>

namespace Tzor::Client::Gamedata {

namespace DataConstants = ConstantsManager::DataConstants;

namespace {

// Describes where a row of StatData keeps one kind of value. The array below must follow the order
// of StatDataType, because GetInfo uses the enum's number as the index.
struct StatColumns
{
    const char* name;
    int StatData::*base;
    int StatData::*max;
};

// By StatDataType.
constexpr std::array<StatColumns, 6> columns = {{
    {"Initiative", &StatData::initiativeBase, &StatData::initiativeMax},
    {"Health", &StatData::healthBase, &StatData::healthMax},
    {"Strength", &StatData::strengthBase, &StatData::strengthMax},
    {"Defense", &StatData::defenseBase, &StatData::defenseMax},
    {"Evasion", &StatData::evasionBase, &StatData::evasionMax},
    {"Luck", &StatData::luckBase, &StatData::luckMax},
}};

// To three decimal places, ties to even.
float Round(float value)
{
    return std::nearbyint(value * 1000) / 1000;
}

// Growth follows a power curve. With base 100, max 200, level 31, last level 60 and the exponent
// 1.2, progress is 30 / 59, rounded to 0.508. Raised to 1.2 it rounds to 0.444, so the value is
// 144.4 and the result 144.
int Grow(const GamedataWrapper& gamedata, int base, int max, int level, int lastLevel)
{
    if (level <= 1)
        return base;
    // After these two checks the level lies strictly between 1 and the last one, so the division
    // below can't be by zero.
    if (level >= lastLevel)
        return max;
    const int percent = ConstantWrapper(gamedata).GetIntConstant(DataConstants::GROWTH_CHARACTER_POW, 120);
    // The constant is a percentage: 120 stands for the exponent 1.2.
    const float exponent = Round(static_cast<float>(percent) / 100);
    const float progress = Round(static_cast<float>(level - 1) / static_cast<float>(lastLevel - 1));
    // Both are converted before the subtraction, which as integers could overflow.
    const float range = static_cast<float>(max) - static_cast<float>(base);
    const float value = Round(static_cast<float>(base) + range * Round(std::pow(progress, exponent)));
    // The upper bound is applied last, so if base is greater than max, max wins.
    const float bounded = std::min(static_cast<float>(max), std::max(static_cast<float>(base), value));
    // The cast cuts off the fraction. It goes through 64 bits because a max of 2147483647 becomes
    // 2147483648 as a float, which no int holds.
    return static_cast<int>(std::min<int64_t>(static_cast<int64_t>(bounded), max)); // the float may lie above max
}

} // namespace

StatInfo GetInfo(const StatData& stats, StatDataType type)
{
    // There is no range check, so the type must be one of the enum's six values.
    const StatColumns& column = columns[static_cast<size_t>(type)];
    return {column.name, stats.*column.base, stats.*column.max};
}

std::vector<StatInfo> GetStatInfoList(const StatData& stats)
{
    std::vector<StatInfo> list;
    for (const StatColumns& column : columns)
        list.push_back({column.name, stats.*column.base, stats.*column.max});
    return list;
}

int CalculateCharacterStatGrowth(const GamedataWrapper& gamedata, int base, int max, int level)
{
    // The last level is 60 if the constants don't name another.
    return Grow(gamedata, base, max, level,
                ConstantWrapper(gamedata).GetIntConstant(DataConstants::GROWTH_LEVEL_CAP, 60));
}

int CalculateCompanionStatGrowth(const GamedataWrapper& gamedata, int base, int max, int rarity, int level)
{
    // The end comes from the companions' own table of levels, while the exponent is the one that
    // characters use.
    return Grow(gamedata, base, max, level, MaxLevelForRarity(gamedata.companionLevelRequirements, rarity));
}

const EvolutionData* GetNextEvoData(const GamedataWrapper& gamedata, const EvolutionData& evolution)
{
    return FindByPK(gamedata.evolution, evolution.nextEvoId);
}

const FamilyData* GetFamilyData(const GamedataWrapper& gamedata, const PropertyData& property)
{
    return FindByPK(gamedata.families, property.family);
}

} // namespace Tzor::Client::Gamedata
