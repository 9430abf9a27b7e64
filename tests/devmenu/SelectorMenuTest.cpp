#include "devmenu/SelectorMenu.h"

#include "app/Game.h"
#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "graphics/Graphics.h"
#include "graphics/HeadlessContext.h"
#include "modes/Setup.h"
#include "server/GameServer.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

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
        // No file of this content network names a server, so a search would end at the built-in one.
        game.emplace(Tzor::Trevane::Core::Settings{.dataFolder = folder.path,
                                                   .offlineTexts = SourcePath("content/offline"),
                                                   .addresses = {.contentNetwork = server.Address() + "/none/"}},
                     Tzor::Trevane::Game::Start::DEVELOPER_MENU);
        Engine::Preferences::Instance().SetString("local_host_pref", server.Address());
        Steps(3);
    }

    void Steps(int count)
    {
        for (int i = 0; i < count; ++i) {
            clock.Advance(1.0 / 30);
            game->World().Step();
        }
    }

    void Tap(float x, float fromTop)
    {
        for (const auto kind : {InputEvent::POINTER_MOVE, InputEvent::POINTER_DOWN, InputEvent::POINTER_UP}) {
            Engine::Input::Feed({.kind = kind, .position = {x, 975 - fromTop}});
            Steps(2);
        }
    }

    Tzor::Trevane::TemporaryFolder folder;
    Engine::ManualClock clock;
    Engine::HeadlessContext context;
    Tzor::Server::GameServer server{{.contentFolder = SourcePath("content")}};
    std::optional<Tzor::Trevane::Game> game;
};

} // namespace

TEST_F(StartMenu, TheChosenServerAndSwitchesHoldInTheGame)
{
    Engine::Preferences& preferences = Engine::Preferences::Instance();
    preferences.SetInt("Consent", 1);
    Tap(200, 180); // the tutorial: on
    Tap(70, 305);  // the local server
    std::filesystem::create_directories(BuildPath("screens"));
    EXPECT_TRUE(Engine::Graphics::TakePicture().SavePng(BuildPath("screens/developer-menu.png")));
    EXPECT_EQ(preferences.GetInt("fte_enabled_pref", -1), 1);
    ASSERT_EQ(preferences.GetInt("server_pref", -1), 3);
    Tap(200, 180); // and off again
    Tap(100, 480);

    const auto& client = Tzor::Client::ClientManager::Instance();
    for (int i = 0; i < 3000 && !client.User(); ++i) {
        Steps(1);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    EXPECT_TRUE(client.User());
    EXPECT_TRUE(client.GetURI().starts_with(server.Address()));
    EXPECT_FALSE(Setup::FTEEnabled);
}
