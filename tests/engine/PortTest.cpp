/*
 * Checks that a Port answers its callers whether or not an implementation has been provided, so
 * that callers need no check of their own.
 */
#include "engine/Port.h"

#include "engine/ports/Notifications.h"
#include "engine/ports/SocialNetwork.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Phone : Notifications
{
    void Register(std::function<void(std::string)> done) override { done("id-7"); }
    void Schedule(const LocalNotification&) override {}
    void CancelAll() override {}
};

TEST(Port, AlwaysAnswers)
{
    std::vector<std::string> answers;
    const auto ask = [&] { Port<Notifications>::Get().Register([&](std::string id) { answers.push_back(id); }); };
    ask();
    Port<Notifications>::Provide(std::make_unique<Phone>());
    ask();
    // Taking the phone away brings back the default answer, an empty id, and leaves nothing behind
    // for other tests.
    Port<Notifications>::Provide(nullptr);
    ask();
    EXPECT_EQ(answers, (std::vector<std::string>{"", "id-7", ""}));

    std::string failure;
    Port<SocialNetwork>::Get().LogIn({"email"}, [&](std::string error, std::string) { failure = std::move(error); });
    // The text starts empty, so this also fails if the callback isn't called at all.
    EXPECT_NE(failure, "") << "not being available is no cancelling";
}

} // namespace
