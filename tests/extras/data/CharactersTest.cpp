/*
 * Computes stats and battle factors from levels and constants, and counts the strikes of hazards.
 * Tables left empty make the built-in defaults apply, so most expected values rest on those.
 * Levels outside the range are held at its ends instead of growing further.
 */
#include "extras/data/Characters.h"
#include "data/gamedata/Gamedata.h"
#include "extras/data/HazardController.h"

#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;

// Growth starts slowly: a straight line would give 296 for a character at level 30 and 289 for a
// companion at level 10, not 270 and 263. Levels below 1 count as 1, and huge ones must not
// overflow.
TEST(CharactersTest, ValuesGrowFromBaseToMax)
{
    const auto gamedata = MakeGamedata({});
    const StatInfo health = GetInfo({.healthBase = 100, .healthMax = 500, .luckMax = 9}, StatDataType::HEALTH);
    // Characters have no rarity and grow until level 60. Companions grow until level 20 if no table says otherwise.
    constexpr int CHARACTER = -1, COMMON = 0;
    for (const auto& [rarity, level, value] : {std::tuple(CHARACTER, -3, 100),
                                               {CHARACTER, 1, 100},
                                               {CHARACTER, 30, 270},
                                               {CHARACTER, 60, 500},
                                               {CHARACTER, 2'000'000'000, 500},
                                               {COMMON, 1, 100},
                                               {COMMON, 10, 263},
                                               {COMMON, 20, 500}})
        EXPECT_EQ(Growth(*gamedata, health, level, rarity), value) << level;
}

TEST(CharactersTest, StatsAreFoundByTheirNames)
{
    const StatData stats{.healthBase = 100, .healthMax = 500, .luckMax = 9, .offset = 3};
    // A stat without a base starts at 0, and one that isn't set gives zeros under the name asked
    // for.
    for (const auto& [name, base, max] : {std::tuple("Health", 100, 500), {"Luck", 0, 9}, {"Speed", 0, 0}}) {
        const StatInfo found = ValueOf(stats, name);
        EXPECT_EQ(std::tie(found.id, found.base, found.max), std::tuple(name, base, max));
    }
    EXPECT_EQ(GetValue(stats, "Offset"), 3);
}

TEST(CharactersTest, EnemiesGrowInTwoPhases)
{
    const auto gamedata = MakeGamedata({});
    // The first 40 levels bring a quarter of the growth, the last 20 the rest.
    const auto at = [&](int level) { return CalculateEnemyStatGrowth(*gamedata, 100, 500, level); };
    EXPECT_EQ(at(1), 100);
    // The growth is 400 in all: a quarter of it makes 200 at level 40, and the other 300 follow by
    // level 60.
    EXPECT_EQ(at(40), 200);
    EXPECT_EQ(at(60), 500);
    EXPECT_EQ(at(-5), 100);
    EXPECT_EQ(at(99), 500);
    // Neither rounding nor the change of phase at level 40 may make an enemy weaker as it rises.
    for (int level = 1; level < 60; ++level)
        EXPECT_LE(at(level), at(level + 1)) << level;
}

TEST(CharactersTest, FactorsFollowTheConstants)
{
    GamedataWrapper tables;
    // The constants come as text. Those left out fall back to defaults, such as 100 for a single
    // target and 125 for the second kind of might.
    tables.constants = {"id", {{"mt_abl_triple", "60"}, {"enemy_abl_leg_min", "350"}, {"bat_stat_pow", "-50"}}, {}};
    const auto gamedata = MakeGamedata(std::move(tables));
    EXPECT_EQ(GetAbilityTargetFactor(*gamedata, TargetTypes::AOE), 60);
    EXPECT_EQ(GetAbilityTargetFactor(*gamedata, TargetTypes::SINGLE), 100);
    // A target type outside the enumeration gives 0 instead of the default of 100.
    EXPECT_EQ(GetAbilityTargetFactor(*gamedata, static_cast<TargetTypes>(7)), 0);
    EXPECT_EQ(CalculateEnemyAbilityMight(*gamedata, 5), 350);
    EXPECT_EQ(CalculateEnemyAbilityMight(*gamedata, 2), 125);
    EXPECT_EQ(CalculateEnemyAbilityMight(*gamedata, 9), 100);
    // The 40 above 100 count at -50 percent, which takes 20 off 100. At 1000 the same sum would be
    // -350.
    EXPECT_EQ(GetActorAttackFactor(*gamedata, 140), 80);
    EXPECT_EQ(GetActorAttackFactor(*gamedata, 1000), 0); // never below 0
}

TEST(HazardControllerTest, HazardsStrikeSoManyTimes)
{
    const HazardData limited{.triggerCount = 3}, endless;
    HazardController hazard(limited), other(endless);
    // A trigger count of 3 allows four strikes, since the remaining number starts one higher.
    // Without a count a hazard never runs out and reports -1.
    for (int remaining : {4, 3, 2, 1}) {
        EXPECT_TRUE(hazard.Enabled());
        EXPECT_EQ(hazard.GetRemaining(), remaining);
        hazard.Count();
        other.Count();
    }
    EXPECT_FALSE(hazard.Enabled());
    EXPECT_TRUE(other.Enabled());
    EXPECT_EQ(other.GetRemaining(), -1);
}
