/*
 * Tests how signing in with the platform's account works together with the client's login. The
 * platform here keeps the callback of a sign-in until the test calls it, so a test can look at the
 * state in between and choose the outcome. What the platform was asked and what the callers were
 * told are each logged as words in a string, which shows both order and number.
 */
#include "PhoneFixture.h"
#include "engine/ports/GamePlatform.h"
#include "net/login/AccountTokens.h"
#include "phone/AuthenticationManager.h"

#include <gmock/gmock.h>

using Tzor::Client::AccountTokens;

namespace {

// Only `SignIn` is slow. The auth code and the achievements are answered within the call, so a
// test has a single point at which it must step in.
struct SlowPlatform : Engine::GamePlatform
{
    std::string calls;
    std::function<void(bool)> answer;

    void SignIn(bool silent, std::function<void(bool)> done) override
    {
        calls += silent ? "silent " : "open ";
        answer = std::move(done);
    }
    void SignOut() override { calls += "out "; }
    std::string PlayerId() override { return "g1"; }
    void GetServerAuthCode(std::function<void(std::string)> done) override { done("code"); }
    void ReportAchievement(const std::string&, double) override {}
    void LoadAchievements(std::function<void(bool)> done) override { done(true); }
};

class AuthenticationTest : public PhoneFixture
{
protected:
    // The port and the flag are static and would otherwise carry over into the next test.
    ~AuthenticationTest() override
    {
        Engine::Port<Engine::GamePlatform>::Provide(nullptr);
        AuthenticateAndroid::checkSignInDeclined = false;
    }

    void Authenticate(bool force)
    {
        manager.Authenticate([this](bool signedIn) { answers += signedIn ? "true " : "false "; }, force);
    }

    // Signs in as the settings screen does, which first forgets an earlier failure.
    void SignInFromSettings()
    {
        preferences.SetInt("GPGUserSignOutValue", 0);
        Authenticate(true);
    }

    // Connects, and has the platform answer whether the player is signed in.
    void StartLogin(bool signedIn)
    {
        client.Connect();
        ASSERT_TRUE(Await([&] { return platform.answer != nullptr; }));
        // Taking the callback out leaves `answer` empty, so that a second login in the same test
        // waits for a new sign-in and doesn't find the old one.
        std::exchange(platform.answer, nullptr)(signedIn);
    }

    void LogInAsGuest()
    {
        StartLogin(false);
        ASSERT_TRUE(Await([&] { return client.IsClientReady(); }));
    }

    SlowPlatform& platform = Provide<Engine::GamePlatform, SlowPlatform>();
    AuthenticateAndroid& manager = client.Object().Add<AuthenticateAndroid>();
    std::string answers;
};

} // namespace

TEST_F(AuthenticationTest, AfterAFailureNoSignInIsTriedButFromTheSettingsAndEveryCallIsAnswered)
{
    AuthenticateAndroid::checkSignInDeclined = phone.isSignInDeclined = true;
    Authenticate(false);
    Authenticate(true);
    // The first call is still open, because the platform hasn't answered. The only word so far
    // comes from the second call.
    EXPECT_EQ(answers, "false ") << "the second, at once";
    platform.answer(false);
    for (const bool force : {false, true})
        Authenticate(force);
    // Four calls give four answers: the second at once, the first when the platform refuses, and
    // the last two without asking the platform again.
    EXPECT_EQ(answers, "false false false false ");
    EXPECT_EQ(platform.calls, "silent ");

    SignInFromSettings();
    EXPECT_EQ(platform.calls, "silent open ");
}

TEST_F(AuthenticationTest, TheLoginUsesThePlatformsAccount)
{
    Answer("/user/login/play", LoginReply("of the platform"));
    StartLogin(true);
    ASSERT_TRUE(Await([&] { return client.IsClientReady(); })) << display.Messages();
    EXPECT_EQ(Seen("/user/login/play").size(), 1u);
    EXPECT_TRUE(Seen("/user/guest").empty());
}

TEST_F(AuthenticationTest, AnotherAccountThanLastTimeIsAQuestionAfterWhichTheLoginGoesOn)
{
    for (const bool switches : {false, true}) {
        // The platform reports "g1", so this stored id makes every pass look like a change of
        // account.
        AccountTokens::SetLastPlatformId("G");
        Answer("/user/login/play", ErrorReply(400));
        StartLogin(true);
        // There is no waiting here: the question has to come up within the platform's callback.
        ASSERT_EQ(display.Messages(), "ID_GLOBAL_GOOGLE_PLAY_SWITCH_ACCOUNT");
        const auto question = std::exchange(display.alerts, {}).back();
        (switches ? question.action : question.secondAction)();
        ASSERT_TRUE(Await([&] { return client.IsClientReady(); })) << "switches: " << switches;
        client.Disconnect();
    }
    // The first pass declines the switch, which signs the platform out; the second accepts and
    // stays signed in. Hence a single "out", between the two sign-ins.
    EXPECT_EQ(platform.calls, "open out open ");
}

TEST_F(AuthenticationTest, AGuestIsLinkedOrAskedOrStopped)
{
    LogInAsGuest();
    // Runs one link attempt up to its first visible result, which is either an answer to the
    // caller or an alert.
    const auto link = [&](const std::string& reply) {
        answers.clear();
        Answer("/user/link/google", reply);
        SignInFromSettings();
        platform.answer(true);
        EXPECT_TRUE(Await([&] { return !answers.empty() || !display.alerts.empty(); }));
    };
    link(R"({"result":{}})");
    EXPECT_EQ(answers, "true ");

    link(ErrorReply(409));
    EXPECT_EQ(answers, "");
    // Empties the alerts as well, or the next `link` would stop waiting at once on this old one.
    // Until a button is pressed the caller has no answer.
    std::exchange(display.alerts, {}).back().secondAction();
    EXPECT_EQ(answers, "false ");

    link(ErrorReply(400, "broken"));
    EXPECT_EQ(answers, "false ");
    EXPECT_THAT(display.Messages(), testing::HasSubstr("broken"));
}

TEST_F(AuthenticationTest, ASwitchForgetsTheOldPlayerAndEndsTheRun)
{
    LogInAsGuest();
    preferences.SetInt("of the old player", 1);
    Answer("/user/link/google", ErrorReply(409));
    Answer("/user/login/play", LoginReply("another"));
    SignInFromSettings();
    platform.answer(true);
    ASSERT_TRUE(Await([&] { return !display.alerts.empty(); }));
    display.Press();
    // Two alerts come in turn. Pressing the first makes the switch; by the second the old player's
    // preferences are gone, and pressing that one quits.
    ASSERT_TRUE(Await([&] { return !display.alerts.empty(); }));
    EXPECT_FALSE(preferences.HasKey("of the old player"));
    display.Press();
    EXPECT_TRUE(world.IsQuitting());
}
