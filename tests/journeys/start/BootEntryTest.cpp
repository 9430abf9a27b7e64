#include "../player/TestPlayer.h"
#include "app/startup/KrelScreen.h"
#include "engine/device/Preferences.h"
#include "foundation/ServiceLocator.h"
#include "modes/ITutorial.h"

#include <gmock/gmock.h>

namespace Journeys {

using Engine::Preferences;
using testing::ElementsAre;

TEST(Start, AFirstBattleThatIsRefusedLeadsToTheMenu)
{
    // EagerTutorial is registered first, so the game asks it instead of its own tutorial.
    struct EagerTutorial : Krel::ITutorial
    {
        bool isRunning = false;
        EagerTutorial() { Tzor::Trevane::Services::ServiceLocator::Register<ITutorial>(*this); }
        ~EagerTutorial() override { Tzor::Trevane::Services::ServiceLocator::Unregister<ITutorial>(*this); }
        bool CheckAndStartSequence(std::string_view id, bool) override { return isRunning = id == "fte_battle_01"; }
        void EndTutorial() override { isRunning = false; }
    } tutorial;

    TestPlayer player;
    player.AllowError("/match/request");
    for (const char* path : {"/match/request", "/match/request/fte"})
        player.Server().FailNext(path, {.message = "No <b>opponent</b> today", .statusCode = 400});
    player.StartInMenu();
    player.WaitFor("No <b>opponent</b> today");
    EXPECT_EQ(player.FindAll("GlobalPopup").size(), 1u);
    player.Tap("Action1");
    player.WaitUntilGone("GlobalPopup");
    EXPECT_TRUE(player.IsInMenu());
}

TEST(Start, ADevelopersBattleIsStoredAndRepaired)
{
    TestPlayer player;
    player.StartInMenu();
    Preferences& preferences = Preferences::Instance();
    EXPECT_EQ(preferences.GetString("krelscreen_opponenet_loadout_pref"), ",,,,,,,");

    Krel::DeveloperBattle battle;
    preferences.SetString("krelscreen_player_loadout_level_pref", "3,x,5");
    battle.ReadSaveData();
    EXPECT_THAT(battle.player.levels, ElementsAre(3, 0, 5, 0, 0, 0, 0, 0));

    battle.Prepare({"MainMenu", "ford"});
    battle.player.levels[1] = 7;
    battle.opponent.towers[1] = battle.player.cards[0];
    battle.WriteSaveData();
    Krel::DeveloperBattle next;
    next.Prepare({"ford"});

    const Tzor::Client::Model::KrelData record = next.BuildRecord(false);
    EXPECT_EQ(battle.level, "ford");
    ASSERT_EQ(record.player.cards.size(), 8u);
    EXPECT_EQ(record.player.cards[1]->id, "card_acorn_slingers");
    EXPECT_EQ(record.player.cards[1]->level, 7);
    EXPECT_EQ(record.opponent.towers.at(1)->id, "card_tower_arena");
}

} // namespace Journeys
