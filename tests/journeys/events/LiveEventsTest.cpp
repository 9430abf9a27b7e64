// Live events: their list, boards and rewards, and the pages that explain them.

#include "server/rules/LiveEvents.h"
#include "../player/Fighter.h"
#include "../player/GuildJourney.h"
#include "EventsJourney.h"
#include "server/sample/SampleWorld.h"
#include "ui/common/LocalPlayer.h"
#include "ui/events/EventInfoPopupController.h"
#include "ui/events/live/LiveEventRewardsDropWidget.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using testing::HasSubstr;
using Tzor::Server::Account;

// When the journeys begin, Towerfall and Harvest are running, Crowns is coming and Muster is over.
constexpr double TOWERFALL_ENDS = 1'500'249'600;

// Waits for the window, so that callers can look for events at once. The list itself may still be
// loading or may have failed.
void OpenLiveEvents(TestPlayer& player)
{
    player.Tap("RightButtons/Events/LiveEvents");
    player.WaitFor("*EventsMain");
}

// Rows of the list use the same names for their labels, so the row is found by the event's name
// first and the label is then searched below their common parent. The label must exist there, as
// nothing checks the result of the search.
std::string TextOfEvent(TestPlayer& player, std::string_view nameKey, const std::string& label)
{
    return player.WaitFor(nameKey).Parent()->Find(label)->Get<Engine::Label>()->Text();
}

} // namespace

// Goes through a whole event: no rank at first, then a battle whose towers become points, and
// after the event's end a letter with the reward. The points are compared with the match recorded
// on the server, so the test doesn't depend on how the battle went.
TEST(Events, ScoresInALiveEventByPlayingAndGetsItsReward)
{
    Fighter player;
    player.StartInMenu();
    OpenLiveEvents(player);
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
    player.Wait(5);
    int towers = 0;
    player.EditAccount([&](Account& account) { towers = account.matches.at(0).playerScore; });
    // Without a tower there would be no score and no own row to compare, so the test stops here.
    ASSERT_GT(towers, 0);

    OpenLiveEvents(player);
    const std::string rank = TextOfEvent(player, "ID_EVENT_TOWERFALL", "RankText");
    player.Tap("ID_EVENT_TOWERFALL");
    EXPECT_EQ(player.TextOf("OwnRow/PositionText"), rank);
    EXPECT_EQ(player.TextOf("OwnRow/Info/Trophies"), std::to_string(towers));

    // The game is closed while the clock jumps past the end, so the final rank and its reward have
    // to be waiting in the mailbox at the next start.
    player.Quit();
    player.Clock().SetUtcTime(TOWERFALL_ENDS + 60);
    player.StartInMenu();
    const int gold = Krel::LocalPlayer::Stat().softCurrency;
    player.Tap("LeftButtons/News");
    player.Tap("Tabs/Tab2");
    player.Tap("ID_EVENT_TOWERFALL");
    EXPECT_THAT(player.TextOf("Letter"), HasSubstr("Your final rank"));
    player.Picture("live-letter");
    player.Tap("Letter/Claim");
    player.WaitUntil([&] { return Krel::LocalPlayer::Stat().softCurrency == gold + 200; }, "the reward");
}

TEST(Events, ScoresForTheGuildByDonating)
{
    GuildPlayer player;
    const auto other = player.Meet("Bramble");
    player.Enlist();
    // Asks the server through the other player's connection, so the result doesn't depend on what
    // this client shows. The event is taken by its place in the server's list, the second, so a
    // new order there would need a change here. A guild that isn't on the board has 0 points.
    const auto pointsOfGuild = [&] {
        const auto events = other->Get("/live-events/get-events").result.at("live_events").as_array();
        const auto board = other->Post("/live-events/guild-leaderboard", {{"event_id", events.at(1).at("_id")}});
        const auto rows = Json::Read<Tzor::Client::Model::GuildsLeaderboardResponse>(board.result);
        for (const auto& row : rows.topGuildsLeaderboardList)
            if (row.guildName == Tzor::Server::SAMPLE_GUILD)
                return row.trophies;
        return int64_t{0};
    };
    player.OpenGuildPage();
    other->Post("/guild/donation/ask", {{"itemId", "card_mossback"}});
    player.Wait(1);
    const int64_t before = pointsOfGuild();
    player.Tap("DonateButton");
    player.WaitUntil([&] { return pointsOfGuild() > before; }, "the point");
    // The wait accepts any rise, this check just one point: from 7 to 8 passes, from 7 to 9 means
    // that a donation counted twice.
    EXPECT_EQ(pointsOfGuild(), before + 1);
}

TEST(Events, BrowsesALiveEventInEachLanguageAndShape)
{
    for (int round = 0; round < 6; ++round) {
        // Halving the round gives each language two rounds, 0 and 1 for en, 2 and 3 for de, 4 and
        // 5 for ru; the odd one of each pair uses the wide screen.
        const std::string language = std::array{"en", "de", "ru"}[round / 2];
        const bool isWide = round % 2 == 1;
        TestPlayer player({.language = language, .screen = isWide ? glm::ivec2(540, 720) : glm::ivec2(450, 1050)});
        const auto picture = [&](const char* name) {
            player.Picture(fmt::format("live-{}{}-{}", language, isWide ? "-wide" : "", name));
        };
        player.EditAccount([&](Account& account) {
            // The wide rounds also carry a huge score and a nickname of wide letters, so that the
            // pictures show rows at their fullest.
            CountForLiveEvents(account, Tzor::Server::EventDeed::TOWER, isWide ? 999'999 : 30);
            if (isWide)
                account.user.Change().nickname = "WWWWWWWWWWWWWWW";
        });
        player.StartInMenu();
        OpenLiveEvents(player);
        player.Tap("ID_EVENT_CROWNS");
        player.WaitFor("ID_14_EVENT_NOT_STARTED");
        // A coming event has to answer a tap with a message and stay closed.
        EXPECT_FALSE(player.Sees("EventView"));
        player.WaitUntilGone("ID_14_EVENT_NOT_STARTED");
        picture("list");

        player.Tap("ID_EVENT_TOWERFALL");
        player.WaitFor("OwnRow");
        picture("players");
        player.Tap("Summary/Info");
        player.WaitFor("ID_INFO_EVENT_TOWERFALL_1");
        picture("info");
        player.PressBack();
        player.Tap("Previous/View");
        player.WaitFor("*EventPreviousLeaderboardHeader");
        picture("previous");
        player.PressBack();
        player.WaitFor("LargeHeader");

        player.Tap("ID_LIVE_EVENT_REWARDS");
        player.WaitFor("4 - 10");
        picture("rewards");
        player.Tap("Drops/Reward1");
        player.WaitFor("*ChestContentsTooltip");
        picture("chest");
        // A tap beside the chest's tooltip puts it away, so that the card below can be tapped
        // next.
        player.Tap("ID_LIVE_EVENT_REWARDS_NOTE");
        player.Tap("Drops/Reward2/Card");
        player.WaitFor("*CardInfo");
        player.PressBack();
        player.Tap("EventView/Back");

        // An event that's over can still be opened, unlike one that hasn't begun, and shows its
        // final board.
        player.Tap("ID_EVENT_MUSTER");
        player.WaitFor("*EventLeaderboardGuildCell");
        EXPECT_TRUE(player.Sees("ID_14_LIVE_EVENT_OVER"));
        picture("guilds");
        player.Tap("ID_LIVE_EVENT_REWARDS");
        player.WaitFor("2 - 5");
        EXPECT_EQ(player.FindAll("Place/PositionIcon").size(), 2u)
            << "the medal of a bracket is that of its first place";
        player.Tap("EventView/Back");
        player.WaitFor("EventList");
        player.PressBack();
        player.WaitUntilGone("*EventsMain");
    }
}

TEST(Events, ARewardShowsItsOwnAmountAndTheChestOfThePlayersLeague)
{
    using Krel::UI::StoreProductView;
    const auto shown = Krel::UI::LiveEventRewardsDropWidget::GetDropConfig;
    TestPlayer player;
    player.StartInMenu();
    const auto chest = shown({"star_chest", "1"});
    // The reward names a chest without a league, and the player's own is appended: in league 3,
    // star_chest becomes star_chest_3.
    EXPECT_EQ(chest.id, fmt::format("star_chest_{}", Krel::LocalPlayer::Stat().league));
    EXPECT_TRUE(chest.contents);
    // An amount that isn't a number has to become 0 and must not throw.
    EXPECT_EQ(shown({"hc", "many"}).mainText, "0");

    // Puts an offer of 50 into the store under the reward's own key. The reward of 3 must not pick
    // up the offer's amount.
    const Krel::UI::ProductDrop offer{.type = Krel::UI::ConsumableType::CARD, .key = "card_frostcap", .quantity = 50};
    StoreProductView::AddStoreProductViewForKey(std::make_shared<StoreProductView>(offer.key, offer));
    EXPECT_EQ(shown({offer.key, "3"}).mainText, "3") << "though the card shop offers that card";
    EXPECT_TRUE(shown({offer.key, "3"}).cardModel);
}

TEST(Events, TheInfoPopupGathersAllPagesOfAnEvent)
{
    TestPlayer player({.language = "de"});
    player.StartInMenu();
    Krel::UI::OpenEventInfo("seasons_info", "ID_SEASONS_INFO_TITLE");
    player.Picture("live-info-seasons");
    player.ScrollTo("ID_INFO_SEASONS_INFO_2", "Content/Pages");
    player.Picture("live-info-seasons-2");
    player.PressBack();

    // The key is just the beginning of the events' names, so pages of several events are gathered
    // in one popup; the one of Muster is scrolled to as proof.
    Krel::UI::OpenEventInfo("event_", "");
    player.ScrollTo("ID_INFO_EVENT_MUSTER_1", "Content/Pages");
    player.Picture("live-info-events");
    EXPECT_EQ(player.TextOf("Header/Title"), "Info");
}

TEST(Events, LiveEventsBeginAndEndWhileThePlayerLooks)
{
    TestPlayer player;
    player.Clock().SetUtcTime(TOWERFALL_ENDS - 90);
    player.StartInMenu();
    OpenLiveEvents(player);
    EXPECT_THAT(TextOfEvent(player, "ID_EVENT_CROWNS", "Timer/Label"), HasSubstr("Starts in"));
    player.Tap("ID_EVENT_TOWERFALL");
    EXPECT_EQ(player.TextOf("TimerHeader"), "Ends in");
    // The event ends 90 seconds after the clock's start, and part of that has passed already, so
    // the limit of 90 is enough.
    player.WaitFor("ID_14_LIVE_EVENT_OVER", 90);
    EXPECT_FALSE(player.Sees("TimerHeader"));

    WaitForNewOffers(player);
    player.PressBack();
    EXPECT_EQ(TextOfEvent(player, "ID_EVENT_TOWERFALL", "Timer/Label"), "Over");
    // Crowns begins when Towerfall ends, so the same midnight turns its timer from the start to
    // the end.
    EXPECT_THAT(TextOfEvent(player, "ID_EVENT_CROWNS", "Timer/Label"), HasSubstr("Ends in"));
    player.Tap("ID_EVENT_CROWNS");
    player.WaitFor("ID_LIVE_EVENT_NO_SCORES");
    player.Picture("live-empty");
}

// Three troubles in turn: requests that fail and are repeated, a slow reply that arrives when
// another event is open, and one that arrives when the window is closed.
TEST(Events, ALiveEventSurvivesFailuresAndLateReplies)
{
    TestPlayer player;
    player.StartInMenu();
    FailOnce(player, "/live-events/get-events");
    OpenLiveEvents(player);
    player.Tap("ID_LIST_RETRY");

    player.Tap("ID_EVENT_HARVEST");
    player.WaitFor(Tzor::Server::SAMPLE_GUILD);
    FailOnce(player, "/live-events/guild-leaderboard");
    player.Tap("Previous/View");
    player.WaitFor("ID_LIST_RETRY");
    // The rows of the current board were visible before, so they have to be cleared when the
    // previous one fails to load.
    EXPECT_FALSE(player.Sees("*EventLeaderboardGuildCell")) << "below the message";
    player.Picture("live-failed");
    player.Tap("ID_LIST_RETRY");
    player.WaitFor("*EventPreviousLeaderboardHeader");
    player.PressBack();
    player.WaitFor("SmallHeader");
    player.PressBack();

    // The first event's list of players arrives after the second event's list of guilds.
    player.Server().SetHostility({.delayMs = 4000});
    player.Tap("ID_EVENT_TOWERFALL");
    player.Wait(0.5);
    EXPECT_FALSE(player.CanTap("*EventLeaderboardGuildCell"));
    // The request for Towerfall is already under way with its delay of 4 seconds. Ending the delay
    // now lets the reply for Harvest overtake it.
    player.Server().SetHostility({});
    player.PressBack();
    player.Tap("ID_EVENT_HARVEST");
    // About 3.5 seconds of the delay are left, so the late reply has arrived by the end of this
    // wait and must not have replaced the guilds with players.
    player.Wait(5);
    EXPECT_TRUE(player.CanTap("*EventLeaderboardGuildCell"));
    EXPECT_FALSE(player.CanTap("*EventLeaderboardPlayerCell"));

    player.Server().SetHostility({.delayMs = 2000});
    player.Tap("Previous/View");
    player.Tap("Header/Close");
    // Longer than the delay of 2 seconds, so the reply comes in while the window is closed. It
    // must neither fail nor bring the window back.
    player.Wait(3);
    EXPECT_FALSE(player.Sees("*EventsMain"));
}

} // namespace Journeys
