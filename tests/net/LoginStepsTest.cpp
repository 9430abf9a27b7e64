/*
 * Runs whole logins against scripted replies and compares the requests sent, the messages shown
 * and the tokens left on the device. Most tests queue replies with Answer, start a login with
 * LogIn or client.Connect, wait for it to be ready or show an alert, and then let more time pass
 * so that unwanted retries or second alerts would show up. The access token is tried first, the
 * guest token after it, and a new guest is made when neither helps. Tests that loop over cases
 * share one client, one request log and one set of stored tokens, so each round resets what it
 * depends on. The last test does the same against real local servers.
 */
#include "net/login/LoginSteps.h"
#include "ClientFixture.h"
#include "engine/device/Preferences.h"
#include "net/client/ClientErrorManager.h"
#include "net/login/AccountTokens.h"
#include "net/neighbours/IDownloads.h"
#include "net/neighbours/IInventory.h"
#include "net/neighbours/ILanguage.h"
#include "net/neighbours/IProducts.h"
#include "net/neighbours/ISettings.h"
#include "server/GameServer.h"
#include "support/Folders.h"

#include <gmock/gmock.h>

using namespace Tzor::Client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using LoginStepsTest = ClientFixture;
using Paths = std::vector<std::string>;

} // namespace

TEST_F(LoginStepsTest, MakesAGuestOnceAndComesBackWithItsToken)
{
    LogIn();
    // The heartbeat is awaited separately, so that the list compared next is complete.
    ASSERT_TRUE(Await([&] { return !Seen("/user/heartbeat").empty(); }));
    EXPECT_THAT(Seen("/user"), ElementsAre("/user/guest", "/user/login/guest", "/user/heartbeat"));
    EXPECT_EQ(std::string(LastRequest("/user/login/guest")["tzor-guest-token"]), "guest");
    EXPECT_EQ(AccountTokens::GetUserGuestAccessToken(), "guest");
    EXPECT_EQ(AccountTokens::GetLastPlatformId(), "G");
    EXPECT_TRUE(display.alerts.empty());
    EXPECT_TRUE(display.loading.empty());

    // The second login finds the access token stored by the first, so it goes to the token route
    // and asks for no guest.
    LogIn();
    EXPECT_THAT(Seen("/user/login"), ElementsAre("/user/login/guest", "/user/login/token"));
    EXPECT_EQ(std::string(LastRequest("/user/login/token")["tzor-token"]), "access");
}

// A refused access token (401, 403, 404, 420) is replaced through the guest login without a word
// to the player. The other codes end the login with a message and leave the token alone, because a
// later attempt may still use it.
TEST_F(LoginStepsTest, EndsAccordingToTheAnswerToTheAccessToken)
{
    struct Case
    {
        int statusCode;
        const char* message;     // shown to the player
        const char* tokenAfter;  // the token left on the device
        bool isLoggedIn = false; // whether another way to log in then succeeds
    };
    // In the row for 401, the token login fails, the guest login answers "fresh", and that
    // replaces "old". In the row for 430, isLoggedIn keeps its default of false, and "old" must
    // survive.
    for (const Case& each : std::vector<Case>{{401, "", "fresh", true},
                                              {403, "", "fresh", true},
                                              {404, "", "fresh", true},
                                              {420, "", "fresh", true},
                                              {430, "ID_ERROR_MAINTENANCE_MODE", "old"},
                                              {440, "ID_ERROR_FORCE_UPDATE_MESSAGE", "old"},
                                              {450, "ID_ERROR_INVALID_SESSION", "old"},
                                              {480, "ID_ERROR_GAMEDATAUPDATE_MESSAGE", "old"}}) {
        SCOPED_TRACE(each.statusCode);
        display.alerts.clear();
        // An earlier row may have left "fresh" behind, so both tokens are set again for each row.
        AccountTokens::SetAccessToken("old");
        AccountTokens::SetUserGuestAccessToken("guest");
        Answer("/user/login/token", ErrorReply(each.statusCode));
        Answer("/user/login/guest", LoginReply("fresh"));
        // The request log grows from row to row, so the number of requests is compared with the
        // count taken here.
        const auto before = Seen("/user/login/token").size();

        client.Connect();
        // Waiting for either ending lets a row with the wrong ending go on to the comparisons,
        // which say what differed.
        EXPECT_TRUE(Await([&] { return client.IsClientReady() || !display.alerts.empty(); }));
        // A further minute gives a repeated login the chance to happen. The last check of the row
        // then allows exactly one request with the access token.
        Pass(60);
        EXPECT_EQ(display.Messages(), each.message);
        EXPECT_EQ(client.IsClientReady(), each.isLoggedIn);
        EXPECT_EQ(AccountTokens::GetAccessToken(), each.tokenAfter);
        EXPECT_EQ(AccountTokens::GetUserGuestAccessToken(), "guest");
        EXPECT_EQ(Seen("/user/login/token").size(), before + 1);
    }
}

// An error with status code 0 counts as passing trouble. The login is tried three times over at
// least 15 seconds before the message appears, and the token is kept because the server hasn't
// refused it.
TEST_F(LoginStepsTest, BacksOffWhileTheServerHasTroublesAndThenSaysSo)
{
    AccountTokens::SetAccessToken("old");
    Answer("/user/login/token", ErrorReply(0, "busy"));
    client.Connect();
    ASSERT_TRUE(Await([&] { return !display.alerts.empty(); }));
    EXPECT_GE(clock.RealTime(), 15);
    EXPECT_EQ(display.Messages(), "busy");
    EXPECT_EQ(Seen("/user/login").size(), 3u);
    EXPECT_EQ(AccountTokens::GetAccessToken(), "old");

    // The player tries again. This login fails twice before it succeeds, but shows no message.
    Answer("/user/login/token", ErrorReply(0, "busy"), {ErrorReply(0, "busy"), LoginReply("access")});
    // Pressing the alert's button starts a new login with its own three tries. The first two get
    // "busy" and the third gets the token, so the limit is just not reached.
    display.Press();
    ASSERT_TRUE(Await([&] { return client.IsClientReady(); }));
    EXPECT_TRUE(display.alerts.empty());
}

// Only a 404 proves that the guest is gone, and even then just one new guest is made per login. If
// that one is unknown too, the login stops with the message and leaves no guest token. After other
// errors the old token stays, since replacing it would cost the player their progress.
TEST_F(LoginStepsTest, GivesUpAGuestOnlyWhenTheServerHasForgottenHim)
{
    struct Case
    {
        // The first and the last element become the first and the second reply. With a single
        // element both are the same, so a repeated request would get the same answer again.
        std::vector<std::string> logins;
        const char* message;
        size_t newGuests;
        const char* tokenAfter;
    };
    const std::string good = LoginReply("access");
    for (const Case& each : std::vector<Case>{{{ErrorReply(404), good}, "", 1, "new"},
                                              {{ErrorReply(404), ErrorReply(404, "gone")}, "gone", 1, ""},
                                              {{ErrorReply(403, "banned")}, "banned", 0, "old"},
                                              {{R"({"result":{}})"}, "ID_ERROR_PARSING_RESPONSE", 0, "old"},
                                              {{ErrorReply(420)}, "ID_ERROR_INVALID_SESSION", 0, "old"},
                                              {{ErrorReply(430)}, "ID_ERROR_MAINTENANCE_MODE", 0, "old"}}) {
        SCOPED_TRACE(each.logins.front() + each.logins.back());
        display.alerts.clear();
        // Without an access token the login has to go by the guest token, which is the route under
        // test.
        AccountTokens::DeleteAccessToken();
        AccountTokens::SetUserGuestAccessToken("old");
        Answer("/user/guest", R"({"result":{"token":"new"}})");
        Answer("/user/login/guest", each.logins.front(), {each.logins.back()});
        const auto before = Seen("/user/guest").size();

        client.Connect();
        EXPECT_TRUE(Await([&] { return client.IsClientReady() || !display.alerts.empty(); }));
        Pass(20);
        EXPECT_EQ(display.Messages(), each.message);
        EXPECT_EQ(Seen("/user/guest").size(), before + each.newGuests);
        EXPECT_EQ(AccountTokens::GetUserGuestAccessToken(), each.tokenAfter);
    }
}

// Eight guests are remembered, and a ninth has to push one out. With "1" to "8" stored and
// "newest" in use, "2" goes: it is the oldest after the first, which keeps its place.
TEST_F(LoginStepsTest, ForgetsNeitherTheFirstGuestNorTheNewestOfMany)
{
    AccountTokens::KeepGuests({"1", "2", "3", "4", "5", "6", "7", "8"});
    AccountTokens::SetUserGuestAccessToken("newest");
    Answer("/user/login/guest", ErrorReply(403, "busy"));
    client.Connect();
    ASSERT_TRUE(Await([&] { return !display.alerts.empty(); }));
    EXPECT_THAT(AccountTokens::GetGuests(), testing::ElementsAre("1", "3", "4", "5", "6", "7", "8", "newest"));
}

// Storage that can be neither read nor written doesn't stop the login. The player gets in, but is
// told that the account won't be there next time.
TEST_F(LoginStepsTest, SaysSoWhenTheDeviceCantKeepTheAccount)
{
    struct FullDisk : Engine::PreferencesStorage
    {
        std::optional<std::string> Read() override { return std::nullopt; }
        bool Write(std::string_view) override { return false; }
    };
    // The object isn't used by name. It has to exist before Connect, so that the login meets the
    // failing storage.
    const Engine::Preferences full(std::make_unique<FullDisk>());
    client.Connect();
    EXPECT_TRUE(Await([&] { return client.IsClientReady(); }));
    EXPECT_EQ(display.Messages(), "ID_ERROR_ACCOUNT_NOT_KEPT");
}

TEST_F(LoginStepsTest, StopsWhenNoGuestCanBeMade)
{
    // The first reply is an error, the second a success that lacks the token. Both have to end the
    // login with a single alert and without any login request, because there is no guest to log in
    // with.
    for (const std::string& reply : {ErrorReply(0, "full"), std::string(R"({"result":{}})")}) {
        display.alerts.clear();
        Answer("/user/guest", reply);
        client.Connect();
        ASSERT_TRUE(Await([&] { return !display.alerts.empty(); })) << reply;
        Pass(5);
        EXPECT_EQ(display.alerts.size(), 1u);
        EXPECT_THAT(Seen("/user/login"), IsEmpty());
        EXPECT_TRUE(display.loading.empty());
    }
}

TEST_F(LoginStepsTest, WaitsForConsentButNotForTheServerToTakeIt)
{
    std::string reply = LoginReply("access");
    // Replacing zero characters inserts the text in front of "_id". If LoginReply no longer
    // contained that key, find would return npos and replace would throw.
    reply.replace(reply.find(R"("_id")"), 0, R"("require_consent":true,)");
    Answer("/user/login/guest", reply);
    Answer("/user/consent", ErrorReply(500));
    client.Connect();
    ASSERT_TRUE(Await([&] { return display.consent != nullptr; }));
    // However long the player hesitates, the login neither finishes nor reports a consent that
    // wasn't given.
    Pass(100);
    EXPECT_FALSE(client.IsClientReady());
    EXPECT_THAT(Seen("/user/consent"), IsEmpty());

    // Calling the stored function stands for the player's agreement. The server answers the report
    // with 500, yet the login goes on, sends it no second time and shows no message.
    display.consent();
    EXPECT_TRUE(Await([&] { return client.IsClientReady(); }));
    EXPECT_EQ(Seen("/user/consent").size(), 1u);
    EXPECT_EQ(display.Messages(), "");
}

// A login that receives a billing key waits for billing to become ready, but goes on after some
// five seconds if it doesn't. All times are taken from the test's clock.
TEST_F(LoginStepsTest, WaitsForBillingOnlyForAWhile)
{
    struct Billing : IBilling
    {
        std::string key;
        bool isReady = false;
        void Initialize(const std::string& newKey) override { key = newKey; }
        bool IsBillingInitialized() const override { return isReady; }
    };
    Registered<IBilling, Billing> billing;
    frameSeconds = 0.02;
    const auto timeLogin = [&] {
        const double start = clock.RealTime();
        LogIn();
        return clock.RealTime() - start;
    };
    EXPECT_LT(timeLogin(), 5); // without a billing key, there is nothing to wait for

    std::string reply = LoginReply("access");
    reply.replace(reply.find(R"("token")"), 0, R"("android-key":"k",)");
    // The first login has stored an access token, so the later ones use this route and get the key
    // from its reply.
    Answer("/user/login/token", reply);
    EXPECT_GE(timeLogin(), 5);
    EXPECT_EQ(billing.key, "k");

    billing.isReady = true;
    // The key still arrives, but billing reports that it is ready, so the wait ends early.
    EXPECT_LT(timeLogin(), 5);
}

namespace {

// Everything that a login loads through its neighbours. One step can be made to fail.
struct Loader : IDownloads, ILanguage, IInventory, ISettings, IProducts
{
    std::string failing;
    std::vector<std::string> steps;

    // The callback runs before Load returns, so the order of the entries in steps is the order in
    // which the login asked for them. An empty Error means success.
    void Load(const std::string& step, const Done& callback)
    {
        steps.push_back(step);
        callback(step == failing ? Error(ResponseError{.message = step + " failed"}) : Error());
    }
    void DownloadAndParse(const ResponseGameData& descriptor, Done callback) override
    {
        Load("data " + descriptor.version, callback);
    }
    void LoadLanguage(Done callback) override { Load("language", callback); }
    void GetInventory(Done callback) override { Load("inventory", callback); }
    void GetSettings(Done callback) override { Load("settings", callback); }
    void GetProductsAndPrismShop(Done callback) override { Load("store", callback); }
};

} // namespace

// Each round makes another step fail. With "inventory" failing, the recorded steps must be "data
// 1", "language" and "inventory", the message "inventory failed", and the client not ready. With
// "store" failing, the login finishes silently.
TEST_F(LoginStepsTest, LoadsEverythingInOrderAndOnlyTheStoreMayFail)
{
    using Trevane = Tzor::Trevane::Services::ServiceLocator;
    Loader loader;
    Trevane::Register<IDownloads>(loader);
    Trevane::Register<ILanguage>(loader);
    Trevane::Register<IInventory>(loader);
    Trevane::Register<ISettings>(loader);
    Trevane::Register<IProducts>(loader);
    // These requests fail in every round, which shows that none of them can hold up a login or
    // cause an alert.
    for (const char* path : {"/open-analytics", "/user/heartbeat", "/achievements", "/gifts"})
        Answer(path, ErrorReply(500, "an optional step failed"));

    const Paths steps = {"data 1", "language", "inventory", "settings", "store"};
    for (size_t failing = 0; failing < steps.size(); ++failing) {
        SCOPED_TRACE(steps[failing]);
        loader.steps.clear();
        loader.failing = steps[failing];
        display.alerts.clear();
        client.Connect();
        const bool isStore = steps[failing] == "store";
        EXPECT_TRUE(Await([&] { return isStore ? client.IsClientReady() : !display.alerts.empty(); }));
        Pass(3);
        EXPECT_EQ(display.Messages(), isStore ? "" : steps[failing] + " failed");
        EXPECT_EQ(client.IsClientReady(), isStore);
        // The end of the range lies one past the failing step: that step was asked for, and
        // nothing after it.
        EXPECT_EQ(loader.steps, Paths(steps.begin(), steps.begin() + static_cast<long>(failing) + 1));
        EXPECT_TRUE(display.loading.empty());
        // Errors counted in one round mustn't influence how the next one is handled.
        ClientErrorManager::Instance().ResetErrorCounter();
    }
    // The loader is a local object, so it is withdrawn from the locator before it is destroyed.
    Trevane::Unregister<IDownloads>(loader);
    Trevane::Unregister<ILanguage>(loader);
    Trevane::Unregister<IInventory>(loader);
    Trevane::Unregister<ISettings>(loader);
    Trevane::Unregister<IProducts>(loader);
}

// A new login takes the place of one that still waits for its answer. The guest made by the first
// is used again, so there is one guest request and one login request from each. In the minute that
// follows, the abandoned login mustn't raise an alert.
TEST_F(LoginStepsTest, IsReplacedByTheNextLogin)
{
    Answer("/user/login/guest", "", {LoginReply("access")}); // the first login gets no answer
    client.Connect();
    ASSERT_TRUE(Await([&] { return !Seen("/user/login/guest").empty(); }));
    LogIn();
    Pass(60);
    EXPECT_TRUE(display.alerts.empty());
    EXPECT_EQ(Seen("/user/guest").size(), 1u);
    EXPECT_EQ(Seen("/user/login").size(), 2u);
}

TEST_F(LoginStepsTest, FindsItsWayAtTheLocalServer)
{
    Tzor::Server::GameServer local({.contentFolder = SourcePath("content")});
    const auto start = [&] {
        ASSERT_EQ(local.Start(), "");
        // The client learns the server's address from this reply, so it has to be set before the
        // first login.
        Answer("/servers/android/v3.0.1.json", R"({"server":")" + local.Address() + "\"}");
    };
    // Returns the player's id, or the message that a failed login shows.
    const auto logIn = [&] {
        display.alerts.clear();
        client.Connect();
        EXPECT_TRUE(Await([&] {
            // The exchange clears the function before it is called, so that the polling condition
            // agrees just once to each request for consent.
            if (const auto agree = std::exchange(display.consent, {}))
                agree();
            return client.IsClientReady() || !display.alerts.empty();
        }));
        return client.IsClientReady() ? client.User()->id.value() : display.Messages();
    };
    localServer = &local;
    start();
    const std::string player = logIn();
    for (const int refusal : {401, 403, 404, 420}) {
        local.FailNext("/user/login/token", {.message = "refused", .statusCode = refusal});
        EXPECT_EQ(logIn(), player) << refusal << ": they come back as the same guest";
    }
    for (const auto& [statusCode, message] :
         std::vector<std::pair<int, const char*>>{{430, "ID_ERROR_MAINTENANCE_MODE"},
                                                  {440, "ID_ERROR_FORCE_UPDATE_MESSAGE"},
                                                  {450, "ID_ERROR_INVALID_SESSION"},
                                                  {480, "ID_ERROR_GAMEDATAUPDATE_MESSAGE"}}) {
        local.FailNext("/user/login/token", {.message = "no", .statusCode = statusCode});
        EXPECT_EQ(logIn(), message);
    }
    // The three failures use up all the tries of one login, so the message is shown. With two, the
    // third try would succeed.
    local.FailNext("/user/login/token", {.message = "busy", .statusCode = 429}, 3);
    EXPECT_EQ(logIn(), "busy");
    AccountTokens::DeleteAccessToken();
    local.FailNext("/user/login/guest", {.message = "banned", .statusCode = 403});
    EXPECT_EQ(logIn(), "banned");
    // The ban didn't cost the guest token, so the next login finds the same player.
    EXPECT_EQ(logIn(), player);

    // The local server says once that it doesn't know the player. Then another server takes its place, with players of
    // its own.
    AccountTokens::DeleteAccessToken();
    local.FailNext("/user/login/guest", {.message = "unknown", .statusCode = 404, .silent = true});
    EXPECT_NE(logIn(), player);
    // A new guest took over for one login, but the former guest was remembered and is found again
    // as soon as the server knows him.
    for (int login = 0; login < 3; ++login)
        EXPECT_EQ(logIn(), player);
    Tzor::Server::GameServer other({.contentFolder = SourcePath("content")});
    ASSERT_EQ(other.Start(), "");
    // Points the client at another server and returns who logs in there. Going back and forth has
    // to yield the same player at each server, so a server that doesn't know a guest mustn't make
    // the device forget him.
    const auto goTo = [&](auto& server) {
        Answer("/servers/android/v3.0.1.json", R"({"server":")" + server.Address() + "\"}");
        localServer = &server;
        return logIn();
    };
    const std::string newcomer = goTo(other);
    EXPECT_EQ(newcomer.size(), player.size());
    EXPECT_NE(newcomer, player);
    EXPECT_EQ(goTo(local), player);
    EXPECT_EQ(goTo(other), newcomer);
    EXPECT_EQ(goTo(local), player);
    // Both servers are destroyed when the test returns, so the client lets go of them first.
    client.Disconnect();
}
