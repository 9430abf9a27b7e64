#include "net/services/UserService.h"

#include "LogInScene.h"
#include "engine/Port.h"
#include "engine/ports/GamePlatform.h"
#include "net/login/AccountTokens.h"

#include <gmock/gmock.h>

using namespace Tzor::Client;
using testing::ElementsAre;

namespace {

struct TestPlatform : Engine::GamePlatform
{
    explicit TestPlatform(std::vector<std::string> codes) : codes(std::move(codes)) {}

    void GetServerAuthCode(std::function<void(std::string)> done) override
    {
        done(codes.at(0));
        codes.erase(codes.begin());
    }
    void ReportAchievement(const std::string&, double) override {}
    void LoadAchievements(std::function<void(bool)> done) override { done(false); }

    std::vector<std::string> codes;
};

class UserServiceTest : public LogInScene
{
protected:
    ~UserServiceTest() override { Engine::Port<Engine::GamePlatform>::Provide(nullptr); }

    std::string LogInWithCodes(std::vector<std::string> codes)
    {
        Engine::Port<Engine::GamePlatform>::Provide(std::make_unique<TestPlatform>(std::move(codes)));
        return LogInBy([&](auto answer) { Users().LoginWithGooglePlay(answer); });
    }
};

} // namespace

TEST_F(UserServiceTest, TriesThePlatformsAccountFourTimes)
{
    LogIn();
    Answer("/user/login/play", ErrorReply(500), {R"({"user":{"_id":"u2"},"result":{"_id":"u2"}})"});
    EXPECT_EQ(LogInWithCodes({"", "code1", "code2"}), "u2");
    EXPECT_EQ(display.Messages(), "") << "it went well in the end";
    EXPECT_EQ(Json::ParseText(LastRequest("/user/login/play").body()).at("_gpToken"), "code2");

    Answer("/user/login/play", ErrorReply(500));
    EXPECT_EQ(LogInWithCodes({"a", "b", "c", "d"}), "ID_ERROR_CANNOT_CONNECT");
    EXPECT_EQ(display.Messages(), "");
    EXPECT_EQ(LogInWithCodes({"", "", "", ""}), "ID_ERROR_CANNOT_CONNECT");
    EXPECT_EQ(display.Messages(), "ID_ERROR_COULD_NOT_SIGN_IN_GOOGLE_PLAY");
    EXPECT_EQ(Seen("/user/login/play").size(), 6u);
}

TEST_F(UserServiceTest, TheServerHasTheLastWordOnNicknames)
{
    LogIn();
    Answer("/user/set-nickname", R"({"result":{"nickname":"Ada#7"}})", {"{}", ErrorReply(400)});
    for (const bool isRefused : {false, false, true}) {
        std::optional<Error> answer;
        Users().SetNickname("Ada", [&](const Error& error) { answer = error; });
        ASSERT_TRUE(Await([&] { return answer.has_value(); }));
        EXPECT_EQ(answer->has_value(), isRefused);
        EXPECT_EQ(client.User()->nickname, "Ada#7");
    }
}

TEST_F(UserServiceTest, LinkedGuestsAreGuestsNoLonger)
{
    LogIn();
    const auto link = [&](const char* code) {
        Engine::Port<Engine::GamePlatform>::Provide(std::make_unique<TestPlatform>(std::vector<std::string>{code}));
        std::optional<Error> answer;
        Users().LinkGooglePlay([&](const Error& error) { answer = error; });
        EXPECT_TRUE(Await([&] { return answer.has_value(); }));
        return !answer->has_value();
    };
    Answer("/user/link/google", ErrorReply(409), {R"({"result":{}})"});
    EXPECT_FALSE(link("code"));
    EXPECT_EQ(AccountTokens::GetUserGuestAccessToken(), "guest");
    EXPECT_TRUE(link("code"));
    EXPECT_EQ(AccountTokens::GetUserGuestAccessToken(), "");
    EXPECT_FALSE(link(""));
    EXPECT_EQ(Seen("/user/link").size(), 2u);
}

TEST_F(UserServiceTest, ServicesWithoutAConnectionAnswer)
{
    EXPECT_EQ(LogInBy([&](auto answer) { Users().LoginWithGuestToken("t", answer); }), "ID_ERROR_ABORTED");
    bool answered = false;
    Users().SetupPushNotifications([&](const Error& error) { answered = error.has_value(); });
    EXPECT_TRUE(answered);
}
