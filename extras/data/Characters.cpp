/*
 * Computes stats by level, and the percentages that scale damage, from the game data and its
 * tunable constants. Stats are read through one table of member pointers, so access by type, by
 * name and as a list agree. Characters and companions share one growth curve and differ in their
 * last level, while enemies have a curve of two phases. The remaining functions follow ids from
 * one row to another.
 */
#include "extras/data/Characters.h"

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/TableLookup.h"
#include "extras/foundation/GameplayUtility.h"
#include "extras/foundation/HouseConstants.h"

#include <array>
#include <cmath>

namespace Tzor::Client::Gamedata {

namespace {

// Pointers to members let one row serve any StatData, so a new stat needs only a row here and an
// enumerator in the same place.
struct StatColumns
{
    const char* name;
    int StatData::*base;
    int StatData::*max;
};

// The columns of each stat, by StatDataType.
constexpr std::array<StatColumns, 6> COLUMNS = {{
    {"Initiative", &StatData::initiativeBase, &StatData::initiativeMax},
    {"Health", &StatData::healthBase, &StatData::healthMax},
    {"Strength", &StatData::strengthBase, &StatData::strengthMax},
    {"Defense", &StatData::defenseBase, &StatData::defenseMax},
    {"Evasion", &StatData::evasionBase, &StatData::evasionMax},
    {"Luck", &StatData::luckBase, &StatData::luckMax},
}};

// Growth is rounded to three decimals after each step, so changing where this is called can shift
// a stat by a point.
float Round(float value)
{
    return Quax::GameplayUtility::RoundToDecimalPlaces(value, 3);
}

// How far a phase of growth has come, from 0 to 1. The exponent bends its curve.
float Progress(int part, int whole, int exponentPercent)
{
    // Also keeps a phase without length from dividing by zero.
    if (part <= 0 || whole <= 0)
        return 0;
    // Halfway, 0.5, stays 0.5 with an exponent of 1 and becomes 0.25 with an exponent of 2, so
    // larger exponents delay the growth.
    const float way = Round(static_cast<float>(part) / static_cast<float>(whole));
    return Round(std::pow(way, Quax::GameplayUtility::IntPercentToFloat(exponentPercent)));
}

int Grow(const GamedataWrapper& gamedata, int base, int max, int level, int lastLevel)
{
    // The two ends are returned as they are, free of rounding. Past both checks lastLevel is at
    // least 3, so the division in Progress has a positive divisor.
    if (level <= 1)
        return base;
    if (level >= lastLevel)
        return max;
    // From 100 to 200 with 11 levels, level 6 is 5/10 of the way: 150 with an exponent of 1, 125
    // with an exponent of 2.
    const float progress = Progress(level - 1, lastLevel - 1, HouseConstants(gamedata).GetGrowthCharacterPow());
    const float range = static_cast<float>(max) - static_cast<float>(base);
    const float value = Round(static_cast<float>(base) + range * progress);
    const float bounded = std::min(static_cast<float>(max), std::max(static_cast<float>(base), value));
    return static_cast<int>(std::min<int64_t>(static_cast<int64_t>(bounded), max)); // as a float, max may be rounded up
}

} // namespace

StatInfo GetInfo(const StatData& stats, StatDataType type)
{
    // The enumerator is the index, so COLUMNS must keep the order of StatDataType.
    const StatColumns& column = COLUMNS[static_cast<size_t>(type)];
    return {column.name, stats.*column.base, stats.*column.max};
}

std::vector<StatInfo> GetStatInfoList(const StatData& stats)
{
    std::vector<StatInfo> list;
    for (const StatColumns& column : COLUMNS)
        list.push_back({column.name, stats.*column.base, stats.*column.max});
    return list;
}

int GetValue(const StatData& stats, std::string_view column)
{
    // "LuckMax" matches the row of Luck, and its ending then picks the maximum.
    for (const auto& [name, base, max] : COLUMNS)
        if (column == std::string(name) + "Base" || column == std::string(name) + "Max")
            return stats.*(column.ends_with("Base") ? base : max);
    // The offset is a single value without a base and a maximum, so it has no row in COLUMNS.
    return column == "Offset" ? stats.offset : 0;
}

StatInfo ValueOf(const StatData& stats, std::string_view name)
{
    const std::string id(name);
    // An unknown name keeps its id and gets two zeros. So does "Offset", since no column is called
    // "OffsetBase".
    return {id, GetValue(stats, id + "Base"), GetValue(stats, id + "Max")};
}

int CalculateCharacterStatGrowth(const GamedataWrapper& gamedata, int base, int max, int level)
{
    return Grow(gamedata, base, max, level, HouseConstants(gamedata).GetGrowthLevelCap());
}

int CalculateCompanionStatGrowth(const GamedataWrapper& gamedata, int base, int max, int rarity, int level)
{
    return Grow(gamedata, base, max, level, MaxLevelForRarity(gamedata.companionLevelRequirements, rarity));
}

int Growth(const GamedataWrapper& gamedata, const StatInfo& value, int level, int rarity)
{
    return rarity == -1 ? CalculateCharacterStatGrowth(gamedata, value.base, value.max, level)
                        : CalculateCompanionStatGrowth(gamedata, value.base, value.max, rarity, level);
}

int CalculateEnemyStatGrowth(const GamedataWrapper& gamedata, int base, int max, int level)
{
    const HouseConstants constants(gamedata);
    const int lastLevel = constants.GetGrowthLevelCap();
    // Levels outside the range pass both checks, but the limits below bring them to base or max.
    if (level == 1)
        return base;
    if (level == lastLevel)
        return max;

    const int turn = constants.GetGrowthEnemyLevelSwitch(); // the level at which the second phase begins
    const float first = Progress(std::min(level, turn) - 1, turn - 1, constants.GetGrowthCharacterPow());
    const float second = Progress(std::min(level, lastLevel) - turn, lastLevel - turn, constants.GetGrowthEnemyPow());
    // Multiplying before dividing keeps small ranges: 50 at 20 percent gives 10, where 50 / 100
    // would give 0. The 64 bits keep the product from overflowing.
    const int64_t early = (int64_t(max) - base) * constants.GetGrowthEnemyLevelMod() / 100;
    // The second phase adds more than is left up to max, so the stat can reach max before the last level.
    const int64_t value = base + static_cast<int64_t>(static_cast<float>(early) * first) +
                          static_cast<int64_t>(static_cast<float>(max - early) * second);
    // Take base 100, max 300, 20 percent, a switch at level 11, 21 levels and exponents of 1. Then
    // early is 40, so level 11 has 140. Level 16 adds half of 260 and has 270. Level 18 would have
    // about 322 and is cut to 300.
    return static_cast<int>(std::min<int64_t>(std::max<int64_t>(value, base), max));
}

int CalculateActorStatGrowth(const GamedataWrapper& gamedata, ClassTypes type, int base, int max, int level, int rarity)
{
    switch (type) {
    case ClassTypes::ENEMY:
    case ClassTypes::FTE:
        return CalculateEnemyStatGrowth(gamedata, base, max, level);
    case ClassTypes::COMPANION:
        return CalculateCompanionStatGrowth(gamedata, base, max, rarity, level);
    default:
        // The other classes grow like characters, and their rarity is ignored.
        return CalculateCharacterStatGrowth(gamedata, base, max, level);
    }
}

int GetAdaptiveMultiplier(int enemyCount)
{
    return enemyCount == 1 ? 200 : enemyCount == 2 ? 125 : 100;
}

int GetActorAttackFactor(const GamedataWrapper& gamedata, int sourceAttribute)
{
    const HouseConstants constants(gamedata);
    const int64_t pivot = constants.GetBattleAttackConstant();
    // The pivot is the attribute that yields itself as the factor. With a pivot of 100 and a
    // multiplier of 50, an attribute of 140 gives 100 + 50 * 40 / 100 = 120.
    const int64_t factor = pivot + constants.GetBattleStatMultiplier() * (sourceAttribute - pivot) / 100;
    return static_cast<int>(std::clamp<int64_t>(factor, 0, INT32_MAX));
}

int GetAbilityTargetFactor(const GamedataWrapper& gamedata, TargetTypes type)
{
    constexpr std::array KEYS = {"mt_abl_single", "mt_abl_double", "mt_abl_triple",  "mt_abl_adjacent",
                                 "mt_abl_random", "mt_abl_triple", "mt_abl_adjacent"};
    const auto index = static_cast<size_t>(type);
    // The keys follow the values of TargetTypes, and two of them occur twice. A type beyond the
    // list gives 0, while a missing constant gives 100.
    return index < KEYS.size() ? HouseConstants(gamedata).GetIntConstant(KEYS[index], 100) : 0;
}

int CalculateEnemyAbilityMight(const GamedataWrapper& gamedata, int rarity)
{
    constexpr std::array<std::pair<const char*, int>, 5> MIGHT = {{{"enemy_abl_com_min", 100},
                                                                   {"enemy_abl_unc_min", 125},
                                                                   {"enemy_abl_rar_min", 150},
                                                                   {"enemy_abl_epi_min", 200},
                                                                   {"enemy_abl_leg_min", 300}}};
    // Rarity 4 takes index 3, with a default of 200. Rarities outside 1 to 5 count as 1.
    const auto& [key, fallback] = MIGHT[rarity >= 2 && rarity <= 5 ? rarity - 1 : 0];
    return HouseConstants(gamedata).GetIntConstant(key, fallback);
}

const EvolutionData* GetNextEvoData(const GamedataWrapper& gamedata, const EvolutionData& evolution)
{
    return FindByPK(gamedata.evolution, evolution.nextEvoId);
}

const std::vector<GamedataKeyValueStringInteger>* GetNextEvoCharacterRequiredItems(const GamedataWrapper& gamedata,
                                                                                   const EvolutionData& evolution)
{
    // The items are those of the row being evolved into, not of the given one.
    const EvolutionData* next = GetNextEvoData(gamedata, evolution);
    return next ? &next->characterRequiredItems : nullptr;
}

const FamilyData* GetFamilyData(const GamedataWrapper& gamedata, const PropertyData& property)
{
    return FindByPK(gamedata.families, property.family);
}

} // namespace Tzor::Client::Gamedata
