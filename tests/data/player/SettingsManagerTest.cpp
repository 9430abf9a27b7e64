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
    // The first change has to be sent again, a second later.
    Answer("/settings/options", R"({"error":{"message":"busy","retriable":true,"retryDelaySeconds":1}})", {"{}"});
    for (const float volume : {0.25f, 0.5f, 0.75f}) {
        settings.settings.options.musicVol = volume;
        settings.SaveOptions();
        Pass(0.2);
    }
    Pass(5);
    ASSERT_TRUE(Await([&] { return client.CurrentClient()->GetActiveRequestCount() == 0; }));
    const std::string last = LastRequest("/settings/options").body();
    EXPECT_NE(last.find(R"("music":0.75)"), last.npos) << last;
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
