// The work of a start, against a server in this process. The clock is replaced, so the waits that are meant (splash,
// fades) cost nothing, and only the last frame is drawn.

#include "app/Game.h"
#include "app/startup/BootSequence.h"
#include "engine/Clock.h"
#include "engine/Preferences.h"
#include "graphics/Graphics.h"
#include "graphics/HeadlessContext.h"
#include "modes/GameModeManager.h"
#include "net/transport/Client.h"
#include "net/transport/HttpClient.h"
#include "server/GameServer.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Tzor::Trevane;

bool IsInMenu()
{
    const GameModeManager* modes = GameModeManager::Existing();
    return modes && modes->CurrentModeType == GameModeType::KrelMenuMode && !modes->IsBusy();
}

bool AwaitsAnswer()
{
    auto& client = Tzor::Client::ClientManager::Instance();
    return client.Http().IsBusy() || (client.CurrentClient() && client.CurrentClient()->HasRequests());
}

// Of a new installation, which has to download the game data.
void Start(benchmark::State& state, bool toTheMenu)
{
    Engine::ManualClock clock;
    Tzor::Server::GameServer server({.contentFolder = SourcePath("content")});
    if (const std::string failure = server.Start(); !failure.empty())
        return state.SkipWithError(failure.c_str());
    server.AddVeteran("veteran");
    Engine::Graphics::skipsFrames = true;

    for (auto _ : state) {
        const TemporaryFolder folder;
        const Engine::HeadlessContext context;
        Game game({.dataFolder = folder.path,
                   .offlineTexts = SourcePath("content/offline"),
                   .addresses = {.contentNetwork = server.Address() + "/", .defaultServer = server.Address()},
                   .guestToken = "veteran"});
        Engine::Preferences::Instance().SetInt(BootSequence::CONSENT_KEY, 1);

        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        do {
            clock.Advance(AwaitsAnswer() ? 0 : 1.0 / 60);
            game.World().Step();
        } while (toTheMenu && !IsInMenu() && std::chrono::steady_clock::now() < limit);
        if (toTheMenu && !IsInMenu())
            state.SkipWithError("the menu wasn't reached");
        benchmark::DoNotOptimize(Engine::Graphics::TakePicture());
    }
    Engine::Graphics::skipsFrames = false;
}

} // namespace

BENCHMARK_CAPTURE(Start, first, false)->Name("start/first_picture")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(Start, menu, true)->Name("start/menu")->Unit(benchmark::kMillisecond)->UseRealTime();
