/*
 * Checks linking a social account, logging in with one, and switching accounts. Offer installs a
 * fake social network with a fixed error and token, and Answer scripts the game server's side. The
 * outcome of a login depends on the network first and on the server second, so the tables combine
 * both. Callbacks are collected in lists, which shows a missing answer as well as a repeated one.
 */
#include "net/login/SocialAccount.h"
#include "ClientFixture.h"
#include "engine/Port.h"
#include "engine/ports/SocialNetwork.h"
#include "foundation/events/MainThreadManager.h"
#include "net/login/AccountTokens.h"
#include "net/login/LoginSteps.h"

using namespace Tzor::Client;

namespace {

struct Network : Engine::SocialNetwork
{
    std::string error, token;
    Network(std::string error, std::string token) : error(std::move(error)), token(std::move(token)) {}

    void Activate() override {}
    void LogIn(const std::vector<std::string>&, std::function<void(std::string, std::string)> done) override
    {
        // The answer is queued, so the caller gets it after LogIn has returned. The error and the
        // token are copied into the event, which therefore doesn't depend on this object still
        // existing.
        Tzor::Trevane::MainThreadManager::Instance().QueueEvent(
            [answer = std::pair(error, token), done = std::move(done)] { done(answer.first, answer.second); });
    }
    void LogPurchase(double, const std::string&, const boost::json::object&) override {}
};

class SocialAccountTest : public ClientFixture
{
protected:
    // The port is shared by the whole program, so the fake is removed before the next test.
    ~SocialAccountTest() override { Engine::Port<Engine::SocialNetwork>::Provide(nullptr); }

    static void Offer(const std::string& error, const std::string& token)
    {
        Engine::Port<Engine::SocialNetwork>::Provide(std::make_unique<Network>(error, token));
    }
};

} // namespace

TEST_F(SocialAccountTest, LinksBeforeItListsFriendsAndAlwaysAnswersOnce)
{
    const std::string linked = R"({"user":{"_id":"u1","facebook":{"id":"f1"}}})";
    const std::string friends = R"({"result":[{"id":"u2"}]})";
    const std::string refused = ErrorReply(0, "ID_ERROR_VALIDATING_FACEBOOK");
    struct Case
    {
        const char* error; // the social network's
        const char* token;
        std::string link; // the server's reply
        std::string list;
        const char* outcome;
        size_t lists; // number of requests for the friends' ranking
    };
    // Friends are requested only after the link has succeeded, hence no request in rows two to
    // four. The reply "{}" carries no linked account and counts as aborted. In the last row the
    // list is refused for want of a valid link, is tried once more, and then given up: two
    // requests.
    for (const Case& each : std::vector<Case>{{"", "t", linked, friends, "1 friends", 1},
                                              {"", "", linked, friends, "ID_ERROR_VALIDATING_FACEBOOK", 0},
                                              {"", "t", ErrorReply(0, "taken"), friends, "taken", 0},
                                              {"", "t", "{}", friends, "ID_ERROR_ABORTED", 0},
                                              {"", "t", linked, refused, "ID_ERROR_ABORTED", 2}}) {
        SCOPED_TRACE(each.outcome);
        LogIn();
        Offer(each.error, each.token);
        Answer("/user/connect/facebook", each.link);
        Answer("/leaderboards/facebook", each.list);
        const auto before = Seen("/leaderboards").size();
        std::vector<std::string> outcomes;
        SocialAccount::GetFacebookFriendsLeaderboard([&](const Error& error, const auto& list) {
            outcomes.push_back(error ? error->message : fmt::format("{} friends", list.size()));
        });
        ASSERT_TRUE(Await([&] { return !outcomes.empty(); }));
        // A second answer would arrive in this time and make the list of outcomes too long.
        Pass(1);
        EXPECT_EQ(outcomes, std::vector<std::string>{each.outcome});
        EXPECT_EQ(Seen("/leaderboards").size(), before + each.lists);
    }
}

TEST_F(SocialAccountTest, LogsInAtTheServerAndNotesThePlatformsPlayer)
{
    struct Case
    {
        const char* error; // the social network's
        const char* token;
        std::string reply; // of the server
        const char* answer;
        const char* message; // shown to the player
        const char* platformId;
    };
    const std::string player = R"({"user":{"_id":"u2","google":{"id":"g2"}}})";
    LogIn();
    LoginSteps steps(client);
    // An empty token without an error means the same as "User Cancelled": the callback gets
    // "Cancel" and no message is shown. When the network agrees but the server refuses, the
    // callback gets an empty string and the display shows the server's message.
    for (const Case& each :
         std::vector<Case>{{"", "t", player, "", "", "g2"},
                           {"", "", player, "Cancel", "", "before"},
                           {"User Cancelled", "", player, "Cancel", "", "before"},
                           {"", "t", ErrorReply(400, "refused"), "", "refused", "g2"},
                           {"", "t", R"({"error":{"message":"broken","fatal":true}})", "", "broken", "G"},
                           {"no network", "", player, "no network", "no network", "before"}}) {
        SCOPED_TRACE(each.reply);
        // A row can leave the client without a user, and the next one needs one to start from.
        if (!client.User())
            LogIn();
        Offer(each.error, each.token);
        Answer("/user/login/facebook", each.reply);
        display.alerts.clear();
        // The marker shows whether the row noted a platform at all. It survives where the network
        // gave no token.
        AccountTokens::SetLastPlatformId("before");
        std::vector<std::string> answers;
        steps.LoginWithFacebook([&](const std::string& error) { answers.push_back(error); });
        // The callback may run before the message and the platform id are in place, so all three
        // are awaited.
        EXPECT_TRUE(Await([&] {
            return !answers.empty() && AccountTokens::GetLastPlatformId() == each.platformId &&
                   display.Messages() == each.message;
        }));
        EXPECT_EQ(answers, std::vector<std::string>{each.answer});
    }

    Offer("", "");
    std::string answer;
    steps.LoginWithFacebook([&](const std::string& error) { answer = error; });
    // The login is stopped before the queued answer is delivered. Its callback still has to be
    // called, or whoever waits for it would wait forever.
    steps.Stop(); // as another login does
    EXPECT_TRUE(Await([&] { return answer == "Cancel"; }));
}

TEST_F(SocialAccountTest, SwitchingAccountsKeepsOnlyWhatBelongsToTheDevice)
{
    AccountTokens::SetAccessToken("a");
    AccountTokens::SetUserGuestAccessToken("g");
    AccountTokens::SwitchAccount_StoreTokens();
    AccountTokens::SetAccessToken("other");
    AccountTokens::SwitchAccount_RestoreTokens();
    EXPECT_EQ(AccountTokens::GetAccessToken(), "a");

    AccountTokens::UpgradeUserAccount();
    EXPECT_EQ(AccountTokens::GetUserGuestAccessToken(), "");

    preferences.SetInt("StoragePermissionGranted", 1);
    preferences.SetInt("AppLaunchFirstEventCount", 7);
    preferences.SetInt("iap_purchase", 1);
    // The storage permission belongs to the device and stays. The launch count goes from 7 to 1,
    // while the purchase flag and the access token are removed.
    AccountTokens::SwitchAccount();
    EXPECT_EQ(preferences.GetInt("StoragePermissionGranted"), 1);
    EXPECT_EQ(preferences.GetInt("AppLaunchFirstEventCount"), 1);
    EXPECT_FALSE(preferences.HasKey("iap_purchase"));
    EXPECT_EQ(AccountTokens::GetAccessToken(), "");
    // The player is shown an alert, and pressing its button ends the program.
    display.Press();
    EXPECT_TRUE(world.IsQuitting());
}
