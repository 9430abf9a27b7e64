/*
 * Operates the developer menu by pointer input, in a headless game beside a local server, and
 * checks that the choices still hold once the game runs. The fixture starts the server, then the
 * game, and stores the server's address for the menu. Tests tap at fixed positions, leave the menu
 * with the tap at 225, 480, and then step the game until the client has got its answers. Time
 * comes from a manual clock, which moves on only when a test steps the game.
 */
#include "devmenu/SelectorMenu.h"

#include "app/Game.h"
#include "app/MatchEntry.h"
#include "app/startup/KrelScreen.h"
#include "arena/animation/KrelKeyframeManager.h"
#include "battle/records/BattleRecord.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/time/Clock.h"
#include "foundation/Neighbour.h"
#include "foundation/Setup.h"
#include "foundation/log/DebugChannels.h"
#include "foundation/text/Text.h"
#include "fx/FXManager.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "modes/GameModeManager.h"
#include "net/neighbours/IGameMode.h"
#include "render/profiles/PerformanceStats.h"
#include "server/GameServer.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

using Engine::InputEvent;

struct StartMenu : testing::Test
{
    StartMenu()
    {
        Engine::Screen::SetNativeSize({450, 975});
        Engine::Graphics::skipsFrames = true;
        EXPECT_EQ(server.Start(), "");
        server.AddVeteran("veteran");
        // The content network at this address names no game server. Without the menu's choice, the client would use the
        // address that is built in.
        game.emplace(Tzor::Trevane::Core::Settings{.dataFolder = folder.path,
                                                   .offlineTexts = SourcePath("content/offline"),
                                                   .addresses = {.contentNetwork = server.Address() + "/none/"},
                                                   .guestToken = "veteran"},
                     Tzor::Trevane::Game::Start::DEVELOPER_MENU);
        Engine::Preferences::Instance().SetString("local_host_pref", server.Address());
        Steps(3);
    }

    // The clock goes on before the world steps, so each step sees 1/30 s pass: Steps(3) is a tenth
    // of a second.
    void Steps(int count)
    {
        for (int i = 0; i < count; ++i) {
            clock.Advance(1.0 / 30);
            game->World().Step();
        }
    }

    void Tap(float x, float fromTop)
    {
        // Each event gets two steps of its own, so the game sees the pointer arrive, press and let
        // go in different frames. Input counts y from the bottom: 180 from the top is fed as 975 -
        // 180 = 795.
        for (const auto kind : {InputEvent::POINTER_MOVE, InputEvent::POINTER_DOWN, InputEvent::POINTER_UP}) {
            Engine::Input::Feed({.kind = kind, .position = {x, 975 - fromTop}});
            Steps(2);
        }
    }

    // Gives up after 3000 steps, which are 100 s on the game's clock. The sleep leaves real time
    // for the server to answer, which the manual clock can't provide. The condition is asked once
    // more after the last step.
    bool StepUntil(const std::function<bool()>& condition)
    {
        for (int i = 0; i < 3000 && !condition(); ++i) {
            Steps(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return condition();
    }

    static Engine::Picture Look(const std::string& name)
    {
        Engine::Picture picture = Engine::Graphics::TakePicture();
        std::filesystem::create_directories(BuildPath("screens"));
        EXPECT_TRUE(picture.SavePng(BuildPath("screens/" + name + ".png")));
        return picture;
    }

    Tzor::Trevane::TemporaryFolder folder;
    Engine::ManualClock clock;
    Engine::HeadlessContext context;
    Tzor::Server::GameServer server{{.contentFolder = SourcePath("content")}};
    // Declared last, so it is destroyed first, while the server, the context and the clock still
    // exist. It is optional because the server must be running before the game is made.
    std::optional<Tzor::Trevane::Game> game;
};

} // namespace

TEST_F(StartMenu, TheChosenServerAndSwitchesHoldInTheGame)
{
    Engine::Preferences& preferences = Engine::Preferences::Instance();
    preferences.SetInt("Consent", 1);
    Tap(290, 180); // the tutorial: on
    Tap(70, 305);  // the local server
    Look("developer-menu");
    EXPECT_EQ(preferences.GetInt("fte_enabled_pref", -1), 1);
    ASSERT_EQ(preferences.GetInt("server_pref", -1), 3);
    Tap(290, 180); // the tutorial: off
    for (const auto& [x, flag] : {std::pair(70, &Krel::KrelScreen::AutoConnect),
                                  {210, &Krel::KrelKeyframeManager::forceSkinnedOnly},
                                  {350, &FXManager::usePooling}}) {
        const bool before = *flag;
        Tap(x, 580);
        // The flags are static and outlive this test, so exchange reads the new value and puts the
        // old one back in the same step.
        EXPECT_NE(std::exchange(*flag, before), before) << x;
    }
    Tap(225, 480);

    const auto& client = Tzor::Client::ClientManager::Instance();
    EXPECT_TRUE(StepUntil([&] { return client.User() != nullptr; }));
    EXPECT_TRUE(client.GetURI().starts_with(server.Address()));
    EXPECT_FALSE(Setup::FTEEnabled);
}

TEST_F(StartMenu, TheChosenLanguageAndLogChannelsHoldInTheGame)
{
    using namespace Tzor::Trevane;
    Engine::Preferences::Instance().SetInt("Consent", 1);
    Tap(70, 305); // the local server
    Tap(145, 645);
    Look("developer-languages");
    Tap(225, 367); // the fourth language: German
    Tap(90, 698);  // back
    Tap(305, 645);
    Tap(225, 430); // the log's fifth channel: matches
    Look("developer-channels");
    EXPECT_TRUE(DebugChannelManager::ChannelEnabled(static_cast<int>(DebugChannel::PVP)));
    EXPECT_TRUE(DebugChannelUtility::GetChannelPref(DebugChannel::PVP)) << "for the next start";
    Tap(90, 886); // back
    Tap(225, 480);
    EXPECT_EQ(Localize("ID_SET_1_STEP_2"), "Anmeldung") << "before the login, too";
    const auto& client = Tzor::Client::ClientManager::Instance();
    ASSERT_TRUE(StepUntil([&] { return client.IsClientReady(); }));
    EXPECT_EQ(Localize("ID_BATTLE_HUD_NEXT"), "Nächste");
}

TEST_F(StartMenu, TheFrameTimeShowsInABattle)
{
    Engine::Preferences::Instance().SetInt("Consent", 1);
    Tap(70, 305); // the local server
    Tap(225, 480);
    ASSERT_TRUE(StepUntil([] {
        // The manager may not exist yet in the first steps, hence the null check. A battle is
        // requested only once the menu mode is there and no longer busy.
        const auto* modes = Tzor::Trevane::GameModeManager::Existing();
        return modes && modes->CurrentModeType == Tzor::Trevane::GameModeType::KrelMenuMode && !modes->IsBusy();
    }));
    Krel::RequestMatch([](const auto&, const auto& match) {
        Tzor::Client::Neighbour<Tzor::Client::IGameMode>().StartBattle(
            Krel::BuildDataFromResponse(match.value(), false));
    });
    ASSERT_TRUE(StepUntil([] { return PerformanceStats::Instance().last.tps > 0; }));

    const auto countWhite = [](const Engine::Picture& picture) {
        int count = 0;
        for (int y = 0; y < 50; ++y)
            for (int x = 100; x < 350; ++x)
                count += picture.At(x, y) == Engine::Pixel(255, 255, 255, 255);
        return count;
    };
    // The battle may show white of its own in this strip of 250 by 50 pixels, so it is counted
    // before F1 is pressed, and the overlay must add more than 100.
    const int without = countWhite(Engine::Graphics::TakePicture());
    Engine::Input::Feed({.kind = InputEvent::KEY_DOWN, .key = Engine::Key::F1});
    Steps(3);
    EXPECT_GT(countWhite(Look("developer-overlay")), without + 100);
}
