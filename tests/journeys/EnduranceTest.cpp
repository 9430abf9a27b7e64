// Repeated battles and rounds through the hub must leave nothing in memory. For a longer run:
//
//     ROUNDS=50 build/bin/journeys-tests --gtest_filter='Endurance.*'

#include "assets/AssetLibrary.h"
#include "graphics/Graphics.h"
#include "player/Wanderer.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include <malloc.h>

namespace Journeys {

namespace {

struct Holdings
{
    int objects = 0;
    int assets = 0;
    int textures = 0;     // that the driver keeps
    double megabytes = 0; // of the heap, including the driver's; 0 under the sanitizers, which replace it
};

int CountObjects(const Engine::SceneObject& object)
{
    int count = 1;
    for (const Engine::SceneObject* child : object.Children())
        count += CountObjects(*child);
    return count;
}

// The server shares the heap, so it is stopped during the measurement.
Holdings MeasureHoldings(TestPlayer& player)
{
    constexpr GLuint LAST_TEXTURE_NAME = 100'000;
    Holdings held{.assets = static_cast<int>(Engine::AssetLibrary::Instance().Loaded().size())};
    for (const Engine::SceneObject* root : Engine::World::Instance().Roots())
        held.objects += CountObjects(*root);
    for (GLuint name = 1; name <= LAST_TEXTURE_NAME; ++name)
        held.textures += glIsTexture(name);
    player.Server().Stop();
    const struct mallinfo2 heap = mallinfo2();
    held.megabytes = static_cast<double>(heap.uordblks + heap.hblkhd) / 1e6;
    EXPECT_EQ(player.Server().Start(), "");
    player.Wait(3);
    return held;
}

// Draws a frame: textures reach the driver only when drawn.
void LookAround(TestPlayer& player)
{
    player.Wait(0.5);
    Engine::Graphics::KeepNextFrame();
    player.Step();
}

// Draws the frames in which the loading screen hides all that the battle may need. Few others are drawn, so chance
// would decide in which round a fighter is first half transparent, and the driver keeps the shaders for it.
void LookBehindTheLoadingScreen(TestPlayer& player)
{
    const auto sample = [] { return Engine::World::Instance().Find("sample"); };
    player.WaitUntil(sample, "all that the battle may need");
    const auto isOver = [&] {
        Engine::Graphics::KeepNextFrame();
        return !sample();
    };
    player.WaitUntil(isOver, "the end of these frames");
}

void FightABattle(Fighter& player)
{
    player.Tap("Bottom/Battle");
    player.Tap("ConfirmButton");
    LookBehindTheLoadingScreen(player);
    player.WaitForCards();
    LookAround(player);
    player.AttackUntilTheEnd();
    LookAround(player);
    player.Tap("ContinueButton");
    player.WaitForOpenHub();
}

void GoThroughTheHub(TestPlayer& player)
{
    for (const char* page : {"Tab_rewards", "Tab_loadout", "Tab_chat", "Tab_rankings", "Tab_battle"}) {
        player.Tap(page);
        LookAround(player);
    }
    for (const char* window :
         {"RightButtons/Settings", "Panels/Player", "LeftButtons/Leaderboards", "LeftButtons/News", "League/Sign"}) {
        player.Tap(window);
        LookAround(player);
        player.PressBack();
    }
    player.Wait(5);
}

} // namespace

TEST(Endurance, BattlesAndRoundsThroughTheHubLeaveNothingBehind)
{
    // With several threads, the software driver keeps the textures and triangles of some frames long after they were
    // drawn. Which ones is a matter of chance, and makes up to 25 MB.
    setenv("LP_NUM_THREADS", "0", 1);

    const Tzor::Trevane::TemporaryFolder folder;
    Fighter player({.seconds = 15, .overtime = 1, .botPlays = true},
                   {.server = {.storeFile = folder.path / "players.db", .saveSeconds = 1e9, .secondsUntilBot = 1}});
    unsetenv("LP_NUM_THREADS"); // for tests that follow
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    player.StartInMenu();

    // Each battle starts with the same account: a new league or kind of chest would load further pictures.
    Tzor::Server::Account atFirst;
    player.EditAccount([&](const auto& account) { atFirst = account; });
    const auto setBack = [&](Tzor::Server::Account& account) {
        account.stat.Change().trophies = atFirst.stat->trophies;
        account.inventory.Change() = *atFirst.inventory;
    };

    Holdings second, last;
    const int rounds = NumberFromEnvironment("ROUNDS", 4);
    for (int round = 1; round <= rounds; ++round) {
        player.EditAccount(setBack);
        FightABattle(player);
        GoThroughTheHub(player);
        last = MeasureHoldings(player);
        second = round == 2 ? last : second;
        fmt::print("after round {}: {} objects, {} assets, {} textures, {:.1f} MB\n", round, last.objects, last.assets,
                   last.textures, last.megabytes);
    }
    EXPECT_LE(last.objects, second.objects);
    EXPECT_LE(last.assets, second.assets + 100)
        << "which units and sounds the last battle loaded is a matter of chance";
    EXPECT_LE(last.textures, second.textures);
    EXPECT_LE(last.megabytes, second.megabytes + 2) << "which units a battle shows makes a difference of almost 2";
}

} // namespace Journeys
