/*
 * Checks two tools on the small test data: the tester, whose reports on cards are compared as
 * whole CSV texts, and the mirror check, which watches a running battle for pairs that don't
 * mirror each other.
 */
#include "devtools/KrelMatchTester.h"

#include "SmallData.h"
#include "data/simulation/AISystemClientGameDataProvider.h"
#include "data/simulation/MatchSetUp.h"
#include "devtools/MirrorCheck.h"
#include "devtools/TestBattle.h"
#include "json/Json.h"

#include <gtest/gtest.h>

namespace Krel {

using namespace Tzor::Client::Gamedata;

TEST(KrelMatchTesterTest, ReportsWhatEveryCardDoes)
{
    const KrelMatchTester tester(SmallData(), {});
    // A name with commas or quotes is put in quotes, with its inner quotes doubled, so that it
    // stays one CSV field.
    EXPECT_EQ(tester.TestUnitMatrix(), "SKARN,mouse,\"Ox, the \"\"strong\"\"\",\n"
                                       "mouse,DRAW,X,\n"
                                       "\"Ox, the \"\"strong\"\"\",99%,DRAW,\n");
    EXPECT_EQ(tester.TestUndefendedTowers(), "ox,5,0,0\nmouse,2,2122,2142\n");
    EXPECT_EQ(KrelMatchTester(SmallData(), {"mouse"}).TestUndefendedTowers(), "mouse,2,2122,2142\n");
    EXPECT_THROW(KrelMatchTester(SmallData(), {"cat"}), Json::Error);
}

TEST(KrelMatchTesterTest, TellsWhereTheSidesDontMirrorEachOther)
{
    const ToolData data = SmallData();
    TestBattle battle(std::make_shared<AISystemClientGameDataProvider>(*data.gamedata, data.version));
    MirrorCheck check(battle.aiSys, "mice");
    battle.CreateTowers(1);
    battle.CreateAgent(0, {3, 12}, "mouse", 1);
    battle.CreateAgent(1, {14, 20}, "mouse", 1); // a cell further back than the other mouse
    while (battle.aiSys.TotalTicks() < 5 && RunTick(battle.aiSys))
        check.Compare();
    // The mouse of slot 0 stands in the middle of cell 12, at 12500. Being a cell further back,
    // the other one counts as 11500 when seen from its own side.
    EXPECT_EQ(check.Report(), "mice,4,3,NPosY,12500,11500\n"); // in tick 4, pair 3; pairs 0 to 2 are towers
}

} // namespace Krel
