// A battle in the running game, with its HUD, in which fifty units meet at the bridges.

#include "app/Game.h"
#include "app/startup/BootSequence.h"
#include "arena/actors/ActorRegistry.h"
#include "battle/Coordinates.h"
#include "battle/game/KrelGame.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/time/Clock.h"
#include "foundation/Neighbour.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "modes/GameModeManager.h"
#include "net/neighbours/IGameMode.h"
#include "net/transport/Client.h"
#include "net/transport/HttpClient.h"
#include "render/profiles/RenderProfileManager.h"
#include "server/GameServer.h"
#include "simulation/SandboxAISystemHelper.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <benchmark/benchmark.h>

#include <thread>

namespace {

using namespace Tzor::Trevane;
using Tzor::Simulation::AISystem;

// Brings up a local server, the game and a battle, then lets the caller drive it frame by frame.
// The constructor returns early when a stage fails, so callers must check IsRunning before they
// use Step or KeepUp: without a started server there is no game to step.
class Brawl
{
public:
    // Without drawing there is no graphics context, and the profile is the lowest. Frames then do everything but the
    // driver's work.
    explicit Brawl(bool isDrawn)
    {
        // Start returns the reason for a failure, so an empty text means that the server runs.
        if (!server.Start().empty())
            return;
        // The game signs in with this same word as its guest token below, so the two have to stay
        // equal.
        server.AddVeteran("veteran");
        if (isDrawn)
            context.emplace();
        else
            RenderProfileManager::gfxQualitySetting = RenderProfileManager::GFXQualitySetting::LOWEST;
        // The screen and the switches around it are global, and are set before the game is built
        // so that it starts with them.
        Engine::Screen::SetNativeSize({450, 975});
        Engine::Graphics::skipsFrames = true;
        Tzor::Simulation::SandboxAISystemHelper::BotInactive = true;
        game.emplace(
            Core::Settings{.dataFolder = folder.path,
                           .offlineTexts = SourcePath("content/offline"),
                           .addresses = {.contentNetwork = server.Address() + "/", .defaultServer = server.Address()},
                           .guestToken = "veteran"});
        Engine::Preferences::Instance().SetInt(BootSequence::CONSENT_KEY, 1);
        if (!Reach(GameModeType::KrelMenuMode))
            return;
        // Sixty steps of a sixtieth make one second of game time.
        for (int frame = 0; frame < 60; ++frame) // until the menu has faded in
            Step(1.0 / 60);
        Tzor::Client::Neighbour<Tzor::Client::IGameMode>().StartBattle(Record());
        // Reaching the mode isn't enough: KeepUp needs a KrelGame to exist as well.
        isRunning = Reach(GameModeType::KrelMode) && Krel::KrelGame::Existing();
    }

    // The changed settings are global and would leak into the next benchmark of the same process.
    // This body runs before the members are destroyed, so the game still exists while they are put
    // back. It also runs after a constructor that returned early.
    ~Brawl()
    {
        Tzor::Simulation::SandboxAISystemHelper::BotInactive = false;
        Engine::Graphics::skipsFrames = false;
        RenderProfileManager::gfxQualitySetting = RenderProfileManager::GFXQualitySetting::SERVER;
        Engine::Screen::Reset();
    }

    bool IsRunning() const { return isRunning; }
    static int Units() { return static_cast<int>(Krel::ActorRegistry::Instance().All().size()); }

    void Step(double seconds)
    {
        // The clock goes first, so that the step sees the new time.
        clock.Advance(seconds);
        game->World().Step();
    }

    // While fewer than `units` units fight, gives both sides mana and plays a card for each side.
    void KeepUp(int units)
    {
        AISystem& match = Krel::KrelGame::Instance().Simulation();
        // Units may be short for several frames in a row, so the tick check keeps each of those
        // frames from playing more cards.
        if (Units() >= units || match.TotalTicks() < nextPlay)
            return;
        // After cards are played at tick 100, calls at ticks 101 and 102 do nothing, and tick 103
        // may play again.
        nextPlay = match.TotalTicks() + 3;
        // Mana is changed by editing a snapshot and restoring it. This comes before the commands,
        // so that they are added to a match whose players can already pay.
        auto state = match.CreateSnapshot();
        for (auto& player : state.standing.players)
            player.energy = 10;
        match.RestoreAISystemState(state);
        // Even plays go to x = -5.5 and odd ones to 5.5, so the fight is spread over both sides of
        // the arena.
        const auto place = Krel::WorldToPosition({plays % 2 ? 5.5f : -5.5f, 0, -3});
        // Slot 1 gets the mirrored x: 3500 becomes 14500. Its card is three places further on in
        // the deck, so with plays = 6 slot 0 uses card 6 and slot 1 uses card (6 + 3) % 8 = 1.
        for (const int slot : {0, 1})
            match.AddAISystemCommand(match.NewUseCardCommand(slot, 1, DECK[(plays + slot * 3) % std::size(DECK)],
                                                             match.TotalTicks(), 0, slot ? 18000 - place.x : place.x,
                                                             place.y));
        ++plays;
    }

private:
    static constexpr const char* DECK[] = {"card_thornguard", "card_acorn_slingers", "card_dusk_moths",
                                           "card_mossback",   "card_broodtoad",      "card_thistle_finches",
                                           "card_emberants",  "card_frostcap"};

    // Copying the list copies shared pointers, so both sides refer to the same card objects. Both
    // decks hold all of DECK, and KeepUp can therefore play any of its cards for either slot.
    static Krel::KrelData Record()
    {
        using Tzor::Client::Model::UserCard;
        Krel::KrelData record = Krel::NewBattleRecord();
        record.battleMode = Tzor::Client::Gamedata::DataBattleMode::TESTING_2;
        record.levelId = "sc_lvl_ford_merged";
        record.forceClientSlot = true;
        for (const char* id : DECK)
            record.player.cards.push_back(std::make_shared<UserCard>(UserCard{id, 1}));
        record.opponent.cards = record.player.cards;
        return record;
    }

    // Runs frames until the wanted mode is current and no change of mode is under way, or gives up
    // after 30 seconds. The limit uses real time, because game time advances by a sixtieth per
    // step however long that step takes.
    bool Reach(GameModeType mode)
    {
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (std::chrono::steady_clock::now() < limit) {
            auto& client = Tzor::Client::ClientManager::Instance();
            // The server answers in real time. Without this pause the loop would race through many
            // frames of game time while a request is still open.
            if (client.Http().Running() > 0 || (client.CurrentClient() && client.CurrentClient()->HasRequests()))
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            Step(1.0 / 60);
            // The manager may not exist yet during the first frames, so null just means to go on.
            const GameModeManager* modes = GameModeManager::Existing();
            if (modes && modes->CurrentModeType == mode && !modes->IsBusy())
                return true;
        }
        return false;
    }

    // Members are destroyed in reverse order: the game goes first, while the graphics context,
    // server, folder and clock that it runs on still exist.
    Engine::ManualClock clock;
    const TemporaryFolder folder;
    Tzor::Server::GameServer server{{.contentFolder = SourcePath("content")}};
    std::optional<Engine::HeadlessContext> context;
    std::optional<Game> game;
    size_t plays = 0;
    int nextPlay = 0;
    bool isRunning = false;
};

// Lets the battle fill up for five seconds of game time without drawing, then measures single
// frames.
void Fight(benchmark::State& state, bool isDrawn)
{
    const int units = static_cast<int>(state.range(0));
    const double frameSeconds = isDrawn ? 1.0 / 30 : 1.0 / 60;
    Brawl brawl(isDrawn);
    if (!brawl.IsRunning())
        return state.SkipWithError("the battle wasn't reached");
    for (double time = 0; time < 5; time += frameSeconds) {
        brawl.KeepUp(units);
        brawl.Step(frameSeconds);
    }
    // Drawing starts here. Ten frames pass untimed, so that the cost of the first ones stays out
    // of the result.
    Engine::Graphics::skipsFrames = false;
    for (int frame = 0; frame < 10; ++frame)
        brawl.Step(frameSeconds);

    double drawCalls = 0, triangles = 0, shown = 0;
    for (auto _ : state) {
        // Playing cards copies and restores the match, which isn't part of a normal frame, so the
        // timer stops for it.
        state.PauseTiming();
        brawl.KeepUp(units);
        state.ResumeTiming();
        brawl.Step(frameSeconds);
        if (isDrawn)
            Engine::Graphics::Finish();
        drawCalls += Engine::Graphics::Counts().drawCalls;
        triangles += Engine::Graphics::Counts().triangles;
        shown += Brawl::Units();
    }
    // The sums are divided by the number of frames: 60,000 draw calls in 600 frames are shown as
    // 100.
    for (const auto& [name, sum] : {std::pair("drawCalls", drawCalls), {"triangles", triangles}, {"units", shown}})
        state.counters[name] = benchmark::Counter(sum, benchmark::Counter::kAvgIterations);
}

// A fixed number of frames, so that every run measures the same part of the fight.
BENCHMARK_CAPTURE(Fight, , false)->Name("battle/frame")->Arg(50)->Iterations(600)->Unit(benchmark::kMillisecond);
// Real time is used, because CPU time would leave out any waiting for the picture. 150 frames of a
// thirtieth cover five seconds of the fight.
BENCHMARK_CAPTURE(Fight, , true)
    ->Name("battle/picture")
    ->Arg(50)
    ->Iterations(150)
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
