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
    settings.AddIdToCompletedFTEs("c");
    ASSERT_TRUE(Await([&] { return !Seen("/fte").empty(); }));
    EXPECT_TRUE(settings.HasCompletedStep("c"));
    EXPECT_EQ(LastRequest("/fte/batchUpdateFte").body(), R"({"fte_list":["a","b","c"]})");

    Answer("/fte/batchUpdateFte", ErrorReply(400), {R"({"result":{"fte":[]}})"});
    EXPECT_TRUE(Finish([&](const Done& done) { settings.BatchUpdateFTE(done); }));
    EXPECT_EQ(settings.GetCompletedFteIds().size(), 3u);
    EXPECT_FALSE(Finish([&](const Done& done) { settings.BatchUpdateFTE(done); }));
    EXPECT_THAT(settings.GetCompletedFteIds(), IsEmpty());

    Answer("/settings/rate-my-app", ErrorReply(400));
    settings.CompleteRateMyApp();
    EXPECT_TRUE(settings.settings.rateMyAppComplete);
}

TEST_F(PlayerTest, TheVolumeChosenLastIsTheOneThatStays)
{
    Krel::SettingsManager settings;
    LogInWith();
    // The first change has to be sent again, half a minute later.
    Answer("/settings/options", R"({"error":{"message":"busy","retriable":true,"retryDelaySeconds":30}})", {"{}"});
    const double start = clock.RealTime();
    for (const float volume : {0.25f, 0.5f, 0.75f}) {
        settings.settings.options.musicVol = volume;
        settings.SaveOptions();
        Pass(0.2);
    }
    const auto hasSaved = [&](const char* volume) {
        return LastRequest("/settings/options").body().find(volume) != std::string::npos;
    };
    EXPECT_TRUE(Await([&] { return hasSaved("0.75"); }));
    EXPECT_LT(clock.RealTime() - start, 30) << "it would be lost if the player quit now";
    Pass(31);
    ASSERT_TRUE(Await([&] { return client.CurrentClient()->GetActiveRequestCount() == 0; }));
    EXPECT_TRUE(hasSaved("0.75"));

    // The login ends before the server has taken a change.
    Answer("/settings/options", ErrorReply(400), {"{}"});
    settings.settings.options.musicVol = 0.125f;
    settings.SaveOptions();
    Pass(1);
    Answer("/settings", R"({"result":{"options":{"music":0.75}}})");
    const size_t before = Seen("/settings/options").size();
    LogInWith();
    EXPECT_EQ(settings.settings.options.musicVol, 0.125f);
    EXPECT_TRUE(Await([&] { return Seen("/settings/options").size() > before; }));
    EXPECT_TRUE(hasSaved("0.125"));
}

TEST_F(PlayerTest, WhatThePlayerHasDoneSinceOutlivesTheAnswerToAnEarlierStep)
{
    Krel::SettingsManager settings;
    LogInWith();
    Answer("/fte/batchUpdateFte", R"({"result":{"fte":["a"]}})", {""});
    bool isAnswered = false;
    settings.BatchUpdateFTE([&](const Error&) { isAnswered = true; });
    while (Seen("/fte").empty())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    settings.AddIdToCompletedFTEs("b");
    settings.settings.options.musicVol = 0.25f;
    ASSERT_TRUE(Await([&] { return isAnswered; }));
    EXPECT_THAT(settings.GetCompletedFteIds(), ElementsAre("b"));
    EXPECT_EQ(settings.settings.options.musicVol, 0.25f);
}
