// Live events: their list, boards and rewards, and the pages that explain them.

#include "server/LiveEvents.h"
#include "EventsJourney.h"
#include "player/Fighter.h"
#include "server/sample/SampleWorld.h"
#include "ui/common/LocalPlayer.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using testing::HasSubstr;
using Tzor::Server::Account;

// When the journeys begin, Towerfall and Harvest are running, Crowns is coming and Muster is over.
constexpr double TOWERFALL_ENDS = 1'500'249'600;

// Starts at the hub and returns once the window is there, so that callers can look for events at
// once.
void OpenLiveEvents(TestPlayer& player)
{
    player.Tap("RightButtons/Events/LiveEvents");
    player.WaitFor("*EventsMain");
}

// Finds the event by its name, then searches for the label below the name's parent. The rows share
// label names such as "Timer/Label", so a search of the whole screen couldn't tell whose text it
// had found.
std::string TextOfEvent(TestPlayer& player, std::string_view nameKey, const std::string& label)
{
    return player.WaitFor(nameKey).Parent()->Find(label)->Get<Engine::Label>()->Text();
}

} // namespace

TEST(Events, ScoresInALiveEventByPlayingAndGetsItsReward)
{
    Fighter player;
    player.StartInMenu();
    OpenLiveEvents(player);
    // Without a score there is no rank. This is the state that the later comparison of ranks
    // starts from.
    EXPECT_EQ(TextOfEvent(player, "ID_EVENT_TOWERFALL", "RankText"), "--");
    player.Tap("ID_EVENT_TOWERFALL");
    player.WaitFor("*EventLeaderboardPlayerCell");
    EXPECT_FALSE(player.Sees("OwnRow"));
    player.Tap("Header/Close");

    player.Search();
    player.WaitForCards();
    player.AttackUntilTheEnd();
    player.Tap("ContinueButton");
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    // The match is read from the account right after this pause, and at(0) needs it to be recorded
    // by then.
    player.Wait(5);
    int towers = 0;
    player.EditAccount([&](Account& account) { towers = account.matches.at(0).playerScore; });
    // A match without a fallen tower would give neither a rank nor a reward, so that nothing below
    // could hold.
    ASSERT_GT(towers, 0);

    OpenLiveEvents(player);
    // The rank is taken from the list before the board opens, because both must name the same
    // place.
    const std::string rank = TextOfEvent(player, "ID_EVENT_TOWERFALL", "RankText");
    player.Tap("ID_EVENT_TOWERFALL");
    EXPECT_EQ(player.TextOf("OwnRow/PositionText"), rank);
    EXPECT_EQ(player.TextOf("OwnRow/Info/Trophies"), std::to_string(towers));

    // The event ends while the game is closed: the clock moves to a minute past the end before the
    // next start, which must then find the letter.
    player.Quit();
    player.Clock().SetUtcTime(TOWERFALL_ENDS + 60);
    player.StartInMenu();
    // Read after the restart and before the claim, so that the difference is the reward alone.
    // With 1,000 coins before, the wait below ends at exactly 1,200.
    const int gold = Krel::LocalPlayer::Stat().softCurrency;
    player.Tap("LeftButtons/News");
    player.Tap("Tabs/Tab2");
    player.Tap("ID_EVENT_TOWERFALL");
    EXPECT_THAT(player.TextOf("Letter"), HasSubstr("you finished in place"));
    player.Picture("live-letter");
    player.Tap("Letter/Claim");
    player.WaitUntil([&] { return Krel::LocalPlayer::Stat().softCurrency == gold + 200; }, "the reward");
}

TEST(Events, BrowsesALiveEventInEachLanguageAndShape)
{
    // Each round makes a new player, so that language and screen hold from the first frame. The
    // shapes are a tall 3:7 and a wide 3:4.
    for (const auto& [language, screen] : std::vector<std::pair<std::string, glm::ivec2>>{
             {"en", {450, 1050}}, {"de", {600, 800}}, {"ru", {450, 1050}}}) {
        TestPlayer player({.language = language, .screen = screen});
        const auto picture = [&](const char* name) { player.Picture(fmt::format("live-{}-{}", language, name)); };
        // Thirty deeds are counted before the start, which gives the player the row that is
        // awaited on the board.
        player.EditAccount([](Account& account) { CountForLiveEvents(account, Tzor::Server::EventDeed::TOWER, 30); });
        player.StartInMenu();
        OpenLiveEvents(player);
        player.Tap("ID_EVENT_CROWNS");
        player.WaitFor("ID_14_EVENT_NOT_STARTED");
        EXPECT_FALSE(player.Sees("EventView"));
        // The message must have gone before the picture is taken, or it would cover the list.
        player.WaitUntilGone("ID_14_EVENT_NOT_STARTED");
        picture("list");

        player.Tap("ID_EVENT_TOWERFALL");
        player.WaitFor("OwnRow");
        picture("players");
        player.Tap("LargeHeader/Info");
        player.WaitFor("ID_INFO_EVENT_TOWERFALL_1");
        picture("info");
        player.PressBack();
        player.Tap("Previous/View");
        player.WaitFor("*EventPreviousLeaderboardHeader");
        picture("previous");
        player.PressBack();
        player.WaitFor("LargeHeader");

        player.Tap("ID_LIVE_EVENT_REWARDS");
        // A range of places appears only in a filled table, so it shows that the rewards have
        // arrived.
        player.WaitFor("4 - 10");
        picture("rewards");
        player.Tap("Drops/Reward1");
        player.WaitFor("*ChestContentsTooltip");
        player.Tap("ID_LIVE_EVENT_REWARDS_NOTE");
        player.Tap("Drops/Reward2/Card");
        player.WaitFor("*CardInfo");
        player.PressBack();
        player.Tap("EventView/Back");

        player.Tap("ID_EVENT_MUSTER");
        player.WaitFor("*EventLeaderboardGuildCell");
        EXPECT_TRUE(player.Sees("ID_14_LIVE_EVENT_OVER"));
        picture("guilds");
        player.PressBack();
        // The first press leads from the board to the list, the second from the list to the hub.
        // Without this wait the second could still meet the board.
        player.WaitFor("EventList");
        player.PressBack();
        player.WaitUntilGone("*EventsMain");
    }
}

TEST(Events, LiveEventsBeginAndEndWhileThePlayerLooks)
{
    TestPlayer player;
    // Set before the start, so that the whole visit lies in the event's last 90 seconds.
    player.Clock().SetUtcTime(TOWERFALL_ENDS - 90);
    player.StartInMenu();
    OpenLiveEvents(player);
    EXPECT_THAT(TextOfEvent(player, "ID_EVENT_CROWNS", "Timer/Label"), HasSubstr("Starts in"));
    player.Tap("ID_EVENT_TOWERFALL");
    EXPECT_EQ(player.TextOf("TimerHeader"), "Ends in");
    // At most 90 seconds are left when this wait begins, so the time-out covers the end of the
    // event while its board stays open.
    player.WaitFor("ID_14_LIVE_EVENT_OVER", 90);
    EXPECT_FALSE(player.Sees("TimerHeader"));

    player.PressBack();
    EXPECT_EQ(TextOfEvent(player, "ID_EVENT_TOWERFALL", "Timer/Label"), "Over");
    // The same visit showed "Starts in" above. The list has to follow the clock without being
    // opened anew.
    EXPECT_THAT(TextOfEvent(player, "ID_EVENT_CROWNS", "Timer/Label"), HasSubstr("Ends in"));
    player.Tap("ID_EVENT_CROWNS");
    player.WaitFor("ID_LIVE_EVENT_NO_SCORES");
    player.Picture("live-empty");
}

TEST(Events, ALiveEventSurvivesFailuresAndLateReplies)
{
    TestPlayer player;
    player.StartInMenu();
    // Has to be in place before the window opens, since the opening itself asks for the list.
    FailOnce(player, "/live-events/get-events");
    OpenLiveEvents(player);
    player.Tap("ID_LIST_RETRY");

    player.Tap("ID_EVENT_HARVEST");
    player.WaitFor(Tzor::Server::SAMPLE_GUILD);
    // Set once the current guilds are on screen, so that the failure strikes the request for the
    // previous board.
    FailOnce(player, "/live-events/guild-leaderboard");
    player.Tap("Previous/View");
    player.WaitFor("ID_LIST_RETRY");
    player.Picture("live-failed");
    player.Tap("ID_LIST_RETRY");
    player.WaitFor("*EventPreviousLeaderboardHeader");
    player.PressBack();
    player.WaitFor("SmallHeader");
    player.PressBack();

    // The players of the first event arrive after the guilds of the second.
    player.Server().SetHostility({.delayMs = 4000});
    player.Tap("ID_EVENT_TOWERFALL");
    // Half a second is far less than the delay of 4, so the board is seen while it still waits.
    player.Wait(0.5);
    EXPECT_FALSE(player.CanTap("*EventLeaderboardGuildCell"));
    // Lifted before the second event is opened, so that its guilds come at once and overtake the
    // players.
    player.Server().SetHostility({});
    player.PressBack();
    player.Tap("ID_EVENT_HARVEST");
    // The players are due 4 seconds after their tap. By now at least 5.5 have passed, so their
    // reply has come and must have been ignored.
    player.Wait(5);
    EXPECT_TRUE(player.CanTap("*EventLeaderboardGuildCell"));
    EXPECT_FALSE(player.CanTap("*EventLeaderboardPlayerCell"));

    player.Server().SetHostility({.delayMs = 2000});
    player.Tap("Previous/View");
    player.Tap("Header/Close");
    // Outlasts the delay of 2 seconds: the answer arrives after the window was closed and mustn't
    // bring it back.
    player.Wait(3);
    EXPECT_FALSE(player.Sees("*EventsMain"));
}

} // namespace Journeys
