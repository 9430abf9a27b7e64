/*
 * Checks the helpers that read and change an agent's stats by key, raise them with its level, look
 * up a damage curve and work out the numbers for screens. Each test fills an AgentData by hand and
 * compares the results with fixed values; no match is needed. Much of it pins down what happens to
 * unknown keys, malformed text and levels out of range.
 */
#include "simulation/agents/AgentUtility.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation::AgentUtility {

TEST(AgentUtilityTest, StatsByKey)
{
    // The values differ, so that a key which reads the wrong field shows up. actorSize 1.75 is cut
    // to 1, "wpn" counts the three spawn units, and a key that isn't supported gives 0, as "zst"
    // does although stoneDuration is 9.
    AgentData data{.moveSpeed = 3,
                   .chargeMoveSpeed = 4,
                   .stealthMoveSpeed = 5,
                   .actorSize = 1.75f,
                   .health = 100,
                   .range = 7,
                   .spawnUnitID = {"a", "b", "c"},
                   .stoneDuration = 9};
    for (const auto& [key, value] : std::map<std::string, int>{
             {"sms", 3}, {"scs", 4}, {"sss", 3}, {"asz", 1}, {"hhp", 100}, {"wpn", 3}, {"zst", 0}, {"id", 0}, {"", 0}})
        EXPECT_EQ(GetAgentAttributeByID(key, data), value) << key;
    EXPECT_EQ(AdjustAgentAttributeByID("hhp", 250, data), 250);
    EXPECT_EQ(data.health, 250);
    // A key that can't be adjusted returns 0 and leaves the stats alone.
    EXPECT_EQ(AdjustAgentAttributeByID("hrn", 9, data), 0);
    EXPECT_EQ(data.range, 7);
}

TEST(AgentUtilityTest, StatsGrowWithTheLevel)
{
    // Applies the growth for the agent's own level first and then that for the further levels on
    // top of it.
    const auto grow = [](const std::string& formula, int level, int further = 0) {
        AgentData data{.growthFormula = formula, .health = 1000, .range = 5, .damage = 50};
        data.level = level;
        GetAgentDataForLevel(data);
        GetDeltaLevelAgentData(data, further);
        return std::vector{data.health, data.damage, data.range};
    };
    using Stats = std::vector<int>;
    // Level 1 is the base, so level 3 grows twice: 1000, 1100, 1210. With "add", damage goes 50,
    // 55, 60.
    EXPECT_EQ(grow("hhp:10:mult", 3), (Stats{1210, 50, 5}));
    EXPECT_EQ(grow("hhp:10:mult,dbd:5:add,hrn:5:add", 3), (Stats{1210, 60, 5}));
    EXPECT_EQ(grow("hhp:10:mult,dbd:5:add", 1), (Stats{1000, 50, 5}));
    EXPECT_EQ(grow("hhp:10:mult,dbd:5:add", 0), (Stats{1000, 50, 5}));
    // Level 2 and one further level must end where level 3 does.
    EXPECT_EQ(grow("hhp:10:mult,dbd:5:add", 2, 1), (Stats{1210, 60, 5}));
    // A list holds the value for each level, starting at level 1. Levels beyond either end take
    // the nearest entry, and an entry that isn't a number counts as 0.
    EXPECT_EQ(grow("dbd:60;70;x;90:list", 2), (Stats{1000, 70, 5}));
    EXPECT_EQ(grow("dbd:60;70;x;90:list", 3), (Stats{1000, 0, 5}));
    EXPECT_EQ(grow("dbd:60;70;x;90:list", 9), (Stats{1000, 90, 5}));
    EXPECT_EQ(grow("dbd:60;70;x;90:list", -4), (Stats{1000, 60, 5}));
    EXPECT_EQ(grow("dbd:60;70:other,hhp:5,,:", 2), (Stats{1000, 50, 5}));
}

TEST(AgentUtilityTest, TheLastEntryOfADamageCurveThatIsReachedCounts)
{
    // The order in the list decides, not the size of the count: 5 reaches both 3 and 1, and
    // "1:120" stands later. "-1:7" has to be ignored, or it would win for a count of 0.
    AgentData data{.damageCurveString = {"0:100", "3:150", "1:120", "-1:7", "8", "9:x"}};
    ParseDamageCurve(data);
    for (const auto& [count, percentage] : std::map<int, int>{{0, 100}, {2, 120}, {5, 120}, {9, 0}})
        EXPECT_EQ(GetDamageAtCurve(data, count), percentage) << count;
    EXPECT_EQ(GetDamageAtCurve(AgentData{}, 3), 100);
}

TEST(AgentUtilityTest, StatsForScreens)
{
    using enum StatTypes;
    AgentData data{.hitSpeed = 1500, .damage = 100, .spawnUnitID = {"a", "b"}, .spawnLevelOffset = 2};
    data.level = 3;
    // 100 damage every 1.5 seconds is 66.7, cut to 66.
    EXPECT_EQ(GetAgentDataAttribute(DAMAGE_PER_SECOND, data), 66);
    EXPECT_EQ(GetAgentDataAttributeIntList(SPAWN_LEVEL, data), (std::vector{5, 5}));
    data.hitSpeed = 1100;
    // Both results are multiples of 33: 561 is 17 * 33 and 528 is 16 * 33.
    EXPECT_EQ(GetAgentDataAttribute(HIT_SPEED_START, data), 561);
    EXPECT_EQ(GetAgentDataAttribute(HIT_SPEED_END, data), 528);
    data.hitSpeed = 1000;
    EXPECT_EQ(GetAgentDataAttribute(HIT_SPEED_START, data), 528);
    // Without a hit speed there is nothing to divide by, so the result is 0.
    data.hitSpeed = 0;
    EXPECT_EQ(GetAgentDataAttribute(DAMAGE_PER_SECOND, data), 0);
    EXPECT_EQ(GetAgentDataAttribute(WEIGHT, AgentData{.weight = 3}), 0);
}

} // namespace Tzor::Simulation::AgentUtility
