/*
 * Plays through the life of a connection: finding the server, login, replies, errors, heartbeats,
 * pauses, push messages and telemetry. A test sets the server's replies, starts requests, and runs
 * frames with Await() or Pass() until their effects show in callbacks, in the display or in the
 * list of requests seen. Game data constants switch much of the behaviour on, and local structs
 * registered with the service locator stand in for the rest of the game while they are in scope.
 * Time limits are probed from both sides by passing the client's time just short of them and then
 * just beyond. Two tests replace the usual server with a peer that has a real socket.
 */
#include "net/client/ClientManager.h"
#include "ClientFixture.h"
#include "engine/Port.h"
#include "engine/ports/Notifications.h"
#include "foundation/events/GameEventsManager.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/client/ClientErrorManager.h"
#include "net/login/AccountTokens.h"
#include "net/neighbours/IBattle.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IChat.h"
#include "net/neighbours/IInventory.h"
#include "net/neighbours/ISettings.h"
#include "net/requests/LoadingScope.h"
#include "net/services/SessionService.h"
#include "net/services/UserService.h"
#include "net/telemetry/TelemetryManager.h"
#include "net/transport/Client.h"
#include "transport/SocketIoPeer.h"

#include <gmock/gmock.h>

using namespace Tzor::Client;
using testing::ElementsAre;

namespace {

class ClientManagerTest : public ClientFixture
{
protected:
    // Sends a request whose reply the test has set. Returns "reply", or the message of the error.
    std::string Ask()
    {
        // Stands for "not answered yet". It must differ from "reply" and from the messages that
        // tests give to their errors.
        std::string outcome = "none";
        client.Get<UserService>().GetUserStat([&](const Error& error) { outcome = error ? error->message : "reply"; });
        EXPECT_TRUE(Await([&] { return outcome != "none"; }));
        return outcome;
    }
};

} // namespace

TEST_F(ClientManagerTest, FindsTheServerAndTrustsOnlySafeAddresses)
{
    struct Case
    {
        std::string own;      // the content network's file for this version
        std::string everyone; // its file for all versions
        // True where neither file offers an acceptable address, so the client's own default is
        // expected.
        bool usesDefault;
    };
    const std::string good = server.Address();
    const std::string other = "https://127.0.0.1:1";
    // Must differ from `good`, or the result wouldn't show whether an address came from a file or
    // from the default.
    client.addresses.defaultServer = other;
    // In order: the version's own file wins; a plain http address is refused and the general
    // default is taken; "x" is no address, and the entry for v3.0.1 goes before the general
    // default; an ftp entry for this version falls back to that default, while the entry for v2
    // doesn't matter; values of the wrong type and files that aren't JSON lead to the client's own
    // address.
    for (const Case& each : std::vector<Case>{
             {"{\"server\":\"" + good + "\"}", "{}", false},
             {R"({"server":"http://elsewhere.example"})", "{\"default\":\"" + good + "\"}", false},
             {R"({"server":"x"})", R"({"default":")" + other + R"(","android":{"v3.0.1":")" + good + "\"}}", false},
             {"<html>", R"({"default":")" + good + R"(","android":{"v3.0.1":"ftp://x.example","v2":"https://x"}})",
              false},
             {"[]", R"({"default":7,"android":[]})", true},
             {"", "", true}}) {
        std::string found;
        Answer("/servers/android/v3.0.1.json", each.own.empty() ? "no JSON" : each.own);
        Answer("/production.json", each.everyone.empty() ? "no JSON" : each.everyone);
        ServerFinder finder(client.Network(), client.Http());
        finder.Find(client.addresses, "android", [&](const std::string& address) { found = address; });
        ASSERT_TRUE(Await([&] { return !found.empty(); }));
        EXPECT_EQ(found, each.usesDefault ? other : good) << each.own << each.everyone;
    }
}

TEST_F(ClientManagerTest, SaysWhoAsks)
{
    LogIn();
    Ask();
    const auto request = LastRequest("/user/stat");
    // This token comes from the headers of the login reply. The one from /user/guest was "guest".
    EXPECT_EQ(std::string(request["tzor-token"]), "access");
    EXPECT_EQ(std::string(request["tzor-version"]), "v3.0.1");
    EXPECT_EQ(std::string(request["tzor-platform"]), "android");
    EXPECT_EQ(std::string(request["tzor-cl"]), "34186");
    // The request id begins with the user's id, which is "u1" in the login reply. With position 0,
    // rfind() tests for a prefix.
    EXPECT_EQ(std::string(request["tzor-req-id"]).rfind("u1-", 0), 0u);
    EXPECT_FALSE(std::string(request["tzor-device-id"]).empty());
}

TEST_F(ClientManagerTest, AppliesEachReplyOnceAndBeforeItsCallerHears)
{
    struct Cards : ICards
    {
        std::vector<int> leagues;
        void CheckAndUnlockTowersAndAbilitiesForLeague(int league) override { leagues.push_back(league); }
    };
    Registered<ICards, Cards> cards;
    LogIn();
    EXPECT_EQ(client.GetUTCTime(), 1500000000 + 0.0) << "the clock stands still between frames of a test";

    // Reads the trophies inside the callback, not after it, so a reply that was applied too late
    // would be noticed. The -1 means that the callback hasn't run.
    const auto trophies = [&](const std::string& reply) {
        Answer("/user/stat", reply);
        int seen = -1;
        client.Get<UserService>().GetUserStat([&](const Error&) { seen = client.UserStat()->trophies; });
        EXPECT_TRUE(Await([&] { return seen >= 0; }));
        return seen;
    };
    EXPECT_EQ(trophies(R"({"res_id":"r1","stat":{"trophies":20,"league":2},"ts":1500000900000})"), 20);
    // The id "r1" was applied already, so the whole reply is skipped: the trophies stay at 20 and
    // league 3 is never announced.
    EXPECT_EQ(trophies(R"({"res_id":"r1","stat":{"trophies":10,"league":3}})"), 20);
    EXPECT_EQ(trophies(R"({"res_id":"r2","stat":{"trophies":30,"league":2},"ts":1400000000000})"), 30);
    // A null token in the headers must not erase the one in use, as the next line checks.
    EXPECT_EQ(trophies(R"({"res_id":"r3","stat":{"trophies":40,"league":2},"headers":{"token":null}})"), 40);
    EXPECT_EQ(AccountTokens::GetAccessToken(), "access");
    // League 2 is announced when it first differs from the login's league 1. The later replies
    // repeat it and announce nothing.
    EXPECT_THAT(cards.leagues, ElementsAre(2));
    EXPECT_NEAR(client.GetUTCTime(), 1400000000, 60) << "the newest answer counts: the clock was set back";
    // Keeps the folder of the game data's address and puts the language in lower case into the
    // file name.
    EXPECT_EQ(client.LocalizationUrl("FR"), "https://x/gd/loc_fr.json.gzip") << "named by the login alone";

    // After a restart, the server counts its replies from the start.
    Answer("/user/login/token", R"({"res_id":"r1",)" + LoginReply("access").substr(1));
    // The reply above joins "r1" to the login reply, whose opening brace substr(1) cuts off. Both
    // "r1" and "r2" were used before this login, so the 50 below shows that the client has
    // forgotten the old ids.
    LogIn();
    EXPECT_EQ(trophies(R"({"res_id":"r2","stat":{"trophies":50,"league":2}})"), 50);
}

TEST_F(ClientManagerTest, ShowsErrorsAccordingToTheirStatus)
{
    tables.SetConstant("android_store", "market://x");
    // Pairs a reply with the title of the alert that it causes. An empty title means that no alert
    // may appear.
    for (const auto& [reply, title] :
         std::vector<std::pair<std::string, std::string>>{{ErrorReply(400, "plain"), "ID_GLOBAL_ERROR"},
                                                          {R"({"error":{"message":"quiet","silent":true}})", ""},
                                                          {ErrorReply(440), "ID_ERROR_FORCE_UPDATE_TITLE"}}) {
        display.alerts.clear();
        // Just the first round logs in. None of these errors ends the connection, so the later
        // rounds go on with it.
        if (!client.IsClientReady())
            LogIn();
        Answer("/user/stat", reply);
        Ask();
        ASSERT_EQ(display.alerts.size(), title.empty() ? 0u : 1u) << reply;
        if (!title.empty()) {
            EXPECT_EQ(display.alerts[0].title, title);
        }
        EXPECT_TRUE(client.User()) << "the connection goes on";
    }
    display.Press(); // the button of the forced update
    EXPECT_TRUE(display.urls.empty());
    tables.SetConstant("android_store", "https://store.example/game");
    // Press() has removed the alert, so another refusal is needed to get a button. The server
    // still repeats its last reply, the one with status 440.
    Ask();
    display.Press();
    EXPECT_THAT(display.urls, ElementsAre("https://store.example/game"));
}

TEST_F(ClientManagerTest, EndsTheConnectionAtAFatalErrorAndLogsInAgain)
{
    struct Battle : IBattle
    {
        std::vector<std::string> calls;
        bool IsRunning() const override { return true; }
        void PauseAI() override { calls.push_back("pause"); }
        void CleanUp() override { calls.push_back("clean up"); }
    };
    Registered<IBattle, Battle> battle;
    LogIn();
    Answer("/user/stat", R"({"error":{"message":"broken","fatal":true}})");
    Answer("/user/set-push", "");
    std::string pending;
    client.Get<SessionService>().HeartbeatCall([&](const Error& error) { pending = error ? error->message : "reply"; });
    // From here on heartbeats get no answer, so the next one is still open when the connection
    // ends.
    Answer("/user/heartbeat", "");
    std::string waiting;
    client.Get<SessionService>().HeartbeatCall([&](const Error& error) { waiting = error ? error->message : "reply"; });
    Ask();
    // Comes while the first fatal error is still being shown, so it adds no second alert.
    ClientErrorManager::Instance().HandleFatalError("another");
    EXPECT_EQ(display.Messages(), "broken");
    EXPECT_FALSE(client.User());
    ASSERT_TRUE(Await([&] { return !waiting.empty(); }));
    // Requests that are open when the connection ends still get their callback, with this message.
    // Otherwise their callers would wait for ever.
    EXPECT_EQ(waiting, "ID_ERROR_ABORTED");
    EXPECT_EQ(Ask(), "ID_ERROR_ABORTED") << "there is no connection";

    // Has to come before the button, so that the heartbeats of the next connection are answered
    // again.
    Answer("/user/heartbeat", "{}");
    display.Press();
    EXPECT_THAT(battle.calls, ElementsAre("pause", "clean up"));
    EXPECT_TRUE(Await([&] { return client.IsClientReady() && client.User(); }));
}

TEST_F(ClientManagerTest, DropsDeadConnectionsWhereTheGameDataAsksForIt)
{
    LogIn();
    tables.SetConstant("force_stream_close", "1");
    Answer("/user/loadout", "");
    std::string waiting;
    client.Get<UserService>().GetUserProfile(
        "x", [&](const Error& error, const auto&) { waiting = error ? error->message : "reply"; });
    // The first request is refused, and later ones get "{}". The last Ask() of this test relies on
    // that second reply.
    Answer("/user/stat", ErrorReply(0), {"{}"});
    EXPECT_EQ(Ask(), "no");
    Pass(1);
    EXPECT_EQ(waiting, "") << "the refusal has come over a good connection";

    // Being both fatal and retriable makes this error count as a lost connection. The request that
    // hangs is then aborted, but the next one gets its reply without a new login.
    Answer("/user/getDeviceProfile", R"({"error":{"message":"as if lost","fatal":true,"retriable":true}})");
    client.Get<UserService>().GetServerProfile({}, [](auto&&...) {});
    ASSERT_TRUE(Await([&] { return !waiting.empty(); }));
    EXPECT_EQ(waiting, "ID_ERROR_ABORTED");
    EXPECT_EQ(Ask(), "reply");
}

TEST_F(ClientManagerTest, HoldsTheThirdFatalErrorBack)
{
    auto& errors = ClientErrorManager::Instance();
    // Plays the part of a login that shows its own loading view. It is optional so that the test
    // can end it before the held alert is due.
    std::optional<LoadingScope> login(std::in_place);
    for (int count = 1; count <= 3; ++count) {
        // After a fatal error, further ones are ignored until this call, so without it the second
        // round would count nothing.
        errors.AllowFatalErrors();
        display.alerts.clear();
        errors.HandleFatalError("down");
        EXPECT_EQ(display.alerts.size(), count < 3 ? 1u : 0u);
    }
    login.reset();
    EXPECT_TRUE(display.loading.contains(LoadingView::SERVER)) << "also after the login's own wait";
    // The held alert comes after about 15 seconds: not yet at 14.5, but by 15.5. The loading view
    // bridges the gap and goes when the alert appears.
    Pass(14.5);
    EXPECT_TRUE(display.alerts.empty());
    Pass(1);
    EXPECT_EQ(display.alerts.size(), 1u);
    EXPECT_TRUE(display.loading.empty());

    errors.AllowFatalErrors();
    // Without the reset this error would be held back like the third. With it, the alert comes at
    // once and joins the one already in the list, which makes two.
    errors.ResetErrorCounter();
    errors.HandleFatalError("down");
    EXPECT_EQ(display.alerts.size(), 2u);
}

TEST_F(ClientManagerTest, TellsThePlayerThatItWaitsForTheServer)
{
    LogIn();
    // Gives the requests that follow a login, such as the first heartbeat, time to be answered.
    Pass(1);
    Answer("/analytics", "");
    client.Get<SessionService>().SendAnalytics({});
    Pass(20);
    EXPECT_TRUE(display.loading.empty()) << "nobody waits for a background request";

    Answer("/user/stat", "");
    client.Get<UserService>().GetUserStat({});
    // The view appears after about 8 seconds without an answer: not at 7.8, but at 8.3.
    Pass(7.8);
    EXPECT_TRUE(display.loading.empty());
    Pass(0.5);
    EXPECT_TRUE(display.loading.contains(LoadingView::SERVER));

    client.Get<UserService>().GiveConsent({}); // any answer shows that the server is there
    EXPECT_TRUE(Await([&] { return display.loading.empty(); }));
    // The request for the stat is still open, so once another 8 seconds have gone by in silence
    // the view returns.
    Pass(9);
    EXPECT_TRUE(display.loading.contains(LoadingView::SERVER));
    client.Disconnect();
    EXPECT_TRUE(display.loading.empty());
}

TEST_F(ClientManagerTest, AHeartbeatCoversNoBattle)
{
    struct Duel : IBattle
    {
        bool IsRunning() const override { return true; }
    };
    const Registered<IBattle, Duel> battle;
    LogIn();
    // Left unanswered for 20 seconds, far longer than the 8 or so after which a player's request
    // brings up the view.
    Answer("/user/heartbeat", "");
    client.Get<SessionService>().HeartbeatCall();
    Pass(20);
    EXPECT_TRUE(display.loading.empty());
    // A request that the player waits for does bring up the view, even in a battle.
    Answer("/user/stat", "");
    client.Get<UserService>().GetUserStat({});
    Pass(9);
    EXPECT_TRUE(display.loading.contains(LoadingView::SERVER));
}

TEST_F(ClientManagerTest, SendsHeartbeatsWhileSomebodyIsLoggedIn)
{
    LogIn();
    ASSERT_TRUE(Await([&] { return Seen("/user/heartbeat").size() == 1; }));
    // The first heartbeat follows the login directly. The second takes more than 85 seconds.
    Pass(85);
    EXPECT_EQ(Seen("/user/heartbeat").size(), 1u);
    ASSERT_TRUE(Await([&] { return Seen("/user/heartbeat").size() == 2; }));
    client.Disconnect();
    // More than twice the 85 seconds above, and still no further heartbeat, as nobody is logged
    // in.
    Pass(200);
    EXPECT_EQ(Seen("/user/heartbeat").size(), 2u);
}

TEST_F(ClientManagerTest, LogsInAgainAfterALongPause)
{
    struct Chat : IChat
    {
        int resets = 0;
        void ResetChatConnection() override { ++resets; }
    };
    // Puts the app into the background and back. The clock moves without a single frame, so
    // nothing can be sent or time out in between.
    const auto away = [&](double seconds) {
        world.SetPaused(true);
        clock.Advance(seconds);
        world.SetPaused(false);
    };
    away(90.1);
    Pass(1);
    EXPECT_THAT(Seen(), ElementsAre()) << "the player may still be reading what they are to agree to";

    LogIn();
    Pass(1);
    Registered<IChat, Chat> chat;
    // Just below the limit of 90 seconds: the chat connects afresh and a heartbeat goes out at
    // once, but there is no new login.
    away(89.5);
    EXPECT_EQ(chat.resets, 1);
    ASSERT_TRUE(Await([&] { return Seen("/user/heartbeat").size() >= 2; }));
    EXPECT_THAT(Seen("/user/login/token"), ElementsAre());

    // Counted before the pause, because the first login has sent traces of its own.
    const auto traces = Seen("/open-analytics").size();
    away(90.1);
    EXPECT_TRUE(Await([&] { return Seen("/user/login/token").size() == 1 && client.IsClientReady(); }));
    EXPECT_TRUE(Await([&] { return Seen("/open-analytics").size() == traces + 3; }))
        << "one before the connection ends";

    // Status 480 announces new game data. The second refusal must not add another alert.
    Answer("/user/stat", ErrorReply(480));
    for (int count = 0; count < 2; ++count)
        Ask();
    // Long enough for a new login, but the open alert already leads to one. The count of logins
    // stays at 1 until its button is pressed.
    away(90.1);
    Pass(1);
    EXPECT_EQ(display.Messages(), "ID_ERROR_GAMEDATAUPDATE_MESSAGE") << "one alert, which leads to the next login";
    EXPECT_EQ(Seen("/user/login/token").size(), 1u);
    display.Press();
    EXPECT_TRUE(Await([&] { return Seen("/user/login/token").size() == 2 && client.IsClientReady(); }));
}

TEST_F(ClientManagerTest, RatesTheConnectionWhileTheGameDataAsksForIt)
{
    struct Watcher : Engine::Tracked
    {
        std::vector<SpeedConnectionStatus> heard;
        void OnChange(SpeedConnectionStatus status) { heard.push_back(status); }
    } watcher;
    client.Speed().onStatusChange.Add({&watcher, &Watcher::OnChange});
    tables.SetConstant("slow_response_threshold", "300");
    tables.SetConstant("critical_slow_response_threshold", "800");
    // Tracking is off, so even this latency reports nothing.
    client.Speed().Check(900);
    tables.SetConstant("track_connectivity", "true");
    // 300 is still NORMAL and 301 is SLOW, so the slow limit itself is allowed. 799 is SLOW and
    // 800 is CRITICAL, so the critical limit itself counts. A status is reported again even if it
    // hasn't changed.
    for (const int latency : {300, 301, 799, 800})
        client.Speed().Check(latency);
    tables.SetConstant("track_connectivity", "false");
    // The first check after tracking ends reports NORMAL once, whatever the latency, so that a
    // warning doesn't stay on. The second reports nothing.
    client.Speed().Check(900);
    client.Speed().Check(900);
    using enum SpeedConnectionStatus;
    EXPECT_THAT(watcher.heard, ElementsAre(NORMAL, SLOW, SLOW, CRITICAL, NORMAL));
}

TEST_F(ClientManagerTest, NoticesALostSocketAndItsReturn)
{
    struct Listener : Engine::Tracked
    {
        std::string heard;
        void OnConnected() { heard += "connected "; }
        void OnDisconnected() { heard += "disconnected "; }
    } listener;
    auto& events = Tzor::Trevane::GameEventsManager::Instance();
    events.RegisterListener("ON_SOCKET_CONNECTED", {&listener, &Listener::OnConnected});
    events.RegisterListener("ON_SOCKET_DISCONNECTED", {&listener, &Listener::OnDisconnected});

    SocketIoPeer peer;
    // Counts heartbeats over all connections, while `replies` below starts from 0 on each one.
    peer.Run("global.beats = 0");
    peer.Run("server.on('request', (request, reply) => request.url.startsWith('/socket.io') || "
             "reply.writeHead(503).end())"); // HTTP fails, so the login waits for the socket
    peer.Run("global.login = " + LoginReply("access"));
    // The trophies in each reply equal the number of heartbeats so far. After the reconnect
    // `res_id` starts from 1 again, so trophies of 2 prove that the client didn't take the new
    // replies for old ones.
    peer.Run(
        "io.on('connection', socket => { let replies = 0; socket.onAny((path, text, answer) => {"
        "beats += path == '/user/heartbeat';"
        "const reply = path == '/user/guest' ? { result: { token: 'g' } } : { ...login, stat: { trophies: beats } };"
        "answer(null, { ...reply, res_id: ++replies }) }) })");
    Answer("/servers/android/v3.0.1.json", R"({"server":")" + peer.Address() + "\"}");
    // Shorter frames let less of the client's time pass while the real socket does its work, so
    // limits aren't reached too early.
    frameSeconds = 0.01;
    LogIn();
    ASSERT_TRUE(Await([&] { return listener.heard == "connected " && peer.Evaluate("beats") == 1; }));

    // Cuts the connection from the server's side. The client has to notice this and return without
    // any call from the test.
    peer.Run("frames.terminate()");
    ASSERT_TRUE(Await([&] { return client.State() == ConnectionState::DISCONNECTED; }));
    ASSERT_TRUE(Await([&] { return client.IsConnected(); }));
    EXPECT_EQ(listener.heard, "connected disconnected connected ");
    EXPECT_TRUE(Await([&] { return peer.Evaluate("beats") == 2; })) << "the server learns at once who is back";
    EXPECT_TRUE(Await([&] { return client.UserStat()->trophies == 2; })) << "its replies are counted from 1 again";
}

TEST_F(ClientManagerTest, SaysSoonThatASocketBringsNothingButGarbage)
{
    SocketIoPeer peer;
    // Any message over the socket is answered with text that isn't part of the protocol.
    peer.Run("io.on('connection', socket => socket.onAny(() => frames.send('garbage')))");
    // A login that is refused at first is tried again by the socket, which is open by then.
    peer.Run("server.on('request', (request, reply) => request.url.startsWith('/socket.io') || "
             "(request.url == '/user/guest' ? reply : reply.writeHead(503)).end('{\"result\":{\"token\":\"g\"}}'))");
    // Sends the client to the peer, as the usual test server opens no socket.
    Answer("/servers/android/v3.0.1.json", R"({"server":")" + peer.Address() + "\"}");
    frameSeconds = 0.01;
    client.Connect();
    ASSERT_TRUE(Await([&] { return !display.alerts.empty(); }));
    EXPECT_EQ(display.Messages(), "ID_ERROR_CANNOT_CONNECT");
    // Measured on the manual clock, which moves with the frames, so a slow machine doesn't count
    // against it.
    EXPECT_LT(clock.RealTime(), 30);
}

TEST_F(ClientManagerTest, TellsSubsystemsOfTheConnection)
{
    auto& listener = world.Create("Listener").Add<ClientListener>();
    client.RegisterSubsystem(listener);
    // A registered subsystem that hasn't been through a login holds readiness back.
    EXPECT_FALSE(client.AreAllSubsystemsReady());
    client.UnRegisterSubsystem(listener);
    EXPECT_TRUE(client.AreAllSubsystemsReady()) << "nobody waits for it any more";
    client.RegisterSubsystem(listener);
    LogIn();
    EXPECT_TRUE(client.AreAllSubsystemsReady());
    client.Connect();
    EXPECT_EQ(listener.SubSystemState(), ConnectionState::CONNECTING);
    // Destroyed without being unregistered. After the next frame it must not hold readiness back
    // any more.
    listener.Object().Destroy();
    Frame();
    EXPECT_TRUE(client.AreAllSubsystemsReady());
}

namespace {

// Plays the phone's notification service. The port owns this object, so the records live in a
// separate `Calls` that the test keeps and can read.
struct PhoneNotifications : Engine::Notifications
{
    struct Calls
    {
        std::function<void(std::string)> registered;
        std::vector<Engine::LocalNotification> scheduled;
    };
    Calls& calls;
    explicit PhoneNotifications(Calls& calls) : calls(calls) {}
    // Only stores the callback. The phone "answers" when the test calls it, so the test decides
    // how late that is.
    void Register(std::function<void(std::string)> done) override { calls.registered = std::move(done); }
    void Schedule(const Engine::LocalNotification& notification) override { calls.scheduled.push_back(notification); }
    void CancelAll() override { calls.scheduled.clear(); }
};

} // namespace

TEST_F(ClientManagerTest, TellsTheServerWhereToReachThePlayer)
{
    struct Settings : ISettings
    {
        bool HasCompletedStep(std::string_view step) const override { return step == "fte_hub_05"; }
    };
    PhoneNotifications::Calls phone;
    Engine::Port<Engine::Notifications>::Provide(std::make_unique<PhoneNotifications>(phone));
    Registered<ISettings, Settings> settings;
    LogIn();
    std::string outcome;
    client.Push().RegisterPush([&](const Error& error) { outcome = error ? error->message : "registered"; });
    // The phone doesn't answer. The registration is given up between 3 and 4 seconds, and the
    // caller hears of it then.
    Pass(3);
    EXPECT_EQ(outcome, "");
    Pass(1);
    EXPECT_EQ(outcome, "ID_ERROR_ABORTED");
    EXPECT_NO_THROW(client.Get<UserService>().SetupPushNotifications({})) << "after a login nobody listens";
    EXPECT_TRUE(Seen("/user/set-push").empty());

    // The token comes long after the caller was told of the failure. It must still be kept, so
    // that the next check can send it.
    phone.registered("device 1");
    client.Push().CheckPushRegistration();
    ASSERT_TRUE(Await([&] { return !Seen("/user/set-push").empty(); }));
    EXPECT_EQ(LastRequest("/user/set-push").body(), R"({"push_token":"device 1"})");
    // The provided object refers to the local `phone`, so it has to leave the port before this
    // test ends.
    Engine::Port<Engine::Notifications>::Provide(nullptr);
}

TEST_F(ClientManagerTest, RemindsThePlayerOfAChestWhileHeIsAway)
{
    struct Inventory : IInventory
    {
        bool HasAvailableChest() const override { return true; }
    };
    PhoneNotifications::Calls phone;
    Engine::Port<Engine::Notifications>::Provide(std::make_unique<PhoneNotifications>(phone));
    tables.SetConstant("push_local_toastr_reminder_time", "3600");
    tables.SetConstant("PUSH_GAME_TITLE", "game");
    Registered<IInventory, Inventory> inventory;
    LogIn();
    // Pausing is what counts as being away. The reminder is planned at this moment.
    world.SetPaused(true);
    EXPECT_TRUE(phone.scheduled.empty()) << "they haven't agreed to messages";
    world.SetPaused(false);

    // A push token on the user counts as agreement to messages.
    client.Session().user->pushToken = "device 1";
    world.SetPaused(true);
    ASSERT_EQ(phone.scheduled.size(), 1u);
    EXPECT_EQ(phone.scheduled[0].title, "game");
    EXPECT_EQ(phone.scheduled[0].delay, 3600);
    world.SetPaused(false);
    // Coming back cancels the reminder, as the player can now see the chest.
    EXPECT_TRUE(phone.scheduled.empty());
    // Quitting plans the reminder just as a pause does.
    world.Quit();
    EXPECT_EQ(phone.scheduled.size(), 1u);
    Engine::Port<Engine::Notifications>::Provide(nullptr);
}

TEST_F(ClientManagerTest, SendsTelemetryOnlyWhenTheGameDataAsksForIt)
{
    auto& telemetry = TelemetryManager::Instance();
    LogIn();
    telemetry.ReportLowFramerate(12.5f, "low"); // isn't sent, and doesn't use up the run's only report
    telemetry.ReportMissedCommand();
    // A single empty row in the telemetry table is enough to switch the reports on.
    tables.Edit([](auto& edited) { edited.telemetry.items.emplace_back(); });
    telemetry.ReportLowFramerate(12.5f, "low");
    // Neither this second framerate report nor the button without a name is sent, so the first
    // report remains the only request.
    telemetry.ReportLowFramerate(11, "low");
    telemetry.ButtonPressed("");
    ASSERT_TRUE(Await([&] { return Seen("/analytics").size() == 1; }));
    EXPECT_EQ(LastRequest("/analytics").body(), R"({"eventType":"LOW_FPS","e_object":"12.5,low"})");
    // The quote in the match id checks the escaping. The event's object is JSON text inside a JSON
    // string, so the body is parsed first and the inner text compared as it stands. The whole
    // number 99 is written as 99.0.
    telemetry.ReportStartTimeDesync("m\"1", 100.5, 99);
    ASSERT_TRUE(Await([&] { return Seen("/analytics").size() == 2; }));
    const auto event = Json::ParseText(LastRequest("/analytics").body());
    EXPECT_EQ(std::string(event.at("e_object").as_string()),
              R"({"matchId":"m\"1","clientTime":100.5,"serverTime":99.0})");
}
