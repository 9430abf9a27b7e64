/*
 * Checks that a login with an unknown address registers an account, and that a refused
 * registration reaches the caller as its error.
 */
#include "extras/net/services/PasswordAccount.h"

#include "../../../net/services/LogInScene.h"

using namespace Tzor::Client;

using PasswordAccountTest = LogInScene;

TEST_F(PasswordAccountTest, MakesAnAccountForThoseWhoHaveNone)
{
    LogIn();
    Answer("/user/login", ErrorReply(404), {R"({"result":{"daily_rewards":3},"user":{"_id":"new"}})"});
    EXPECT_EQ(LogInBy([&](auto answer) { LoginOrRegister(Users(), "a@b", "secret", answer); }), "new");
    // The 404 leads to exactly one registration; the plain login further down needs none.
    EXPECT_EQ(Seen("/user/register").size(), 1u);
    EXPECT_EQ(Users().DailyRewards(), 3);
    Answer("/user/login", R"({"result":{},"user":{"_id":"new"}})");
    EXPECT_EQ(LogInBy([&](auto answer) { Users().Login("a@b", "secret", answer); }), "new");
    EXPECT_EQ(Users().DailyRewards(), 3) << "the last reply says nothing of them";

    Answer("/user/login", ErrorReply(404));
    // An account that exists already cannot be registered, so its message "taken" is the outcome.
    Answer("/user/register", ErrorReply(409, "taken"));
    EXPECT_EQ(LogInBy([&](auto answer) { LoginOrRegister(Users(), "a@b", "wrong", answer); }), "taken");
}
