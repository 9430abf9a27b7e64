// Operations on a battle that only tools and our other games use.

#include "../../battle/BattleTest.h"
#include "extras/battle/BattleDebug.h"
#include "extras/battle/ReplayDemo.h"

using namespace Krel;

// The state at tick 100 is kept as a snapshot and a digest; the spawned actor then makes the
// battle differ from it by tick 130.
TEST_F(BattleTest, ToolsNoteItsCommandsAndTakeItToAnyState)
{
    KrelGame& battle = Start();
    BattleProfiler profiler(battle.GameData());
    battle.Simulation().RegisterProfiler(profiler);
    PlayTo(battle, 100);
    const std::string snapshot = battle.Simulation().SnapshotAISystemStateJson();
    const uint64_t digest = battle.Simulation().Digest();
    Debug_SpawnActor(battle.Simulation(), {3500, 12500}, DECK[0], 1, 0);
    EXPECT_EQ(profiler.commands.size(), 1u);
    PlayTo(battle, 130);

    // Going back restores tick 100, which the digest proves, and leaves the clock behind. The next
    // step catches up on the 30 lost ticks and adds its own, which makes 131.
    EXPECT_TRUE(ResimulateFromSnapshot(battle, snapshot));
    EXPECT_EQ(battle.Simulation().Digest(), digest);
    EXPECT_TRUE(battle.Clock().IsFastUpdating());
    Step(battle);
    EXPECT_FALSE(battle.Clock().IsFastUpdating());
    EXPECT_EQ(battle.Simulation().TotalTicks(), 131);
    EXPECT_FALSE(ResimulateFromSnapshot(battle, "{"));
    // The simulation notes its commands in this local object, so it has to let go of it before the
    // test ends.
    battle.Simulation().UnRegisterProfiler(profiler);
    Leave(battle);
}

TEST_F(BattleTest, ADemoShowsTheLatestMatchesOverAndOver)
{
    Answer("/match/latest-matches", R"({"result":["first","second"]})");
    Answer("/match/replay", R"({"result":{"game_data":""}})");
    ReplayDemo demo;
    size_t shown = 0;
    for (const char* match : {"first", "second", "first"}) {
        demo.LoadIntoNextMatch();
        // Waiting for one more request than before keeps LastRequest from returning that of the
        // previous match.
        ASSERT_TRUE(Await([&] { return Seen("/match/replay").size() > shown && display.loading.empty(); }));
        ++shown;
        EXPECT_NE(LastRequest("/match/replay").body().find(match), std::string::npos) << match;
    }
    // Three matches take two requests for the list: it holds two, and is asked for again once both
    // were shown.
    EXPECT_EQ(Seen("/match/latest-matches").size(), 2u);
}
