// How all screens respond to the player: with the top bar, callouts, tooltips, flying icons, banners and badges.

#include "../player/Rehearsal.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "extras/ui/common/TextCalloutWidget.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "ui/common/callouts/Banners.h"
#include "ui/common/callouts/FlyingIconSpawnerController.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using Callouts = Krel::UI::GlobalCalloutsController;

// Edits the client's own statistics, not the account on the server, and then broadcasts the update
// so that listeners read the new values. The order matters: listeners told before the change would
// read the old ones.
void ChangeStatistics(const std::function<void(Tzor::Client::Model::UserStat&)>& change)
{
    change(*Tzor::Client::ClientManager::Instance().Session().stat);
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::GameEventsConstants::USER_STATS_UPDATED);
}

} // namespace

// Locks the bar, raises the statistics behind it and plays two sequences, so the texts may move
// only as the gains arrive. The gold starts at 24800, must still say so during the flight, and
// ends at 24800 + 200 = 25000.
TEST(Hub, TheTopBarHoldsGainsBackUntilTheyHaveFlownIn)
{
    using Krel::UI::FXStatType;
    TestPlayer player;
    player.StartInMenu();
    const auto gold = [&] { return player.TextOf("GlobalTopBar/Bar/SoftCurrency"); };
    Krel::UI::GlobalTopBarController& topBar = *Krel::UI::GlobalHudController::TopBar();
    // The lock must come before the change, or the broadcast would put 25000 into the bar at once
    // and leave nothing to fly in.
    topBar.LockUpdates(true);
    ChangeStatistics([](auto& stat) {
        stat.softCurrency += 200;
        stat.level = 7;
        stat.xp = 40;
    });
    EXPECT_EQ(gold(), "24800");

    int finished = 0;
    topBar.PlayCurrencyFlySequence(200, Engine::Color::White(), {1, 0, 10}, FXStatType::SOFT_CURRENCY,
                                   [&] { ++finished; });
    topBar.PlayCurrencyFlySequence(916, Engine::Color::White(), {-1, 0, 10}, FXStatType::XP, [&] { ++finished; });
    player.Picture("hub-flight", 1.25);
    EXPECT_EQ(gold(), "24800");
    // The level rises to 7 with 40 points, so the bar has to be seen full for the old level before
    // it starts again at 40. Going straight to the new value would look like a loss.
    player.WaitUntil([&] { return player.TextOf("XpBar") == "1000/1000"; }, "the full bar");
    player.WaitUntil([&] { return finished == 2; }, "both sequences");
    player.Wait(0.5);
    EXPECT_EQ(gold(), "25000");
    EXPECT_EQ(player.TextOf("Experience/Level"), "7");
    EXPECT_THAT(player.TextOf("XpBar"), testing::StartsWith("40/"));
    EXPECT_FALSE(topBar.ForceVisible());

    // The last sequence has unlocked the bar, so it follows the statistics again.
    ChangeStatistics([](auto& stat) { stat.softCurrency = 5; });
    EXPECT_EQ(gold(), "5");

    // A sequence ends even if it flies to the bar of a popup that is closed meanwhile.
    Engine::SceneObject* popup = Krel::UI::OpenPopup("Krel/5.0_Messaging/5.0_MOTD_v2");
    // The popup has a top bar of its own, which goes away with it while the sequence is under way.
    // The counter already stands at 2, so a 3 shows that this callback has run as well, without
    // its target.
    popup->GetBelow<Krel::UI::PopupTopBarContainer>()->TopBar()->PlayCurrencyFlySequence(
        9, Engine::Color::White(), {}, FXStatType::HARD_CURRENCY, [&] { ++finished; });
    player.Wait(2.2);
    player.PressBack();
    player.WaitUntil([&] { return finished == 3; }, "the orphaned sequence");
}

// Each callback appends its own letter to one string, which thereby records both that a callout
// has completed and in which order. All four calls are made before a single frame passes.
TEST(Hub, CalloutsCutEachOtherShortAndAlwaysComplete)
{
    TestPlayer player;
    player.StartInMenu();
    std::string ended;
    const auto note = [&](char name) { return [&ended, name] { ended += name; }; };
    Callouts::ShowCallout("First", {.onComplete = note('a')});
    Callouts::ShowCallout("+5", {.path = Callouts::CURRENCY, .onComplete = note('b')});
    Callouts::ShowCallout("Far outside", {.uiPosition = glm::vec2(5000, 0), .onComplete = note('c')});
    Callouts::ShowCallout("Nothing", {.path = "Krel/NoSuchCallout", .onComplete = note('d')});
    // The first callout has been cut short, and the last has completed at once because its path
    // leads to nothing. The letters b and c are missing, so the currency callout and the one after
    // it run side by side: they have different paths.
    EXPECT_EQ(ended, "ad");
    // This reference is good only while the callout is on show, so it is used before the long wait
    // below.
    const Engine::RectTransform& last = Callouts::CurrentCallout()->RectTransform();
    for (const glm::ivec2 screen : {glm::ivec2(675, 900), glm::ivec2(450, 975)}) {
        Engine::Screen::SetNativeSize(screen);
        player.Step();
        // The requested x of 5000 lies far outside, so the callout must be pushed back until its
        // right edge is 4 units short of the view's. In a view 450 units wide that edge belongs at
        // 225 - 4 = 221. The size changes while the callout is showing, so placing it once at the
        // start wouldn't do.
        EXPECT_NEAR(last.Object().Position().x + last.Size().x / 2, Krel::UI::WindowsManager::ViewSize().x / 2 - 4,
                    0.01)
            << "with room for its outline";
    }
    player.Wait(3.5);
    EXPECT_EQ(ended, "adbc");
    EXPECT_FALSE(Callouts::CurrentCallout());
}

// Here a second callout ends the first although it comes through another overload. The three calls
// run without a frame between them, so "ac" means that the first was ended at once and that the
// third, which has no prefab, completed without disturbing the second.
TEST(Hub, TheOlderCalloutsShowStrictlyOneAtATime)
{
    using Older = UI::TextCalloutWidgetController;
    TestPlayer player;
    player.StartInMenu();
    std::string ended;
    Older::ShowTextCallout("First", Engine::Color::White(), [&] { ended += 'a'; });
    Older::ShowTextCallout("Second", glm::vec3(0), [&] { ended += 'b'; });
    Older::ShowTextCallout(
        "Nothing", [&] { ended += 'c'; }, "Krel/NoSuchCallout");
    EXPECT_EQ(ended, "ac");
    player.WaitFor("Second", 1);
    player.WaitUntil([&] { return ended == "acb"; }, "the end of the second", 3);
}

// Opens the tooltip from a real button and closes it in four ways: by the same button, by a touch
// elsewhere, by the wheel and by the back key. Each round opens it anew, so a tooltip left over
// from one round would spoil the next.
TEST(Hub, ATooltipStaysInViewAndGoesAtTheNextTouch)
{
    using Krel::UI::GlobalTooltipController;
    TestPlayer player;
    player.StartInMenu();
    auto& button = *player.WaitFor("Events/MoreGames").Get<Tzor::Trevane::UI::ButtonBaseController>();
    auto& opener = button.Object().Add<Krel::UI::OpenGlobalTooltipComponent>();
    opener.textLocId = "ID_FEATURE_GUILD_DESC";
    opener.yOffset = 24;
    // Without this the tap would also do what the button was authored to do, and the tooltip
    // wouldn't be the only answer to it.
    button.onClick.authored.clear();
    button.onClick.Add({&opener, &Krel::UI::OpenGlobalTooltipComponent::OpenGlobalTooltip});

    player.Tap("Events/MoreGames");
    player.Picture("hub-tooltip");
    ASSERT_TRUE(GlobalTooltipController::Current());
    Engine::SceneObject& tooltip = GlobalTooltipController::Current()->Object();
    for (const glm::ivec2 screen : {glm::ivec2(675, 900), glm::ivec2(450, 975)}) {
        Engine::Screen::SetNativeSize(screen);
        player.Picture(fmt::format("hub-tooltip-{}", screen.x));
        // The button is too near the right edge for a centred tooltip, so the body has to shift
        // left by more than half a unit while the tail stays exactly at the button. Both must hold
        // again after the screen has changed its shape.
        EXPECT_LT(tooltip.WorldPosition().x, button.Object().WorldPosition().x - 0.5);
        EXPECT_NEAR(tooltip.Find("Tail")->WorldPosition().x, button.Object().WorldPosition().x, 0.01);
    }
    // The touch that closes the tooltip lands on its own opener, so it must not open it again in
    // the same breath.
    player.Tap("Events/MoreGames");
    player.Step();
    EXPECT_FALSE(GlobalTooltipController::Current());

    player.Tap("Events/MoreGames");
    player.Wait(0.2);
    // The loop above has left the screen at 450 by 975, so this point is in the middle of the
    // width and 15 short of the full height, away from the button.
    player.TapAt({225, 960});
    player.Step();
    EXPECT_FALSE(GlobalTooltipController::Current());

    player.Tap("Events/MoreGames");
    player.Wait(0.2);
    Engine::Input::Feed({.kind = Engine::InputEvent::WHEEL, .position = {225, 480}, .wheel = {0, -1}});
    player.Step();
    EXPECT_FALSE(GlobalTooltipController::Current()) << "a list would move its target away";

    player.Tap("Events/MoreGames");
    player.Wait(0.2);
    player.PressBack();
    player.Step();
    EXPECT_FALSE(GlobalTooltipController::Current());
    EXPECT_EQ(player.OpenAlerts(), 0) << "the key that closes it doesn't quit the game as well";
}

// Runs four bursts through one spawner. 500 is cut down to 20 icons while the label still says
// +500, 1 and 3 get an icon for each unit, and 0 gets none but must still complete. An unknown
// type is no reason to spawn fewer.
TEST(Hub, FlyingIconsAreLimitedButTellTheWholeAmount)
{
    using Spawner = Krel::UI::FlyingIconSpawnerController;
    TestPlayer player;
    player.StartInMenu();
    Spawner& spawner = *UIPrefabsManager::Load<Spawner>(Spawner::TEMPLATE);
    Krel::UI::WindowsManager::AddToCanvas(spawner.Object(), Krel::UI::UILayer::DIALOGUE);
    for (const auto& [amount, type, icons] :
         {std::tuple(500, "_quest", 20), {1, "_quest", 1}, {0, "_card", 0}, {3, "_unknown", 3}}) {
        // The -1 tells a burst that hasn't ended from one that has ended with no arrivals, which
        // is the right outcome for the amount 0. The callbacks hold references to both counters,
        // so each round has to wait for its end before they go out of scope.
        int arrived = 0, arrivedAtTheEnd = -1;
        EXPECT_EQ(spawner.SpawnObjects({.amount = amount,
                                        .origin = spawner.Object().WorldPosition(),
                                        .target = player.WaitFor("Panels/Player").WorldPosition(),
                                        .objectType = type,
                                        .onArrival = [&] { ++arrived; },
                                        .onComplete = [&] { arrivedAtTheEnd = arrived; }}),
                  icons);
        player.WaitFor(fmt::format("+{}", amount));
        player.Wait(0.9);
        player.Step(Engine::Clock::MAX_FRAME_TIME); // a single icon arrives in the frame in which the burst ends
        player.WaitUntil([&] { return arrivedAtTheEnd >= 0; }, "the burst's end");
        EXPECT_EQ(arrivedAtTheEnd, icons);
    }
}

// Sends three notifications in a row. The one meant for the battle mode must not appear in the
// menu, the next is shown at once, and the last waits behind it and is shown even though its icon
// doesn't exist.
TEST(Hub, BannersWaitForTheirTurnAndSurviveAnEmptiedLayer)
{
    using namespace Tzor::Trevane;
    TestPlayer player;
    player.StartInMenu();
    for (const Krel::NotificationInfo& info :
         {Krel::NotificationInfo{"icon_hub", "For a battle", GameModeType::KrelMode},
          {"icon_requestcards", "Old Nettle has given you a card."},
          {"no_such_icon", "Second"}})
        GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_SEND_GLOBAL_NOTIFICATION, info);
    player.Picture("hub-banner");
    EXPECT_EQ(player.TextOf("Banner"), "Old Nettle has given you a card.");
    // This takes away the banner in the middle of its show. The queue must notice that and go on
    // to the next instead of waiting for an end that won't come.
    Krel::UI::WindowsManager::CloseAllOnLayer(Krel::UI::UILayer::DIALOGUE);
    player.WaitFor("Second", 1);
    // The extra time shows that the battle's notification isn't merely late: with the queue used
    // up it would have had its turn by now.
    player.Wait(5);
    EXPECT_FALSE(player.Sees("For a battle"));
}

// The first banner occupies the display, so the second is still in the queue when the battle
// loads. Five seconds pass in the battle, and the second must still be there to show once the menu
// is back.
TEST(Hub, ABannerThatWaitsWhenABattleLoadsIsShownAfterIt)
{
    TestPlayer player;
    player.StartInMenu();
    for (const char* text : {"Before leaving", "On coming back"})
        Krel::GlobalNotifierManager::AddNotification({"icon_hub", text});
    const Rehearsal battle(player);
    player.Wait(5);
    battle.Game().CleanUp(true);
    player.WaitFor("On coming back");
}

TEST(Hub, BadgesCountOnlyWhatIsUnread)
{
    using Tzor::Events::NotificationType;
    TestPlayer player;
    player.StartInMenu();
    auto& badges = Tzor::Events::NotificationsManager::Instance();
    // Mail and news share one badge, so both are emptied first to make the count start from
    // nothing. With nothing unread the badge is hidden rather than showing a zero.
    badges.RemoveAllNotifications(NotificationType::MAIL);
    badges.RemoveAllNotifications(NotificationType::NEWS);
    EXPECT_FALSE(player.Sees("News/Count/Badge"));
    badges.StoreNewNotification(NotificationType::MAIL, "read", false);
    badges.StoreNewNotification(NotificationType::MAIL, "unread", true);
    badges.StoreNewNotification(NotificationType::NEWS, "unread", true);
    badges.StoreNewNotification(NotificationType::CHAT, "1");
    player.Wait(0.5);
    // One unread mail and one unread piece of news make 2. The mail stored as read doesn't count,
    // and the chat's entry goes to the badge on its own tab.
    EXPECT_EQ(player.TextOf("News/Count/Badge"), "2");
    EXPECT_EQ(player.TextOf("Tab_chat/Notification"), "1");
}

} // namespace Journeys
