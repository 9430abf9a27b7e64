/*
 * Checks how the JSON text of a unit becomes AgentData that can be shared. The cache parses the
 * text, applies the growth for the level and returns the same object for the same card, level and
 * unit. Spawn lists are built from such units, and speed ids go through a table that falls back to
 * default values.
 */
#include "simulation/data/GameDataCache.h"

#include "../TestGameData.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

TEST(GameDataCacheTest, StatsAreParsedGrownAndShared)
{
    TestGameData gameData;
    // The unknown key "what" must be skipped without failing the whole unit.
    gameData.AddUnit("bomber", R"({"id":"bomber","hhp":100,"asz":1.5,"gro":"hhp:10:mult","dcv":["1:200"],"wpn":["a"],
                                   "wpc":[2],"sms":2,"scs":1,"sss":9,"xkf":300,"xkd":250,"zkd":250,"what":{}})");
    gameData.AddUnit("empty", "{}");
    gameData.AddUnit("broken", R"({"hhp":)");
    GameDataCache cache(gameData);
    const AgentDataPtr bomber = cache.CreateAgent(gameData, "card", 3, "bomber");
    ASSERT_TRUE(bomber);
    EXPECT_EQ(bomber->dataID, "bomber");
    EXPECT_EQ(bomber->cardID, "card");
    // Growth compounds per level above the first: 100 at level 1, 110 at level 2, 121 at level 3.
    EXPECT_EQ(bomber->health, 121);
    EXPECT_EQ(bomber->actorSize, 1.5f);
    EXPECT_EQ(bomber->spawnCount, std::vector{2});
    EXPECT_EQ(bomber->damageCurveValues, (std::vector{std::pair(1, 200)}));
    EXPECT_EQ(bomber->gridSpeed, 60);
    EXPECT_EQ(bomber->chargeGridSpeed, 40);
    EXPECT_EQ(bomber->stealthGridSpeed, 50);
    EXPECT_EQ(bomber->knockbackDecay, 250);
    EXPECT_EQ(bomber->deathKnockbackDecay, 0) << "lost on the way, for every player";

    // This compares pointers, so it proves sharing and not just equal contents.
    EXPECT_EQ(cache.CreateAgent(gameData, "card", 3, "bomber"), bomber);
    EXPECT_EQ(cache.CreateAgent(gameData, "card", 1, "bomber")->health, 100);
    EXPECT_EQ(cache.CreateAgent(gameData, "other", 3, "bomber")->cardID, "other");
    EXPECT_EQ(cache.CreateAgent(gameData, "card", 1, "empty")->health, 0);
    // Asked twice, so that a failed first request cannot leave something behind that the second
    // one would return.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(cache.CreateAgent(gameData, "card", 1, "broken"), nullptr);
        EXPECT_EQ(cache.CreateAgent(gameData, "card", 1, "nobody"), nullptr);
    }
}

TEST(GameDataCacheTest, SpawnListsCountTheUnitsThatExist)
{
    TestGameData gameData;
    for (const char* id : {"a", "b"})
        gameData.AddUnit(id, R"({"id":")" + std::string(id) + "\"}");
    gameData.AddUnit("broken", "[");
    GameDataCache cache(gameData);
    const auto units = [&](const std::vector<std::string>& ids, const std::vector<int>& counts) {
        std::string text;
        for (const AgentDataPtr& unit : cache.CreateMultiplesOfAgents(gameData, "card", 1, ids, counts))
            text += unit->dataID;
        return text;
    };
    EXPECT_EQ(units({"a", "b"}, {2}), "aab");
    EXPECT_EQ(units({"nobody", "a", "b"}, {2, 3}), "aabbb");
    // A unit that is listed but cannot be parsed still takes its count. "broken" uses the 2, "a"
    // gets 3, and "b" is left with the default of 1.
    EXPECT_EQ(units({"broken", "a", "b"}, {2, 3}), "aaab");
    EXPECT_EQ(units({"a", "b"}, {0, -1}), "");
}

TEST(GameDataCacheTest, AnAttackHasTwoHalves)
{
    // The list's type is deduced from the first tuple, and the braces after it convert to that
    // type. The two waits add up to the full attack, 1100 / 33 = 33 = 18 + 15, but need not be
    // equal.
    for (const auto& [hitSpeed, start, end] : {std::tuple(1000, 15, 15), {1100, 18, 15}, {0, 0, 0}}) {
        const AgentData data{.hitSpeed = hitSpeed};
        EXPECT_EQ(data.GetAttackStartWaitTicks(), start) << hitSpeed;
        EXPECT_EQ(data.GetAttackEndWaitTicks(), end) << hitSpeed;
    }
}

TEST(GameDataCacheTest, AnUnreadableSpeedTableGivesTheUsualSpeed)
{
    // The last text has a row without an id and one with id -1; neither may answer a lookup of -1.
    for (const char* text : {"", "[]", "{}", R"({"ms_json":[{"ms":70},{"id":-1,"ms":70}]})"}) {
        const MoveSpeed speeds{text};
        EXPECT_EQ(speeds.GetGridSpeed(-1), 50) << text;
        EXPECT_EQ(speeds.GetLocID(1), "Reasonably Speedy") << text;
    }
    const MoveSpeed speeds{R"({"ms_json":[{"id":1},{"id":2,"ms":70,"lc":"Quick"}]})"};
    EXPECT_EQ(speeds.GetGridSpeed(1), 50);
    EXPECT_EQ(speeds.GetGridSpeed(2), 70);
    EXPECT_EQ(speeds.GetLocID(2), "Quick");
}

} // namespace Tzor::Simulation
