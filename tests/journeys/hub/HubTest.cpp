// The hub's frame and its battle page.

#include "../player/Provided.h"
#include "../player/TestPlayer.h"
#include "data/notifications/NotificationsManager.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsManager.h"
#include "modes/GameModeManager.h"
#include "net/client/ClientManager.h"
#include "server/Calendar.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "ui/common/hub/DeepLinksManager.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/hub/battle/PreBattleScreenController.h"
#include "ui/hub/frame/MainHubController.h"
#include "ui/hub/messaging/MessagingPopupController.h"
#include "ui/hub/rating/RateMyAppUtil.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using Krel::UI::HubScreens;

// Works only while the menu is loaded, since the result of the search is dereferenced unchecked. A
// hub of some other class would end in std::bad_cast instead of a null pointer.
Krel::UI::MainHubController& TheHub()
{
    return dynamic_cast<Krel::UI::MainHubController&>(*Krel::UI::IMainHub::Find());
}

// Counts the popup layer alone, so a callout, a tooltip or a dialogue on another layer doesn't
// make the hub look covered.
int OpenHubPopups()
{
    return Krel::UI::WindowsManager::GetWindowCountForLayer(Krel::UI::UILayer::POPUP);
}

// Enters the menu, as the game does after a battle.
void ReturnToTheHub(TestPlayer& player, Krel::MenuConfig config)
{
    Tzor::Trevane::GameModeManager::Instance().SetMode(Tzor::Trevane::GameModeType::KrelMenuMode,
                                                       std::make_shared<Krel::MenuConfig>(config), {}, true);
    // The callers are usually in the menu already. Without this pause the wait below could be
    // satisfied by the menu that is just being left.
    player.Wait(0.1);
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
}

// Chooses the tab first, because its word has to fit the doorway that opens around it. The width
// counts as drawn, with both scales: a word of 80 units at 0.9 and 1.1 takes 79.2, so its doorway
// must be wider than 82.2 to leave the margin of 3.
void ExpectWordWithinDoorway(TestPlayer& player, const std::string& button)
{
    player.Tap(button);
    player.Wait(0.5);
    auto& label = *player.WaitFor(button + "/Label").Get<Engine::Label>();
    const auto& doorway = Engine::RectTransform::Of(player.WaitFor(button + "/Doorway"));
    EXPECT_TRUE(label.Fits()) << label.Text();
    EXPECT_LT(label.PreferredWidth() * label.Arranged().Scale() * label.Object().Scale().x, doorway.Size().x - 3)
        << label.Text();
}

// Listens to the selection event of every page and writes down the names in the order in which
// they come. A test can so see surplus events as well as missing ones.
struct PageChanges : Engine::Tracked
{
    std::vector<std::string> heard;
    PageChanges()
    {
        // The listener keeps its own copy of the page's name, because the loop variable is gone
        // long before an event arrives.
        for (const std::string page : {"rewards", "loadout", "battle", "chat", "rankings"})
            Tzor::Trevane::GameEventsManager::Instance().RegisterListener(
                "hub_tab_selected_" + page, Engine::Listener<>(this, [this, page] { heard.push_back(page); }));
    }
};

} // namespace

// Goes through the pages by tap, by swipe and by the plus button, and compares the events heard
// with the pages shown.
TEST(Hub, ShowsThePlayerAndLeadsToEveryPage)
{
    TestPlayer player;
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    player.EditAccount([](auto& account) {
        for (const char* chest : {"pvp_chest_bark_3", "pvp_chest_amber_3", "pvp_chest_moon_3"})
            account.inventory.Change().recipes.push_back({.id = chest, .quantity = 1});
    });
    // Has to listen before the start, or the event for the page that the hub opens with would be
    // missed.
    const PageChanges changes;
    player.StartInMenu();
    player.Picture("hub", 6);
    EXPECT_EQ(player.TextOf("Panels/Player"), fmt::format("Fernwhistle {}", Tzor::Server::SAMPLE_GUILD));
    EXPECT_EQ(player.TextOf("GlobalTopBar/Bar/SoftCurrency"), "24800");
    EXPECT_EQ(player.TextOf("TrophyBar"), "860 / 1300");
    EXPECT_THAT(changes.heard, testing::ElementsAre("battle"));
    EXPECT_TRUE(player.Sees("Tab_rewards/Highlight")) << "a special offer is new";
    EXPECT_TRUE(player.Sees("ID_STORE_TOOLTIP_SPECIAL_OFFER"));

    // This page is already open, so the tap must not cause an event. The list below has one
    // "battle" from the start and another from the return from the cards.
    player.Tap("Tab_battle");
    player.Tap("Tab_loadout");
    player.Wait(1);
    player.Tap("Tab_battle");
    player.Wait(1);
    // A swipe to the left brings in the page on the right, which is the chat when coming from the
    // battle page.
    player.Drag("Extras/Chat", {-230, 0});
    player.Wait(1);
    EXPECT_THAT(changes.heard, testing::ElementsAre("battle", "loadout", "battle", "chat"));
    EXPECT_TRUE(player.Sees("Tab_chat/Doorway/Arch"));
    EXPECT_FALSE(player.Sees("Tab_battle/Doorway/Arch"));
    EXPECT_FALSE(player.Sees("ID_STORE_TOOLTIP_SPECIAL_OFFER")) << "it would cover the chat's input field";

    player.Tap("SoftCurrency/Plus");
    player.Wait(1);
    EXPECT_EQ(TheHub().GetCurrentTabType(), HubScreens::REWARDS);
    EXPECT_TRUE(player.Sees("ID_STORE_TOOLTIP_SPECIAL_OFFER"));
    // Arriving by way of the plus button has left the tooltip standing. It takes a tap on the tab
    // itself to put away both the tooltip and the highlight.
    player.Tap("Tab_rewards");
    EXPECT_FALSE(player.Sees("ID_STORE_TOOLTIP_SPECIAL_OFFER"));
    EXPECT_FALSE(player.Sees("Tab_rewards/Highlight"));
}

// Starts a new player for each device and fills the account with long values before the start:
// twelve wide letters, as many as a name may have, and currencies of seven and six digits.
TEST(Hub, FitsEveryShapeAndLanguageWithTheLargestNumbers)
{
    for (const PlayerOptions& device :
         AndOtherLanguages({{.language = "ru", .screen = {450, 1050}}, {.language = "de", .screen = {720, 960}}})) {
        TestPlayer player(device);
        player.EditAccount([](auto& account) {
            account.user.Change().nickname = "WWWWWWWWWWWW";
            auto& stat = account.stat.Change();
            stat.softCurrency = 9999999;
            stat.premiumCurrency = 999999;
            stat.level = 13;
            stat.trophies = 3700;
            stat.league = 5;
            for (const char* chest : {"pvp_chest_bark_0", "pvp_chest_amber_quick_1", "pvp_chest_bark_tutorial"})
                account.inventory.Change().recipes.push_back({.id = chest, .quantity = 1});
        });
        player.StartInMenu();
        player.Picture(fmt::format("hub-{}", device.language));
        EXPECT_TRUE(player.CanTap("Bottom/Battle"));
        EXPECT_TRUE(player.Sees("TierIcon"));
        player.Tap("RightButtons/Settings");
        player.Picture(fmt::format("hub-settings-{}", device.language));
        player.PressBack();
        player.Tap("Panels/Player");
        player.WaitFor("PlayerName");
        player.Picture(fmt::format("hub-profile-{}", device.language));
        player.PressBack();
        // The battle tab comes last because the hub opens with that page. In this order each tap
        // really changes the page, so each word is measured in a doorway that has just opened.
        for (const char* button : {"Tab_rewards", "Tab_loadout", "Tab_chat", "Tab_rankings", "Tab_battle"})
            ExpectWordWithinDoorway(player, button);
    }
}

// Starts with a beginner, for whom several pages are covered, and raises the league in two steps.
// League 1 must uncover the store and the chat but not the rankings, which wait for league 2.
TEST(Hub, CoversPagesUntilWhatTheyNameIsReached)
{
    TestPlayer player;
    player.EditAccount([](auto& account) {
        account.stat.Change().level = 1;
        account.stat.Change().league = 0;
        account.stat.Change().totalWins = 1;
    });
    player.StartInMenu();
    player.Picture("hub-first-battles", 1.5);
    EXPECT_THAT(player.TextOf("WinsBar"), testing::StartsWith("1/"));
    player.Tap("TutorialWins");
    player.WaitFor("ID_HUB_FIRST_BATTLES_TOOLTIP");
    player.Picture("hub-first-battles-why");
    player.Tap("TutorialWins");
    // The plus would lead to the store, which is still covered, so it is hidden until the store
    // opens.
    EXPECT_FALSE(player.Sees("SoftCurrency/Plus"));
    player.Tap("Tab_chat");
    player.Wait(1);
    EXPECT_EQ(player.TextOf("Goal"), "Opens at league 1");
    player.Tap("Tab_rewards");
    player.Picture("hub-locked", 1);
    EXPECT_EQ(player.TextOf("Goal"), "Opens at league 1");
    auto& badges = Tzor::Events::NotificationsManager::Instance();
    // The notification is stored although its page is covered, and only its badge is held back. It
    // has to turn up by itself once the page is open.
    badges.StoreNewNotification(Tzor::Events::NotificationType::STORE, "offer");
    EXPECT_FALSE(player.Sees("Tab_rewards/Notification/Count/Badge"));

    // The league is written straight into the session without telling anybody. The hub is expected
    // to look at it again when the level-up has been closed, which is why one is queued here.
    Tzor::Client::ClientManager::Instance().Session().stat->league = 1;
    Krel::UI::GlobalHudController::Find()->AddLevelUpConfig({1, 2});
    player.Wait(1.5);
    player.Tap("Column/Continue");
    player.WaitUntilGone("Column/Continue");
    player.Picture("hub-unlocked");
    EXPECT_FALSE(player.Sees("Goal"));
    EXPECT_TRUE(player.Sees("SoftCurrency/Plus"));
    EXPECT_TRUE(player.Sees("Tab_rewards/Notification/Count/Badge"));
    EXPECT_NE(player.TextOf("*MainHubTab_rewards"), "");

    player.Tap("Tab_rankings");
    player.Picture("hub-locked-tournaments", 1);
    EXPECT_EQ(player.TextOf("Goal"), "Opens at league 2");
    Tzor::Client::ClientManager::Instance().Session().stat->league = 2;
    // No level-up follows this change, so the test itself asks the hub to compare the pages with
    // the new league.
    TheHub().SetTabLockedStates();
    player.Wait(0.2);
    EXPECT_FALSE(player.Sees("Goal"));
}

// Follows a row of links with a popup open and checks for each which page is shown and whether the
// popup has gone. A known link closes popups, an unknown one changes nothing.
TEST(Hub, FollowsLinksThatItKnowsAndNoOthers)
{
    const Provided<Engine::Shell, NotingShell> shell;
    TestPlayer player;
    player.StartInMenu();

    struct Case
    {
        const char* link;
        HubScreens page;
        bool closesPopups;
    };
    // The rows build on each other, since a link that leads nowhere leaves the page of the row
    // before. The two incomplete store links therefore expect the battle page, and the four after
    // the complete one expect the store. "Main" with a capital letter counts as unknown.
    for (const Case& each : std::vector<Case>{{"vortiglade://main/and/more", HubScreens::BATTLE, true},
                                              {"vortiglade://store/", HubScreens::BATTLE, true},
                                              {"vortiglade://store/none", HubScreens::BATTLE, true},
                                              {"vortiglade://store/hardcurrency", HubScreens::REWARDS, true},
                                              {"vortiglade://Main", HubScreens::REWARDS, false},
                                              {"vortiglade://", HubScreens::REWARDS, false},
                                              {"file:///etc/passwd", HubScreens::REWARDS, false},
                                              {"https://example.org/", HubScreens::REWARDS, false},
                                              {"vortiglade://tournaments", HubScreens::RANKINGS, true}}) {
        // A link that isn't followed leaves the popup open for the next row, so a new one is
        // needed only after a link that has closed it.
        if (OpenHubPopups() == 0)
            Krel::UI::OpenPopup("Krel/2.0_MainHub/8.0_Settings");
        player.Wait(0.4);
        Krel::DeepLinksManager::GoTo(each.link);
        player.Wait(1);
        EXPECT_EQ(TheHub().GetCurrentTabType(), each.page) << each.link;
        EXPECT_EQ(OpenHubPopups() == 0, each.closesPopups) << each.link;
    }
    // The list must match exactly: the web address goes to the shell, while the file address and
    // the game's own links must not reach it.
    EXPECT_THAT(shell->shown, testing::ElementsAre("https://example.org/"));

    shell->hasBrowser = false;
    Krel::DeepLinksManager::GoTo("https://example.org/");
    player.WaitFor("ID_HUB_LINK_UNAVAILABLE");

    // A click on a link in a text calls OpenUrl.
    Tzor::Client::Neighbour<Tzor::Client::IClientDisplay>().OpenUrl("vortiglade://loadout");
    player.WaitUntil([&] { return player.CanTap("Tabs/Tab1"); }, "the page of cards");
}

// Returns to the hub several times with the same drops and an older snapshot of the statistics.
// The gold is already in the account, so the drops merely decide what is held back and flown in.
TEST(Hub, PresentsTheGoldAndTheLeagueOfABattleOnce)
{
    using Tzor::Events::NotificationType;
    TestPlayer player;
    player.StartInMenu();
    // This is the state from before the battle. Setting its league back to 1 makes the present
    // league look newly reached, and so brings up the ladder and its new tower.
    auto& before = *Tzor::Client::ClientManager::Instance().Session().previousStat;
    before.league = before.highestLeague = 1;
    const std::vector<Tzor::Client::Gamedata::Consumable> drops{
        {.type = Tzor::Client::Consumables::Types::SOFT_CURRENCY, .quantity = 30}};

    ReturnToTheHub(player, {.HubScreen = HubScreens::LOADOUT, .BattleDrops = drops});
    EXPECT_EQ(player.TextOf("GlobalTopBar/Bar/SoftCurrency"), "24800") << "they fly in on the battle page only";

    ReturnToTheHub(player, {.BattleDrops = drops});
    // The bar starts at 24800 - 30 = 24770 and counts up to the true amount as the gold arrives.
    EXPECT_EQ(player.TextOf("GlobalTopBar/Bar/SoftCurrency"), "24770");
    player.WaitFor("+ 30");
    EXPECT_FALSE(player.CanTap("Bottom/Battle"));
    player.Picture("hub-gold", 0.4);
    player.WaitUntil( // the ladder of leagues covers the top bar until it is closed
        [] {
            // This runs at each check of the condition, so the ladder is closed whenever it
            // happens to open and the presentation can go on.
            Krel::UI::WindowsManager::CloseAllOnLayer(Krel::UI::UILayer::POPUP);
            return TheHub().IsIntroOver();
        },
        "the end of the presentation");
    player.WaitUntil([&] { return player.TextOf("GlobalTopBar/Bar/SoftCurrency") == "24800"; }, "the count");
    auto& badges = Tzor::Events::NotificationsManager::Instance();
    EXPECT_EQ(badges.GetNotificationsCountForID(NotificationType::NEW_TOWERS, "NewTowers"), 1);

    badges.RemoveAllNotifications(NotificationType::NEW_TOWERS);
    // Enters with the very configuration that has just been presented. The bar must show the full
    // amount at once, and because the notifications were cleared before, a count of 0 shows that
    // the tower isn't announced twice.
    ReturnToTheHub(player, *Krel::MenuMode::CurrentConfig());
    EXPECT_EQ(player.TextOf("GlobalTopBar/Bar/SoftCurrency"), "24800");
    player.WaitUntil([] { return TheHub().IsIntroOver(); }, "the greetings");
    EXPECT_EQ(badges.GetNotificationsCountForType(NotificationType::NEW_TOWERS), 0);

    // A player who leaves the page before the ladder of leagues has opened sees it the next time. The league that is
    // reached here brings no tower.
    auto& snapshot = *Tzor::Client::ClientManager::Instance().Session().previousStat;
    snapshot.league = snapshot.highestLeague = 2;
    ReturnToTheHub(player, {.BattleDrops = drops});
    player.WaitFor("+ 30");
    // Leaves while the gold is still flying, so the ladder hasn't had its turn. The new
    // configuration has no drops, and the ladder must come from the snapshot alone.
    ReturnToTheHub(player, {});
    player.WaitFor("*SearchArenaList");
    EXPECT_EQ(badges.GetNotificationsCountForType(NotificationType::NEW_TOWERS), 0);
}

TEST(Hub, TakesNoTapsUntilTheGoldOfABattleHasArrived)
{
    TestPlayer player;
    player.StartInMenu();
    // The place is taken while the button is free. Later taps go to this point whatever lies over
    // it, as a finger would.
    const glm::vec2 place = player.PlaceOf("Bottom/Battle");
    ReturnToTheHub(player,
                   {.BattleDrops = {{.type = Tzor::Client::Consumables::Types::SOFT_CURRENCY, .quantity = 30}}});
    player.WaitFor("+ 30");
    player.TapAt(place);
    player.Wait(0.5);
    // The early tap must be lost, not saved up: a confirmation that opened now would have come
    // from it.
    EXPECT_FALSE(player.Sees("*BattleConfirm"));
    // Half a second has passed already, so the short limit keeps the hub from being blocked for
    // long.
    player.WaitUntil([&] { return player.CanTap("Bottom/Battle"); }, "the gold", 0.6);
    player.TapAt(place);
    player.WaitFor("*BattleConfirm", 0.5);
    player.Wait(0.1);
    EXPECT_FALSE(player.Sees("+ 30")) << "it would lie across the deck";
}

// Uses up the day's gold before the start, lets the clock run to midnight with the dialogue open,
// and expects the amount to change there and also in a dialogue opened afterwards.
TEST(Hub, AtMidnightVictoriesBringGoldAgain)
{
    TestPlayer player;
    player.EditAccount([](auto& account) { account.goldFromBattles.Add(1000); });
    player.StartInMenu();
    player.Tap("Bottom/Battle");
    EXPECT_EQ(player.TextOf("RewardsLeftText"), "0 left");
    player.Picture("hub-day-ends");
    player.Server().CutSockets(); // the client must hear of the new day even if it was offline at midnight
    // Advances by just what is left of the day in UTC: at 23:00 that would be 3600 seconds.
    player.Clock().Advance(static_cast<double>(Tzor::Server::EndOfToday() - Tzor::Server::UtcSeconds()));
    player.WaitUntil([&] { return player.TextOf("RewardsLeftText") != "0 left"; }, "the new day's gold", 3);
    player.Picture("hub-day-begins");
    WaitForNewOffers(player);
    player.PressBack();
    player.WaitUntilGone("*BattleConfirm");
    player.Tap("Bottom/Battle");
    EXPECT_NE(player.TextOf("RewardsLeftText"), "0 left");
}

// Asks three times whether the player may be bothered: after a victory in a streak, a day later,
// and another day after the player has agreed to rate.
TEST(Hub, AsksForARatingAfterAStreakButNotTooOften)
{
    TestPlayer player;
    player.EditAccount([](auto& account) { account.stat.Change().pvpStreak = 3; });
    player.StartInMenu();
    ReturnToTheHub(player, {.MatchResponse = std::make_shared<Tzor::Client::Model::PVPMatchCompleteResponse>(),
                            .GameResults = Tzor::Client::Model::GameResults::PLAYER_WIN});
    player.WaitFor("ID_RMA_HAVING_FUN");
    player.Picture("hub-rating");
    player.Tap("ID_RMA_NOT_REALLY");
    player.Picture("hub-rating-feedback");
    player.Tap("ID_RMA_LATER");
    EXPECT_FALSE(UI::RateMyAppUtil::CanStartRMASequence());

    player.Quit();
    // 25 hours are enough to get past the pause that "later" has started. The next request is then
    // raised directly, without another battle.
    player.Clock().Advance(25 * 3600);
    player.StartInMenu();
    UI::RateMyAppUtil::Flag();
    UI::RateMyAppUtil::Trigger();
    player.Tap("ID_BUTTON_YES");
    player.Tap("ID_RMA_RATE");
    player.WaitFor("ID_RMA_NO_STORE");
    player.Wait(1);

    player.Quit();
    player.Clock().Advance(25 * 3600);
    player.StartInMenu();
    // Agreeing to rate ends the questions even though no store could be opened, so this time the
    // further 25 hours make no difference.
    EXPECT_FALSE(UI::RateMyAppUtil::Enabled());
}

// Visits the news and the inbox, follows the popup's own bar to the store, and then starts the
// game on two days with four chests, which leave no slot free.
TEST(Hub, OpensNewsAndInboxAndWarnsOfFullChestsOnceADay)
{
    TestPlayer player;
    player.StartInMenu();
    EXPECT_FALSE(Krel::UI::MessagingPopupController::CheckNewsAfterLastLogin());
    player.Tap("LeftButtons/News");
    player.Picture("hub-news");
    player.Tap("Tabs/Tab2");
    EXPECT_EQ(player.TextOf("Header/Title"), "Inbox");

    // The popup's own bar leads to the store.
    player.Tap("TopBar/GlobalTopBar/Bar/HardCurrency/Plus");
    player.Wait(1);
    EXPECT_EQ(OpenHubPopups(), 0);
    EXPECT_EQ(TheHub().GetCurrentTabType(), HubScreens::REWARDS);

    player.Quit();
    player.EditAccount([](auto& account) {
        for (const char* chest : {"pvp_chest_bark_2", "pvp_chest_amber_2", "pvp_chest_moon_2", "pvp_chest_bark_1"})
            account.inventory.Change().recipes.push_back({.id = chest, .quantity = 1});
    });
    // On each day the first tap on the battle button brings the warning and the second goes
    // straight to the confirmation. The game is closed before the clock moves on, so the second
    // round also shows that yesterday's warning doesn't silence today's.
    for (const int day : {1, 2}) {
        player.StartInMenu();
        player.Tap("Bottom/Battle");
        player.WaitFor("ID_CHEST_SLOTS_FULL_MESSAGE");
        player.Picture("hub-chests-full");
        player.Tap("ID_CHEST_SLOTS_FULL_FIGHT");
        player.WaitFor("ConfirmButton");
        player.PressBack();
        player.WaitUntilGone("ConfirmButton");
        player.Tap("Bottom/Battle");
        player.WaitFor("ConfirmButton");
        EXPECT_FALSE(player.Sees("ID_CHEST_SLOTS_FULL_MESSAGE")) << "once on day " << day;
        player.Quit();
        player.Clock().Advance(24 * 3600);
    }
}

} // namespace Journeys
