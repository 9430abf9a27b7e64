// The server stops while the player is on one of many screens, and comes back.

#include "battle/game/MatchService.h"
#include "net/client/ClientManager.h"
#include "net/services/SessionService.h"
#include "net/transport/Client.h"
#include "player/Fighter.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gtest/gtest.h>

namespace Journeys {

namespace {

// One case of the test below: the taps that lead to a screen, and the object whose appearance says
// that the server may now stop.
struct OutageScreen
{
    const char* name;
    std::vector<const char*> taps; // from the hub
    const char* sign;              // can be seen once the screen is open
};

// GoogleTest finds this function by its argument and builds the test's name from it. Names must
// therefore be unique and consist of letters, digits and underscores.
void PrintTo(const OutageScreen& screen, std::ostream* out)
{
    *out << screen.name;
}

// Rows from "search" to "result" share their taps and differ in the sign alone, which picks the
// moment at which the server stops: while searching, loading, in the intro, in the battle or after
// it.
const OutageScreen OUTAGE_SCREENS[] = {
    {"hub", {}, "Bottom/Battle"},
    {"store", {"Tab_rewards"}, "Tab_rewards/Doorway/Arch"},
    {"deck", {"Tab_loadout", "TowerSlot/Change"}, "*3.4_SelectTower"},
    {"guild", {"Tab_chat"}, "MainHubTab_*Guilds"},
    {"events", {"Tab_rankings"}, "Tab_rankings/Doorway/Arch"},
    {"settings", {"RightButtons/Settings"}, "Music/Slider"},
    {"profile", {"Panels/Player"}, "PlayerName"},
    {"leaderboards", {"LeftButtons/Leaderboards"}, "OwnRow"},
    {"mail", {"LeftButtons/News", "Tabs/Tab2"}, "ID_GIFT_WELCOME_SUBJECT"},
    {"chest", {"FreeChest"}, "*2.2.2_ChestOpening"},
    {"search", {"Bottom/Battle", "ConfirmButton"}, "Tip/Next"},
    {"loading", {"Bottom/Battle", "ConfirmButton"}, "LoadingScreen/Content/Bar"},
    {"intro", {"Bottom/Battle", "ConfirmButton"}, "LeagueNumber"},
    {"battle", {"Bottom/Battle", "ConfirmButton"}, "Slot3/Holder/Card/Body/Picture"},
    {"result", {"Bottom/Battle", "ConfirmButton"}, "ContinueButton"},
    {"pausedReplay",
     {"Bottom/Battle", "ConfirmButton", "ContinueButton", "History", "Watch", "ViewControls/Play"},
     "ViewControls/Leave"},
};

struct Outage : testing::TestWithParam<OutageScreen>
{
};

} // namespace

TEST_P(Outage, LeadsToAPopupAndBackIntoTheGame)
{
    // Declared before the player and so destroyed after them, since the server keeps its store in
    // this folder.
    const Tzor::Trevane::TemporaryFolder folder;
    Fighter player({.seconds = 8, .overtime = 1},
                   {.server = {.storeFile = folder.path / "players.db", .saveSeconds = 1e9, .secondsUntilBot = 3}});
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    player.StartInMenu();
    for (const char* tap : GetParam().taps)
        player.Tap(tap);
    // The time-out is long because some signs, such as "ContinueButton", come only after a search
    // and a whole battle.
    player.WaitFor(GetParam().sign, 60);

    player.Server().Stop();
    player.WaitFor("ID_GLOBAL_ERROR", 90); // a battle against the bot first goes on to its end
    player.Picture(fmt::format("outage-{}", GetParam().name));
    // Several requests can fail at once, but they must share one popup.
    EXPECT_EQ(Krel::UI::WindowsManager::GetWindowCountForLayer(Krel::UI::UILayer::CRITICAL), 1);

    // Start() returns the text of an error; an empty one means that the server runs again.
    ASSERT_EQ(player.Server().Start(), "");
    player.Tap("Action1");
    player.WaitFor("TitleScreen");
    // An outage during a battle can lead to its result instead of the hub. Both ends are accepted,
    // and the result is then closed.
    const auto hasFought = [&] { return player.CanTap("ContinueButton"); };
    player.WaitUntil([&] { return player.IsInMenu() || hasFought(); }, "the hub, or the end of the battle", 90);
    if (hasFought())
        player.Tap("ContinueButton");
    player.WaitForOpenHub();
    player.Tap("LeftButtons/Leaderboards");
    player.WaitFor("OwnRow");
    // The client must be back in its old account, not in a fresh one.
    EXPECT_EQ(Tzor::Client::ClientManager::Instance().User()->nickname, Tzor::Server::VETERAN_NAME);
}

// Some requests go on for minutes while the line is down. The player, who can play on, doesn't wait for them.
TEST(OutageInBattle, LeavesTheFieldInSight)
{
    Fighter player;
    player.StartInBattle();
    // Set after the battle has begun, because the way into it needs answers. The two calls below
    // then make sure that requests are under way.
    player.Server().SetHostility({.lost = 1, .perRequest = 1000});
    Tzor::Client::ClientManager::Instance().Get<Tzor::Client::SessionService>().HeartbeatCall();
    Krel::MatchService().SendReady({});
    player.Wait(20);
    player.Picture("outage-in-battle");
    EXPECT_FALSE(Krel::UI::WindowsManager::Instance()->LoadingLayer()->HasAnyView());
}

// While the battle runs, the client tries in vain to connect. That mustn't count against its result.
TEST(OutageInBattle, StillLeadsToTheResultIfItEndsSoonAfterTheBattle)
{
    const Tzor::Trevane::TemporaryFolder folder;
    // The battle has to go on without the server for a while, so it lasts 40 seconds here instead
    // of the 8 above.
    Fighter player({.seconds = 40, .overtime = 1},
                   {.server = {.storeFile = folder.path / "players.db", .saveSeconds = 1e9, .secondsUntilBot = 3}});
    player.StartInBattle();
    player.Server().Stop();
    player.WaitUntil([&] { return player.Game().MatchEnded(); }, "the battle's end", 60);
    // The server stays away a little longer than the battle, so the result can't be delivered at
    // the first try.
    player.Wait(3);
    ASSERT_EQ(player.Server().Start(), "");
    player.WaitFor("ContinueButton");
    // The result must come without an error having been shown on the way.
    EXPECT_EQ(player.OpenAlerts(), 0);
}

// The prefix is empty, so a test is called Outage.LeadsToAPopupAndBackIntoTheGame/hub, for
// instance.
INSTANTIATE_TEST_SUITE_P(, Outage, testing::ValuesIn(OUTAGE_SCREENS), testing::PrintToStringParamName());

} // namespace Journeys
