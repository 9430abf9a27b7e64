// Leaderboards, leagues and seasons, quests, the daily calendar, mail and news.

#include "../player/Fighter.h"
#include "../player/GuildJourney.h"
#include "EventsJourney.h"
#include "canvas/Canvas.h"
#include "canvas/text/Label.h"
#include "data/notifications/NotificationsManager.h"
#include "model/player/Quest.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "net/services/SessionService.h"
#include "server/sample/SampleWorld.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using testing::HasSubstr;
using testing::Not;
using Tzor::Client::ClientManager;
using Tzor::Client::GiftService;
using Tzor::Server::Account;

// Seconds since 1970, and exactly 17379 * 86400, so this is midnight UTC at the start of 1 August
// 2017. The tests start some seconds before it or come back a minute after it. It must remain both
// the start of a day and the start of a month, because quests, the calendar and the season are all
// expected to change there.
constexpr double FIRST_OF_AUGUST = 1'501'545'600; // the journeys begin on 14 July

} // namespace

// Checks three states of the players' board: the running season, the season before it, and the
// board after the player has climbed. The account is changed on the server while the game runs, so
// the climb becomes visible once the kept board has expired.
TEST(Events, BrowsesTheLeaderboardsAndSeesWhoHasRisen)
{
    TestPlayer player;
    player.StartInMenu();
    player.Tap("Tab_rankings");
    player.Picture("events-rankings", 1);
    player.Tap("Tab_battle");
    player.Tap("LeftButtons/Leaderboards");
    EXPECT_THAT(player.TextOf("OwnRow"), HasSubstr("860"));
    EXPECT_EQ(player.TextOf("CurrentSeason"), "Season 7");
    EXPECT_FALSE(player.Sees("Progress/Arrow"));
    // Kept for the end of the test, where the climb from this place to the first is compared with
    // the number beside the arrow.
    const int rank = std::stoi(player.TextOf("OwnRow/PositionText"));

    player.Tap("SeasonHeader/View");
    // Waiting for a row first gives the next check its meaning: an own row would also be absent
    // from a board that hasn't loaded yet.
    player.WaitFor("*LeaderboardPlayerCell");
    EXPECT_FALSE(player.Sees("OwnRow"));
    player.Picture("events-board-previous");
    player.Tap("BackBar/Back");
    player.Tap("Tabs/Guilds");
    player.WaitFor(Tzor::Server::SAMPLE_GUILD);
    player.Picture("events-board-guilds");

    // 9000 must be more than any other player on the sample board has, since the test expects
    // place 1 below.
    player.EditAccount([](Account& account) { account.stat.Change().trophies = 9000; });
    player.Tap("Tabs/Players");
    player.Wait(1);
    EXPECT_THAT(player.TextOf("OwnRow"), HasSubstr("860")) << "the board is kept for a minute";
    player.Tap("Tabs/Guilds");
    // With the second waited before, more than the board's minute has passed, so returning to the
    // players' tab fetches it anew. The guilds' tab is open meanwhile, so the return is a real
    // change of tab.
    player.Wait(60);
    player.Tap("Tabs/Players");
    player.WaitFor("Progress/Arrow");
    EXPECT_EQ(player.TextOf("OwnRow/PositionText"), "1");
    // The number of places climbed, with the old rank counted as 100 at most. From place 41 to
    // place 1 it's 40; from place 250 it's min(250, 100) - 1 = 99.
    EXPECT_TRUE(player.Sees(std::to_string(std::min(rank, 100) - 1)));
    player.Picture("events-board-players");

    player.Tap("OwnRow");
    player.WaitFor("*PlayerInfo");
}

TEST(Events, BrowsesTheRegionAndTheRainbowRoad)
{
    TestPlayer player({.language = "de", .screen = {420, 980}});
    player.StartInMenu();
    player.Tap("LeftButtons/Leaderboards");
    const int inTheWorld = std::stoi(player.TextOf("OwnRow/PositionText"));

    // Must come before the tap that sends the request. Just the next request to this path fails,
    // so the retry below gets a proper answer.
    FailOnce(player, "/leaderboards/local/user");
    player.Tap("Scopes/Local");
    player.WaitFor("ID_LIST_FAILED");
    player.Picture("events-board-failed");
    player.Tap("ID_LIST_RETRY");
    // The same player has to stand far higher among fewer rivals: with place 300 in the world, the
    // local place must be 149 or better. Equality isn't enough, so a board that ignores the scope
    // fails here.
    EXPECT_LT(std::stoi(player.TextOf("OwnRow/PositionText")), inTheWorld / 2);
    player.Picture("events-board-local");
    player.Tap("Tabs/Guilds");
    player.WaitFor("*LeaderboardGuildCell");

    // The guilds' tab chosen before stays chosen when the scope changes, which is why rows of
    // guilds are awaited without another tap on the tab.
    player.Tap("Scopes/Rainbow");
    player.WaitFor("*LeaderboardGuildCell");
    player.Picture("events-board-rainbow-guilds");
    player.Tap("Tabs/Players");
    EXPECT_EQ(player.TextOf("OwnRow/Info/Trophies"), "21") << "their flawless wins";
    EXPECT_FALSE(player.Sees("SeasonHeader"));
    player.Picture("events-board-rainbow");
}

// One victory has to do two things at once: bring the third win of the quest and lift the player
// from league 3 to league 4. The account is prepared just below both limits, and the menu must
// then show the promotion first and the finished quest after it.
TEST(Events, AWinFinishesAQuestAndRisesALeague)
{
    Fighter player;
    player.EditAccount([](Account& account) {
        account.stat.Change().trophies = 1290;
        // With 3 as the highest league so far, league 4 is reached for the first time, and the
        // test expects the new tower to be presented.
        account.stat.Change().highestLeague = 3;
        // Each call without an argument counts one win, so two calls give the 2/3 that the menu
        // shows below.
        account.questProgress["daily_three_wins"].Add();
        account.questProgress["daily_three_wins"].Add();
    });
    player.StartInMenu();
    EXPECT_EQ(player.TextOf("QuestProgress"), "2/3");
    player.Tap("Bottom/Battle");
    player.Tap("ConfirmButton");
    player.WaitForCards();
    player.AttackUntilTheEnd();
    player.Tap("ContinueButton");

    // Nothing is tapped to open this list: it has to appear by itself after the battle.
    player.WaitFor("*SearchArenaList");
    EXPECT_EQ(Krel::LocalPlayer::Stat().league, 4);
    player.Picture("events-risen", 2);
    player.WaitFor("*NewTower");
    player.Tap("ID_BUTTON_CONTINUE");
    player.Tap("Header/Close");

    // Read after the battle, so that gold won there isn't mistaken for the quest's. If this is
    // 500, the check below needs at least 561.
    const int gold = Krel::LocalPlayer::Stat().softCurrency;
    player.WaitFor("ClaimQuest");
    player.Picture("events-quest-done", 1);
    player.Tap("ClaimQuest");
    TapThroughChest(player);
    EXPECT_GT(Krel::LocalPlayer::Stat().softCurrency, gold + 60);
    EXPECT_EQ(player.TextOf("QuestName"), "Cast 8 spells");
}

// Each round has its own player, who is gone before the next one starts. The language is part of
// the pictures' names, so two devices with the same language would use the same names.
TEST(Events, ShowsTheLadderInEveryLanguage)
{
    for (const PlayerOptions& device : AndOtherLanguages({{.language = "fr"}, {.language = "ru"}})) {
        TestPlayer player(device);
        player.StartInMenu();
        player.Tap("League/Sign");
        player.Picture("events-ladder-" + device.language, 1.5);
        player.Tap("*ArenaListCell/Info");
        player.WaitFor("*ArenaChestWidget");
        player.Picture("events-league-info-" + device.language);
        player.PressBack();
        // The first popup must be gone before the second press, or that press could reach the info
        // page while it's still closing instead of the list beneath it.
        player.WaitUntilGone("*ArenaInfo");
        player.PressBack();
        player.WaitUntilGone("*SearchArenaList");
    }
}

// Opens the list of leagues directly, without winning a battle, and checks when its callback runs.
// Going back during the promotion must lead on to the new tower, and the callback may come after
// the list itself is closed, not before.
TEST(Events, ShowsWhatAPromotionUnlocks)
{
    TestPlayer player({.language = "ru"});
    player.StartInMenu();
    bool closed = false;
    // The callback writes to a local variable by reference, so the popup must not outlive this
    // test's scope with the callback still pending. The wait for it further down sees to that.
    Krel::UI::OpenPopup<Krel::UI::IArenaListPopup>()->Init(1, 2, "", "", true, [&] { closed = true; });
    player.Wait(0.5);
    player.PressBack();
    player.WaitFor("*NewTower");
    // The press has brought up the tower, but the list is still open behind it, so its callback
    // must not have run yet.
    EXPECT_FALSE(closed);
    player.Picture("events-promotion", 1);
    player.Tap("ID_BUTTON_CONTINUE");
    player.Tap("Header/Close");
    player.WaitUntil([&] { return closed; }, "the list's callback");

    Krel::UI::OpenPopup<Krel::UI::IArenaListPopup>()->Init(5, "tier_oak", {});
    player.WaitFor("SeasonReward");
    player.Picture("events-tier", 1);
}

// The player is last seen a minute before the season ends and returns a minute after it. The
// reward must outlast a failed claim, and the trophies must be reset while the old number stays on
// record.
TEST(Events, ASeasonEndsAndItsRewardSurvivesAFailedClaim)
{
    TestPlayer player;
    player.Clock().SetUtcTime(FIRST_OF_AUGUST - 60);
    player.StartInMenu();
    player.EditAccount([](Account& account) { account.stat.Change().trophies = 3100; });
    ComeBackAt(player, FIRST_OF_AUGUST + 60);
    EXPECT_EQ(player.TextOf("TierText"), "Golden Oak");
    player.Picture("events-season");

    FailOnce(player, "/gifts/claim");
    player.Tap("Buttons/Claim");
    // Gives the failed reply time to arrive, so that the second tap is a new attempt and not part
    // of the first.
    player.Wait(1);
    player.Tap("Buttons/Claim");
    TapThroughChest(player);
    // The new season starts with 2600 of the 3100 trophies. The 3100 must still be found in the
    // account as the last season's result, which the next check reads on the server.
    EXPECT_EQ(Krel::LocalPlayer::Stat().trophies, 2600);
    player.EditAccount([](Account& account) {
        // The successful claim has to remove the season's letter from the account, or the same
        // reward could be claimed again.
        EXPECT_EQ(std::ranges::count(account.gifts, "pvp_seasons", &Tzor::Client::Model::Gift::type), 0);
        EXPECT_EQ(account.pvp.lastSeasonTrophies, 3100);
    });

    // The daily reward comes up once the season's results are done, and has to be dismissed before
    // the news can be reached.
    player.WaitFor("ClaimRewardGroup");
    player.Wait(1);
    player.PressBack();
    player.WaitFor("ID_NEWS_SEASON"); // news that came a minute after the last visit
    player.Tap("*MOTDNewsCell");
    player.Picture("events-article-season", 1);
}

// Follows one quest from 1/3 to its claim while the game is running. The server's account is
// changed and the client is told by a pushed message; after the claim the next quest takes the
// place, and a repeated message must not disturb it.
TEST(Events, AQuestGrowsIsClaimedAndGivesWayToTheNext)
{
    TestPlayer player;
    player.EditAccount([](Account& account) { account.questProgress["daily_three_wins"].Add(); });
    player.StartInMenu();
    EXPECT_EQ(player.TextOf("QuestProgress"), "1/3");
    player.Tap("QuestIcon");
    player.Picture("events-quest");
    player.TapAt({12, 480});

    // The account and the message below have to agree on 3 of 3: the message makes the client
    // offer the claim, and the server's own count has to allow it.
    player.EditAccount([](Account& account) { account.questProgress["daily_three_wins"].count = 3; });
    const Tzor::Client::Model::Quest log{.achievements = {{"daily_three_wins", true, 3, 3}}};
    player.Server().Push("achievementUpdate",
                         Json::Write(Tzor::Client::Model::AchievementsQuestsResponse{.quests = {log}}));
    player.Wait(0.5);
    // Half a second after the message the badge is already there, but the button waits for the
    // stars to arrive. The two seconds before the picture give them that time.
    EXPECT_FALSE(player.Sees("ClaimQuest")) << "the stars come first";
    EXPECT_TRUE(player.Sees("Tab_battle/Notification/Count/Badge"));
    player.Picture("events-quest-claimable", 2);
    player.Tap("ClaimQuest");
    TapThroughChest(player);
    EXPECT_EQ(player.TextOf("QuestName"), "Cast 8 spells");
    player.Server().Push("achievementReceived", {{"items", {{{"id", "daily_three_wins"}}}}}); // a late repetition
    player.Wait(0.5);
    // The quest has been claimed already, so the late message must not bring the badge back.
    EXPECT_FALSE(player.Sees("Tab_battle/Notification/Count/Badge"));
}

TEST(Events, AnAchievementIsClaimedBeforeTheDaysQuests)
{
    TestPlayer player;
    // Takes the achievement off the list of claimed ones. The sample player has already earned it,
    // so it's open to claim as soon as the menu appears.
    player.EditAccount([](Account& account) { std::erase(account.claimedAchievements, "first_win"); });
    player.StartInMenu();
    player.WaitFor("ClaimQuest");
    EXPECT_EQ(player.TextOf("QuestName"), "First Blossom");
    EXPECT_TRUE(player.Sees("Tab_battle/Notification/Count/Badge"));
    player.Picture("events-achievement", 1);
    player.Tap("ClaimQuest");
    TapThroughChest(player);
    EXPECT_EQ(player.TextOf("QuestName"), "Win 3 battles");
    // The badge stands for something to claim. The quest that follows isn't finished, so the badge
    // has to go with the achievement.
    EXPECT_FALSE(player.Sees("Tab_battle/Notification/Count/Badge"));
}

// The client starts with a finished quest, then the server forgets the progress without the client
// knowing. The claim is refused, and after the message the menu must show the server's state, 0/3,
// instead of offering the same claim again.
TEST(Events, AQuestThatCantBeClaimedAnyMoreGivesWayToTheDays)
{
    TestPlayer player;
    player.EditAccount([](Account& account) { account.questProgress["daily_three_wins"].Add(3); });
    player.StartInMenu();
    player.EditAccount([](Account& account) { account.questProgress.clear(); });
    // No failure is ordered here as FailOnce would do: the refusal comes from the server's own
    // rules, and the test just has to allow it.
    player.AllowError("/achievements/claim");
    player.Tap("ClaimQuest");
    player.Tap("ID_BUTTON_CONTINUE");
    EXPECT_EQ(player.TextOf("QuestProgress"), "0/3");
}

TEST(Events, AtMidnightTheRewardOfAFinishedQuestGoesIntoTheMailbox)
{
    TestPlayer player;
    // This is 23:59:40 on 30 July, so the midnight that passes leads to 31 July. A day later the
    // season would end as well, and its letter would lie in the same mailbox.
    player.Clock().SetUtcTime(FIRST_OF_AUGUST - 86400 - 20);
    player.EditAccount([](Account& account) { account.questProgress["daily_three_wins"].Add(3); });
    player.StartInMenu();
    player.WaitFor("ClaimQuest");
    // The finished quest is left unclaimed until midnight replaces it. Its reward must not be
    // lost, and is looked for in the mailbox below.
    player.WaitFor("0/3");
    WaitForNewOffers(player);
    const int gold = Krel::LocalPlayer::Stat().softCurrency;
    player.Tap("LeftButtons/News");
    player.Tap("Tabs/Tab2");
    player.Picture("events-inbox-quest");
    player.Tap("ID_QUEST_GIFT_SUBJECT");
    player.Picture("events-letter-quest");
    player.Tap("Letter/Claim");
    TapThroughChest(player);
    player.WaitUntilGone("Letter");
    EXPECT_GE(Krel::LocalPlayer::Stat().softCurrency, gold + 60);
}

// Midnight passes while the menu is open, and nobody restarts the game. The quests, the badge of
// the calendar, the season's letter and the season's name all have to change by themselves.
TEST(Events, ANewDayAndANewSeasonAreThereAtMidnight)
{
    TestPlayer player;
    // The checks of the old day have to be done within these 20 seconds, since the clock runs on
    // during the journey.
    player.Clock().SetUtcTime(FIRST_OF_AUGUST - 20);
    player.EditAccount([](Account& account) {
        account.questProgress["daily_three_wins"].Add(2);
        // 23:59:00 on 31 July. The reward of that day counts as claimed, so no badge may be shown
        // yet, and a minute later the new day makes one available.
        account.user.Change().lastLoginRewardClaimed = static_cast<int>(FIRST_OF_AUGUST) - 60;
        account.user.Change().monthlyLogins = 1;
    });
    player.StartInMenu();
    EXPECT_EQ(player.TextOf("QuestProgress"), "2/3");
    EXPECT_FALSE(player.Sees("DailyLogin/Count/Badge"));
    player.WaitFor("0/3");
    player.WaitFor("DailyLogin/Count/Badge");
    // New letters come first in the list, so the season's letter is looked for at its front. The
    // list must not be empty here, and the sample player's welcome letter sees to that.
    player.WaitUntil([] { return ClientManager::Instance().Get<GiftService>().Gifts()[0].type == "pvp_seasons"; },
                     "the season's letter");
    WaitForNewOffers(player);
    player.Tap("LeftButtons/Leaderboards");
    EXPECT_EQ(player.TextOf("CurrentSeason"), "Season 8");
    EXPECT_FALSE(player.Sees("ID_SEASON_OVER"));
}

TEST(Events, OpenLeaderboardsFollowTheNewSeason)
{
    TestPlayer player;
    player.Clock().SetUtcTime(FIRST_OF_AUGUST - 20);
    player.EditAccount([](Account& account) { account.stat.Change().trophies = 9000; });
    player.StartInMenu();
    player.Tap("LeftButtons/Leaderboards");
    // Before midnight the header still names the winner of the season before, so the player's 9000
    // must not appear there. It's the counterpart to the wait for 9000 below.
    EXPECT_THAT(player.TextOf("SeasonHeader/Top1"), Not(HasSubstr("9000")));
    player.Tap("Tabs/Guilds"); // the countdown on the players' tab would close all popups
    player.WaitUntil([] { return ClientManager::Instance().Get<GiftService>().Gifts()[0].type == "pvp_seasons"; },
                     "the season's letter");
    WaitForNewOffers(player);
    player.Tap("Tabs/Players");
    player.WaitFor("Season 8");
    // Reads the text again and again instead of waiting for the label, which was there with the
    // old winner before and would satisfy such a wait at once.
    player.WaitUntil([&] { return player.TextOf("SeasonHeader/Top1").find("9000") != std::string::npos; },
                     "the winner");
    EXPECT_THAT(player.TextOf("OwnRow"), Not(HasSubstr("9000"))) << "trophies above a league's limit are gone";
}

TEST(Events, TheNewDaysQuestsComeAlsoIfMidnightPassesDuringABattle)
{
    Fighter player({.seconds = 30, .overtime = 1});
    // 23:59:30 on 30 July, and the battle lasts 30 seconds at least, so it can't be over before
    // midnight. Again it's the midnight before the season's end, so no results of a season get in
    // the way.
    player.Clock().SetUtcTime(FIRST_OF_AUGUST - 86400 - 30);
    player.EditAccount([](Account& account) {
        // With both quests claimed, the menu has nothing left but the countdown to the next ones,
        // which is awaited below. The 0/3 after the battle can therefore come from the new day
        // alone.
        for (const char* quest : {"daily_three_wins", "daily_play_spells"})
            account.questClaims[quest].Add();
    });
    player.StartInMenu();
    player.WaitFor("ID_GLOBAL_NEXT_QUEST_IN");
    player.Search();
    player.WaitForCards();
    player.WaitFor("ContinueButton", 90);
    player.Tap("ContinueButton");
    player.WaitFor("0/3");
}

TEST(Events, ClaimsADailyRewardOnTwoDaysAndAfterAFullMonth)
{
    // Claims the reward of the given day and leaves time for it to fly in. The calendar can't be
    // closed during that flight, as the second day shows.
    const auto claim = [](TestPlayer& player, const char* day) {
        player.Tap(day);
        player.WaitFor("NextRewardTimer");
        player.Wait(3);
    };
    TestPlayer player;
    player.Start();
    player.WaitFor("ClaimRewardGroup");
    const int gold = Krel::LocalPlayer::Stat().softCurrency;
    claim(player, "Day 1");
    // Exactly one day later is the next day by UTC, whatever the hour, so the second reward is
    // due.
    ComeBackAt(player, player.Clock().UtcTime() + 86400);
    player.WaitFor("ClaimRewardGroup");
    player.Picture("events-calendar");
    // The place is noted before the claim so that the raw tap can hit it immediately afterwards,
    // while the calendar still has to refuse to close.
    const glm::vec2 close = player.PlaceOf("Close");
    player.Tap("Day 2");
    player.WaitFor("NextRewardTimer");
    player.TapAt(close);
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("NextRewardTimer")) << "the reward is still flying in";
    player.Tap("Close");
    player.WaitUntilGone("NextRewardTimer");
    EXPECT_EQ(Krel::LocalPlayer::Stat().softCurrency, gold + 35 + 40);
    player.Wait(5);
    // The bar shows its own number, which runs behind the player's real gold while coins arrive.
    // After the wait both have to be the same: 35 from the first day and 40 from the second.
    EXPECT_EQ(Krel::UI::GlobalHudController::TopBar()->ShownStats().softCurrency, gold + 35 + 40);

    // Six rewards claimed make the next one Day 7, which holds a chest, without playing through
    // the days between.
    player.EditAccount([](Account& account) { account.user.Change().monthlyLogins = 6; });
    ComeBackAt(player, player.Clock().UtcTime() + 86400);
    player.Tap("Day 7");
    TapThroughChest(player);
    player.WaitFor("NextRewardTimer");

    player.EditAccount([](Account& account) {
        // All 28 days are claimed, and the return falls in a new month. The count has to start
        // again, so the claim gives 1 and not 29.
        account.user.Change().monthlyLogins = 28;
        account.stat.Change().pvpSeason = 0; // so that no season's results pop up
    });
    ComeBackAt(player, FIRST_OF_AUGUST + 60);
    claim(player, "Day 1");
    EXPECT_EQ(Krel::LocalPlayer::User().monthlyLogins, 1);
}

// The calendar is opened in the last seconds of July and offers Day 7. Midnight passes while it's
// open, so a tap on that day must not claim it: the calendar has to turn to Day 1 of August.
TEST(Events, ADailyRewardIsTheNewMonthsFirstIfTheOldOneEndsUnderThePlayersEyes)
{
    TestPlayer player;
    player.Clock().SetUtcTime(FIRST_OF_AUGUST - 40);
    player.EditAccount([](Account& account) {
        account.user.Change().monthlyLogins = 6;
        // 23:59:20 on 30 July, a day before the clock's time. The reward of 31 July is therefore
        // still open, and with 6 claimed it's Day 7.
        account.user.Change().lastLoginRewardClaimed = static_cast<int>(FIRST_OF_AUGUST) - 86400 - 40;
    });
    player.Start();
    player.WaitFor("ClaimRewardGroup");
    // The clock stood 40 seconds before midnight at the start, and some time has passed since, so
    // this wait surely crosses it.
    player.Wait(40);
    player.Tap("Day 7");
    player.Tap("Day 1");
    player.WaitFor("NextRewardTimer");
    EXPECT_EQ(Krel::LocalPlayer::User().monthlyLogins, 1);
}

TEST(Events, ADailyRewardThatWasClaimedOnAnotherDeviceIsRefused)
{
    TestPlayer player;
    player.Start();
    player.WaitFor("ClaimRewardGroup");
    player.EditAccount([&](Account& account) {
        // Changed silently, so that the client isn't told and goes on offering Day 1. With a
        // normal change there would be nothing left to refuse.
        Tzor::Client::Model::User& user = account.user.ChangeSilently();
        user.lastLoginRewardClaimed = static_cast<int>(player.Clock().UtcTime());
        ++user.monthlyLogins;
    });
    ClientManager::Instance().Get<Tzor::Client::SessionService>().HeartbeatCall(); // its reply omits the claim
    player.Wait(0.5);
    player.Tap("Day 1");
    player.WaitFor("ID_ALREADY_CLAIMED");
    // After the refusal the calendar must show the time to the next reward, as it does after a
    // claim of its own.
    player.WaitFor("NextRewardTimer");
}

TEST(Events, ReadsAndClaimsMailAndJoinsAGuild)
{
    TestPlayer player;
    Tzor::Client::Model::GiftMessagePayload guild{.guildName = Tzor::Server::SAMPLE_GUILD};
    // The invitation has to carry the guild's real id and icon, or accepting it couldn't lead to
    // the guild. Both are taken from the server's record, found by the name.
    player.Server().EditGuild(guild.guildName, [&](const auto& record) {
        guild.guildId = *record.guild.id;
        guild.guildIcon = record.guild.icon;
    });
    player.EditAccount([&](Account& account) {
        const int64_t sent = account.gifts.front().timeStamp;
        account.gifts.front().items.push_back({"card_thornguard", 5});
        account.gifts.push_back({.uid = "2",
                                 .subject = "ID_GUILD_GIFT_SUBJECT",
                                 .from = "Ashfoot",
                                 .message = "ID_GUILD_GIFT_MESSAGE",
                                 .productId = "star_chest_2",
                                 .timeStamp = sent});
        account.gifts.push_back(
            {.uid = "1", .from = "Mossfoot", .timeStamp = sent, .type = "guild_invite", .payload = guild});
    });
    player.StartInMenu();
    const int gold = Krel::LocalPlayer::Stat().softCurrency;
    player.Tap("LeftButtons/News");
    player.Tap("Tabs/Tab2");
    player.Picture("events-inbox");
    player.Tap("ID_GIFT_WELCOME_SUBJECT");
    player.Picture("events-letter");
    FailOnce(player, "/gifts/claim");
    player.Tap("Letter/Claim");
    player.Wait(1);
    player.Tap("Letter/Claim");
    player.WaitUntilGone("Letter");
    // Exactly 100 more: the failed attempt must neither give gold nor make the second one count
    // twice.
    EXPECT_EQ(Krel::LocalPlayer::Stat().softCurrency, gold + 100);
    player.Tap("ID_GUILD_GIFT_SUBJECT");
    player.Picture("events-letter-chest");
    player.Tap("*RewardProduct");
    player.WaitFor("*ChestContentsTooltip");
    player.TapAt({225, 900});
    player.WaitUntilGone("*ChestContentsTooltip");
    player.Tap("Letter/Claim");
    TapThroughChest(player);
    // The invitation is the last letter left, and its answers are tapped without opening it from
    // the list first.
    player.Tap("Answers/Accept");
    player.WaitFor("NoMail");
    EXPECT_EQ(Krel::LocalPlayer::Stat().guildName, guild.guildName);
}

// Covers the order of letters and what happens to one that is open when it's claimed elsewhere. A
// guild's letter is posted while the inbox is open; it has to be unread, lie above the older one
// and stay there after reopening.
TEST(Events, NewMailIsAnnouncedAtOnceAndLiesOnTop)
{
    using Tzor::Events::NotificationType;
    GuildPlayer player;
    const auto leader = player.Meet("Bramble", GuildPlayer::Rank::CO_LEADER);
    player.Enlist();
    player.StartInMenu();
    player.Tap("LeftButtons/News");
    player.Tap("Tabs/Tab2");
    player.Tap("ID_GIFT_WELCOME_SUBJECT");
    player.Tap("Letter/Back");
    // Looks at the first letter anew at each call. At first that's the welcome letter, already
    // read; once the guild's letter has arrived in front of it, the same question is about the new
    // one.
    const auto unread = [] {
        return Tzor::Events::NotificationsManager::Instance().IsUnread(
            NotificationType::MAIL, ClientManager::Instance().Get<GiftService>().Gifts()[0].uid);
    };
    EXPECT_FALSE(unread());
    // Makes the guild's letter a minute younger than anything in the inbox, so that the order by
    // time is clear.
    player.Clock().Advance(60);
    leader->Post("/guild/send-inbox-mail", {{"message", "Tonight at nine"}});
    player.WaitUntil(unread, "the announcement", 5);
    player.Picture("events-inbox-new");
    // The y axis points upwards, so the greater value is the letter that lies higher.
    EXPECT_GT(player.PlaceOf(Tzor::Server::SAMPLE_GUILD).y, player.PlaceOf("ID_GIFT_WELCOME_SUBJECT").y);

    // The letters must keep their order when the inbox is opened again.
    player.PressBack();
    player.Wait(1);
    player.Tap("LeftButtons/News");
    player.Tap("Tabs/Tab2");
    EXPECT_GT(player.PlaceOf(Tzor::Server::SAMPLE_GUILD).y, player.PlaceOf("ID_GIFT_WELCOME_SUBJECT").y);

    player.Tap("ID_GIFT_WELCOME_SUBJECT");
    // The last entry is the oldest letter, here the welcome letter just opened. Its uid has to
    // match, or the push would claim another letter and leave this one open.
    const std::string opened = ClientManager::Instance().Get<GiftService>().Gifts().back().uid;
    player.Server().Push("giftClaimed", {{"gift_uid", boost::json::array{opened}}}); // as if claimed on another device
    player.WaitUntilGone("Letter");
    EXPECT_FALSE(player.Sees("ID_GIFT_WELCOME_SUBJECT"));
}

TEST(Events, PagesThroughTheNewsAndFollowsALink)
{
    TestPlayer player;
    player.StartInMenu();
    player.Tap("LeftButtons/News");
    player.Picture("events-news", 1);
    // Nothing is tapped between these pictures: the slides have to move from one to the next
    // during the waits.
    player.Wait(6);
    player.Picture("events-news-welcome");
    player.Wait(7);
    EXPECT_TRUE(player.CanTap("ID_NEWS_TO_STORE")) << "the slides turn by themselves";
    player.Picture("events-news-offer");

    player.Tap("ID_NEWS_WELCOME");
    player.Picture("events-article");
    player.Tap("Article/Next");
    EXPECT_EQ(player.TextOf("Headline"), "Better together") << "the offer between them is a link, and no article";
    player.Picture("events-article-guilds");
    player.Tap("Article/Next"); // to the article about the season
    player.Tap("ID_LEADERBOARDS_TITLE");
    player.WaitFor("OwnRow");
}

TEST(Events, LinksInArticlesAndInTheGamesLettersAreFollowed)
{
    TestPlayer player;
    player.EditAccount([](Account& account) {
        const int64_t sent = account.gifts.front().timeStamp;
        account.gifts = {{.uid = "1", .subject = "Growth", .message = "ID_GUILD_LEVEL_GIFT_MESSAGE", .timeStamp = sent},
                         {.uid = "2",
                          .subject = "Gold!",
                          .from = "Mossfoot",
                          .message = "<link=\"https://example.org\">Free gold</link>",
                          .timeStamp = sent}};
    });
    // Finds a point of the label that lies on a link by trying a grid of 4 pixels, from the top
    // row down and from left to right. The first hit is returned, or nothing if the text holds no
    // link. The label's rectangle is converted to pixels first, as LinkAt and the later tap both
    // use them.
    const auto linkIn = [&](std::string_view text) {
        auto& label = *player.WaitFor(text).Get<Engine::Label>();
        const Engine::Rect pixels = Krel::UI::WindowsManager::Instance()->UICanvas()->VisiblePixels(label.GetRect());
        for (float y = pixels.Max().y; y > pixels.y; y -= 4)
            for (float x = pixels.x; x < pixels.Max().x; x += 4)
                if (label.LinkAt({x, y}))
                    return std::optional(glm::vec2(x, y));
        // The type is written out because both returns of the lambda must have the same one.
        return std::optional<glm::vec2>();
    };
    // Without a link, value() throws and the test fails. Afterwards the news window is open again,
    // so the next step can start from there.
    const auto follow = [&](std::string_view text) {
        player.TapAt(linkIn(text).value());
        player.WaitUntil([&] { return player.CanTap("ID_GUILD_TAB_SEARCH"); }, "the page of guilds");
        player.Tap("Tab_battle");
        player.Wait(1);
        player.Tap("LeftButtons/News");
    };
    player.StartInMenu();
    player.Tap("LeftButtons/News");
    player.Tap("ID_NEWS_WELCOME");
    player.Tap("Article/Next");
    player.Picture("events-article-link");
    follow("Sheet/Message");

    player.Tap("Tabs/Tab2");
    player.Tap("Gold!");
    // The sender wrote the markup of a link into the message, but no point of the shown text may
    // react to it.
    EXPECT_FALSE(linkIn("Message")) << "a player's words are never a link";
    player.Tap("Letter/Back");
    player.Tap("Growth");
    player.Picture("events-letter-link");
    follow("Message");
}

} // namespace Journeys
