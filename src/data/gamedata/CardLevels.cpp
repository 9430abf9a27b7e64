/*
 * Reads the tables that hold one row for a level and one column for a rarity. Arrays of member
 * pointers map a rarity to its column, so two templates, one for a single cell and one for the
 * highest level, serve duplicates, currency and experience alike. A -1 in a column marks the end
 * of that rarity's levels. The room for further copies is built from both: it adds up the cells
 * from the card's next level to the highest one.
 */
#include "data/gamedata/CardLevels.h"

#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"

#include <array>
#include <cstdint>

namespace Tzor::Client::Gamedata {

namespace {

constexpr int RARITIES = 4;
template <class T> using Columns = std::array<int T::*, RARITIES>; // the member of T for each rarity

// The order in these three arrays is the numbering of rarities, 0 to 3, since the rarity is used
// as the index.
constexpr Columns<CardLevelRequirementsData> DUPLICATES = {
    &CardLevelRequirementsData::requiredDuplicatesCommon, &CardLevelRequirementsData::requiredDuplicatesRare,
    &CardLevelRequirementsData::requiredDuplicatesEpic, &CardLevelRequirementsData::requiredDuplicatesLegendary};
constexpr Columns<CardCostRequirementsData> CURRENCY = {
    &CardCostRequirementsData::requiredCurrencyCommon, &CardCostRequirementsData::requiredCurrencyRare,
    &CardCostRequirementsData::requiredCurrencyEpic, &CardCostRequirementsData::requiredCurrencyLegendary};
constexpr Columns<CardUpgradeXpData> EXPERIENCE = {&CardUpgradeXpData::xpCommon, &CardUpgradeXpData::xpRare,
                                                   &CardUpgradeXpData::xpEpic, &CardUpgradeXpData::xpLegendary};

bool IsRarity(int rarity)
{
    return rarity >= 0 && rarity < RARITIES;
}

// Finds the row by its key and returns the cell as it stands. Past a rarity's last level that can
// be the -1 that marks the end, so code that adds cells up has to stop at the highest level, as
// RoomForCopies does.
template <class T> int Required(const BaseGameData<T, int>& table, const Columns<T>& columns, int level, int rarity)
{
    const T* row = FindByPK(table, level);
    return row ? row->*columns[IsRarity(rarity) ? rarity : 0] : 0;
}

// The highest level of a rarity: one less than the index of the first row that holds -1 for it. A row can end only one
// rarity, so if two end in the same row, the second goes one level further.
template <class T> int MaxLevel(const BaseGameData<T, int>& table, const Columns<T>& columns, int rarity)
{
    // A column in which no -1 is found keeps 20.
    std::array<int, RARITIES> levels = {20, 20, 20, 20};
    std::array<bool, RARITIES> ended = {};
    for (size_t position = 0; position < table.items.size(); ++position)
        for (int i = 0; i < RARITIES; ++i)
            if (!ended[i] && table.items[position].*columns[i] == -1) {
                // The row's position counts here, not its key. If the first row is level 0 and the
                // first -1 is at position 14, the highest level is 13.
                levels[i] = static_cast<int>(position) - 1;
                ended[i] = true;
                // If two columns first hold -1 at position 10, the first gets 9. The second is
                // settled at position 11, provided it holds -1 there too, and gets 10.
                break;
            }
    return levels[IsRarity(rarity) ? rarity : 0];
}

} // namespace

int RequiredDuplicatesForLevel(const CardLevelRequirements& table, int level, int rarity)
{
    return Required(table, DUPLICATES, level, rarity);
}

int RequiredSoftCurrencyForLevel(const CardCostRequirements& table, int level, int rarity)
{
    return Required(table, CURRENCY, level, rarity);
}

int MaxLevelForRarity(const CardLevelRequirements& table, int rarity)
{
    return MaxLevel(table, DUPLICATES, rarity);
}

int MaxLevelForRarity(const CardCostRequirements& table, int rarity)
{
    return MaxLevel(table, CURRENCY, rarity);
}

bool IsCardMaxLevel(const GamedataWrapper& gamedata, int level, int rarity)
{
    // Levels beyond the highest count as the highest too.
    return level >= MaxLevelForRarity(gamedata.cardLevelRequirements, rarity);
}

// With 11 as the level, 13 as the highest, 100 and 200 copies needed for levels 12 and 13, a
// reserve of 50 and 120 duplicates, the room is 50 + 100 + 200 - 120 = 230.
int RoomForCopies(const GamedataWrapper& gamedata, int level, int duplicates, int rarity)
{
    int64_t needed = ConstantWrapper(gamedata).GetCardOverdraftLimitForRarity(rarity);
    const int maxLevel = MaxLevelForRarity(gamedata.cardLevelRequirements, rarity);
    // The sum begins with the next level, and a negative level counts as 0.
    for (int next = std::max(level, 0) + 1; next <= maxLevel; ++next)
        needed += RequiredDuplicatesForLevel(gamedata.cardLevelRequirements, next, rarity);
    // The sum has 64 bits so that large tables can't overflow it. A player who holds more than is
    // needed gets 0, not a negative number.
    return static_cast<int>(std::clamp<int64_t>(needed - duplicates, 0, INT32_MAX));
}

bool IsMaxStack(const GamedataWrapper& gamedata, int level, int duplicates, int rarity)
{
    return RoomForCopies(gamedata, level, duplicates, rarity) == 0;
}

int GetXpReward(const GamedataWrapper& gamedata, int level, int rarity)
{
    // The check has to come first, because Required would give an unknown rarity the value for
    // common cards.
    return IsRarity(rarity) ? Required(gamedata.cardUpgradeXp, EXPERIENCE, level, rarity) : 0;
}

} // namespace Tzor::Client::Gamedata
