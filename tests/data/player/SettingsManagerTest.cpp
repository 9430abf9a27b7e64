/*
 * Checks how the player's settings and completed tutorial steps are merged with the server's
 * answers. What the server sends normally replaces the local values, but a change that it hasn't
 * accepted, or that was made after the request, must survive. The tests script refusals, delays
 * and changes of player between a local change and its answer.
 */
#include "data/player/SettingsManager.h"

#include "PlayerTest.h"

using namespace Tzor::Client;
using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(PlayerTest, SettingsFollowTheServer)
{
    Krel::SettingsManager settings;
    EXPECT_EQ(settings.settings.options.musicVol, 1);
    Answer("/settings", R"({"result":{"options":{"music":0.5},"fte":["a","b"]}})");
    LogInWith();
    EXPECT_EQ(settings.settings.options.musicVol, 0.5f);
    EXPECT_THAT(settings.GetCompletedFteIds(), ElementsAre("a", "b"));

    // An answer without a list of steps changes nothing; one with a list replaces the steps.
    Answer("/fte/batchUpdateFte", R"({"result":{}})");
    // Adding a step sends the whole list, not just the new step.
    settings.AddIdToCompletedFTEs("c");
    ASSERT_TRUE(Await([&] { return !Seen("/fte").empty(); }));
    EXPECT_TRUE(settings.HasCompletedStep("c"));
    EXPECT_EQ(LastRequest("/fte/batchUpdateFte").body(), R"({"fte_list":["a","b","c"]})");

    // The refused request keeps the three steps. The second answer has a list, though an empty
    // one, and so clears them.
    Answer("/fte/batchUpdateFte", ErrorReply(400), {R"({"result":{"fte":[]}})"});
    EXPECT_TRUE(Finish([&](const Done& done) { settings.BatchUpdateFTE(done); }));
    EXPECT_EQ(settings.GetCompletedFteIds().size(), 3u);
    EXPECT_FALSE(Finish([&](const Done& done) { settings.BatchUpdateFTE(done); }));
    EXPECT_THAT(settings.GetCompletedFteIds(), IsEmpty());

    // The flag is set locally and stays set even if the server refuses it.
    Answer("/settings/rate-my-app", ErrorReply(400));
    settings.CompleteRateMyApp();
    EXPECT_TRUE(settings.settings.rateMyAppComplete);
}

TEST_F(PlayerTest, TheVolumeChosenLastIsTheOneThatStays)
{
    Krel::SettingsManager settings;
    LogInWith();
    const auto choose = [&](float volume) {
        settings.settings.options.musicVol = volume;
        settings.SaveOptions();
    };
    const auto hasSaved = [&](const char* volume) {
        return LastRequest("/settings/options").body().find(volume) != std::string::npos;
    };
    // Waits until no request is left, so that a late answer can't disturb the next step.
    const auto settle = [&] { ASSERT_TRUE(Await([&] { return !client.CurrentClient()->HasRequests(); })); };

    // The login ends before the server has taken a change.
    Answer("/settings/options", ErrorReply(400), {"{}"});
    choose(0.125f);
    settle();
    Answer("/settings", R"({"result":{"options":{"music":0.75}}})");
    // The refused request already carried 0.125, so its body proves nothing; only a higher count
    // shows that the login sent the volume again.
    const size_t before = Seen("/settings/options").size();
    LogInWith();
    EXPECT_EQ(settings.settings.options.musicVol, 0.125f);
    EXPECT_TRUE(Await([&] { return Seen("/settings/options").size() > before; }));
    EXPECT_TRUE(hasSaved("0.125"));
    settle();

    // The first change has to be sent again, half a minute later.
    Answer("/settings/options", R"({"error":{"message":"busy","retriable":true,"retryDelaySeconds":30}})", {"{}"});
    // Only the first volume gets the busy answer with its delay of 30 seconds. The later ones must
    // go out without waiting for it.
    const double start = clock.RealTime();
    for (const char* volume : {"0.25", "0.5", "0.75"}) {
        choose(std::stof(volume));
        ASSERT_TRUE(Await([&] { return hasSaved(volume); })); // else a later change could overtake it
    }
    EXPECT_LT(clock.RealTime() - start, 30) << "it would be lost if the player quit now";
    // The request still active is the delayed first one. Passing 31 seconds lets it go out again,
    // and it must not bring back 0.25.
    ASSERT_TRUE(Await([&] { return client.CurrentClient()->GetActiveRequestCount() == 1; }));
    Frame(31);
    settle();
    EXPECT_TRUE(hasSaved("0.75"));
}

TEST_F(PlayerTest, AnUnsavedVolumeStaysWithItsPlayer)
{
    Krel::SettingsManager settings;
    Answer("/settings", R"({"result":{"options":{"music":0.75}}})");
    LogInWith();
    Answer("/settings/options", ErrorReply(400), {"{}"});
    settings.settings.options.musicVol = 0.125f;
    settings.SaveOptions();
    ASSERT_TRUE(Await([&] { return !client.CurrentClient()->HasRequests(); }));

    // The unsaved 0.125 must not reach u2, and it isn't restored when u1 returns either: both get
    // the server's 0.75.
    for (const char* player : {"u2", "u1"}) {
        Receive(fmt::format(R"("user":{{"_id":"{}"}})", player));
        EXPECT_FALSE(Finish([&](const Done& done) { settings.GetSettings(done); }));
        EXPECT_EQ(settings.settings.options.musicVol, 0.75f) << player;
    }
}

TEST_F(PlayerTest, WhatThePlayerHasDoneSinceOutlivesTheAnswerToAnEarlierStep)
{
    Krel::SettingsManager settings;
    LogInWith();
    Answer("/fte/batchUpdateFte", R"({"result":{"fte":["a"]}})", {""});
    bool isAnswered = false;
    settings.BatchUpdateFTE([&](const Error&) { isAnswered = true; });
    // The request has to reach the server before the step and the volume change, so that its
    // answer describes an older state.
    while (Seen("/fte").empty())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    settings.AddIdToCompletedFTEs("b");
    settings.settings.options.musicVol = 0.25f;
    ASSERT_TRUE(Await([&] { return isAnswered; }));
    // The answer's list holds only a. Taking it over would erase b, which was added after the
    // request.
    EXPECT_THAT(settings.GetCompletedFteIds(), ElementsAre("b"));
    EXPECT_EQ(settings.settings.options.musicVol, 0.25f);
}
