// Measures the client's start and the screens of its hub, with a server in this process. The clock is replaced, so that
// intended waits (splash, fades) cost nothing, and only the last frame is drawn.

#include "app/Game.h"
#include "app/startup/BootSequence.h"
#include "chat/QuibManager.h"
#include "chat/window/QuibChatViewController.h"
#include "engine/device/Preferences.h"
#include "engine/time/Clock.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "modes/GameModeManager.h"
#include "modes/MenuMode.h"
#include "net/transport/Client.h"
#include "net/transport/HttpClient.h"
#include "server/GameServer.h"
#include "server/records/Account.h"
#include "server/records/GuildRecord.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/guild/chat/ChatManager.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Tzor::Trevane;

// The veteran's client in a new installation, which has to download the game data.
class StartingClient
{
public:
    StartingClient(const Tzor::Server::GameServer& server, Engine::ManualClock& clock)
        : clock(clock),
          game({.dataFolder = folder.path,
                .offlineTexts = SourcePath("content/offline"),
                .addresses = {.contentNetwork = server.Address() + "/", .defaultServer = server.Address()},
                .guestToken = "veteran"})
    {
        // Stored before the first frame runs, so that the start finds the consent already given.
        Engine::Preferences::Instance().SetInt(BootSequence::CONSENT_KEY, 1);
    }

    // Runs one frame. The benchmarks move the client on only through this method, directly or by
    // way of the methods below.
    void Step()
    {
        auto* client = Tzor::Client::ClientManager::Existing();
        // The server answers in real time, while the manual clock can run far ahead of it. Time
        // therefore stands still as long as a request is open; otherwise timeouts could pass
        // within a few fast frames. Early in the start there may be no client object yet, which
        // counts as not waiting.
        const bool awaitsAnswer = client && (client->Http().Running() > 0 ||
                                             (client->CurrentClient() && client->CurrentClient()->HasRequests()));
        clock.Advance(awaitsAnswer ? 0 : 1.0 / 60);
        game.World().Step();
    }

    bool ReachMenu() // false if it takes too long
    {
        // The limit is in real time, because the manual clock doesn't move while an answer is
        // awaited.
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (std::chrono::steady_clock::now() < limit) {
            Step();
            const GameModeManager* modes = GameModeManager::Existing();
            // The mode alone isn't enough: it may already be the menu's while the manager is still
            // busy with the switch.
            if (modes && modes->CurrentModeType == GameModeType::KrelMenuMode && !modes->IsBusy())
                return true;
        }
        return false;
    }

    bool ReachQuietMenu() // with the popups of the greeting closed
    {
        if (!ReachMenu())
            return false;
        // Closes popups before each frame rather than once, since further ones may open later.
        // Without open requests, the 300 frames are five seconds on the manual clock.
        for (int frame = 0; frame < SETTLING_FRAMES; ++frame) {
            Krel::UI::WindowsManager::CloseAllOnLayer(Krel::UI::UILayer::POPUP);
            Step();
        }
        return true;
    }

    // Runs as many frames as ReachQuietMenu but closes nothing, so a window that a benchmark
    // opened on the popup layer stays open.
    void Settle()
    {
        for (int frame = 0; frame < SETTLING_FRAMES; ++frame)
            Step();
    }

private:
    static constexpr int SETTLING_FRAMES = 300;

    Engine::ManualClock& clock;
    const TemporaryFolder folder;
    const Engine::HeadlessContext context;
    // Has to stay the last member: it is built with the folder's path and after the graphics
    // context, and is destroyed before both.
    Game game;
};

using Measure = void (*)(benchmark::State&, Tzor::Server::GameServer&, Engine::ManualClock&);

// Prepares what the measurements share, and then hands over to one of them. None of this is timed,
// because timing begins with the loop over `state` in `measure`. The clock and the server live
// here, so they outlive each client, which keeps a reference to the clock.
void WithServer(benchmark::State& state, Measure measure)
{
    Engine::ManualClock clock;
    Tzor::Server::GameServer server({.contentFolder = SourcePath("content"), .inhabited = true});
    // An empty text means that the server has started.
    if (const std::string failure = server.Start(); !failure.empty())
        return state.SkipWithError(failure.c_str());
    // The same name as the guest token with which StartingClient signs in.
    server.AddVeteran("veteran");
    server.AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    // This switch is global. It is turned back after the measurement, also when that gave up
    // early, because SkipWithError only marks the run and `measure` then returns normally.
    Engine::Graphics::skipsFrames = true;
    measure(state, server, clock);
    Engine::Graphics::skipsFrames = false;
}

// With `false`, a single frame is run before the picture is taken; with `true`, frames run until
// the menu is there.
template <bool ToTheMenu>
void Start(benchmark::State& state, Tzor::Server::GameServer& server, Engine::ManualClock& clock)
{
    for (auto _ : state) {
        // Made anew in each iteration, so the time includes the empty folder, the graphics context
        // and the game, and also their removal at the end of the iteration.
        StartingClient client(server, clock);
        client.Step();
        if (ToTheMenu && !client.ReachMenu())
            state.SkipWithError("the menu wasn't reached");
        // Earlier frames skipped their drawing, so the picture is asked for explicitly.
        // DoNotOptimize keeps the compiler from dropping the result.
        benchmark::DoNotOptimize(Engine::Graphics::TakePicture());
    }
}

// Measures the switch to the menu, as after a battle, until the hub is there with all its pages.
void OpenHub(benchmark::State& state, Tzor::Server::GameServer& server, Engine::ManualClock& clock)
{
    StartingClient client(server, clock);
    bool isInMenu = client.ReachMenu();
    for (auto _ : state) {
        // The client is in the menu already, so ReachMenu alone could succeed before the switch
        // has begun. The handle becomes empty once the old hub is destroyed, and only then does
        // the wait for the new one start.
        const Engine::Handle oldHub = Krel::UI::IMainHub::Find();
        GameModeManager::Instance().SetMode(GameModeType::KrelMenuMode, std::make_shared<Krel::MenuConfig>(), {}, true);
        for (int frame = 0; oldHub && frame < 600; ++frame)
            client.Step();
        // A failure sticks: once it is false, `&&` skips ReachMenu, so later iterations don't each
        // wait for its 30 seconds.
        isInMenu = isInMenu && !oldHub && client.ReachMenu();
    }
    if (!isInMenu)
        state.SkipWithError("the menu wasn't reached");
}

// Measures a frame, without the driver's work, while the hub's pages slide from one end to the other. The counter
// `draw_calls` is for the battle page at rest.
void SwipeHub(benchmark::State& state, Tzor::Server::GameServer& server, Engine::ManualClock& clock)
{
    using namespace Krel::UI;
    constexpr int FRAMES_PER_PAGE = 30;
    // The tour ends at the battle page, so that it can start over from there. A round is 8 * 30 =
    // 240 frames: frame 90 goes to entry 3, BATTLE, and frame 240 to entry 0 again.
    constexpr HubScreens TOUR[] = {HubScreens::LOADOUT, HubScreens::REWARDS,  HubScreens::LOADOUT, HubScreens::BATTLE,
                                   HubScreens::CHAT,    HubScreens::RANKINGS, HubScreens::CHAT,    HubScreens::BATTLE};
    StartingClient client(server, clock);
    if (!client.ReachQuietMenu())
        return state.SkipWithError("the menu wasn't reached");
    state.counters["draw_calls"] = Engine::Graphics::Counts().drawCalls;

    int frame = 0;
    double slowest = 0;
    for (auto _ : state) {
        const std::clock_t began = std::clock();
        if (frame % FRAMES_PER_PAGE == 0)
            IMainHub::Find()->GoToTab(TOUR[frame / FRAMES_PER_PAGE % std::size(TOUR)]);
        client.Step();
        ++frame;
        // Keeps the maximum, since one slow frame, such as one in which a page is built, would
        // vanish in the average that the library reports.
        slowest = std::max(slowest, static_cast<double>(std::clock() - began) / CLOCKS_PER_SEC);
    }
    state.counters["slowest_ms"] = slowest * 1000;
}

// Measures the frame in which a message arrives in the guild's open chat, which already holds `range(0)` messages.
void ReceiveGuildMessage(benchmark::State& state, Tzor::Server::GameServer& server, Engine::ManualClock& clock)
{
    using namespace Krel::UI;
    // Leaves the veteran alone in the guild: the sample members would talk in between.
    std::string veteran;
    // Only reads the account's id, by which the guild's members are keyed. Both edits come before
    // the client starts, so it doesn't load the other members.
    server.Edit(Tzor::Server::VETERAN_NAME, [&](const Tzor::Server::Account& account) { veteran = account.id; });
    server.EditGuild(Tzor::Server::SAMPLE_GUILD, [&](Tzor::Server::GuildRecord& guild) {
        std::erase_if(guild.members, [&](const auto& member) { return member.first != veteran; });
    });
    StartingClient client(server, clock);
    if (!client.ReachQuietMenu())
        return state.SkipWithError("the menu wasn't reached");
    IMainHub::Find()->GoToTab(HubScreens::CHAT);
    client.Settle();

    ChatManager& chat = ChatManager::Instance();
    auto time = static_cast<int64_t>(clock.UtcTime() * 1000);
    const auto receive = [&] {
        // The manual clock can stand still between two messages, so the time is counted up by
        // hand. Each message needs its own, because RemoveMessageAtTimestamp finds messages by it.
        ++time;
        chat.UpdateMessage(
            {.from = "Bramble", .message = fmt::format("Who has seen moth {}?", time), .timestamp = time}, true);
    };
    // Starts from an empty chat, so that it holds exactly `range(0)` messages.
    chat.ClearMessages();
    for (int count = 0; count < state.range(0); ++count)
        receive();
    client.Step();
    for (auto _ : state) {
        // Removes as many messages as arrive. The screen notices that with the next message, which isn't measured.
        state.PauseTiming();
        // With 20 messages, two removals leave 18 and the untimed message makes 19, so the timed
        // one brings the chat back to 20. Each iteration thus measures the same size. `range(0)`
        // must be at least 2, or front() would be called on an empty list.
        for (int removed = 0; removed < 2; ++removed)
            chat.RemoveMessageAtTimestamp(chat.Messages().front()->timestamp);
        receive();
        client.Step();
        state.ResumeTiming();
        receive();
        client.Step();
    }
}

// Measures the frame in which a message arrives in the channel chat's open window and the oldest one is removed.
void ReceiveChannelMessage(benchmark::State& state, Tzor::Server::GameServer& server, Engine::ManualClock& clock)
{
    using namespace Krel::UI;
    StartingClient client(server, clock);
    if (!client.ReachQuietMenu())
        return state.SkipWithError("the menu wasn't reached");
    WindowsManager::Open<QuibChatViewController>(QuibChatViewController::PATH, UILayer::POPUP);
    client.Settle();

    Quib::ChatService& service = Quib::ChatService::Instance();
    const auto channel = service.GetChannel("glade");
    if (!channel)
        return state.SkipWithError("the channel isn't there");
    int64_t id = 0;
    const auto receive = [&] {
        const Quib::Message message{.id = ++id,
                                    .from = "u1",
                                    .nick = "Bramble",
                                    .to = channel->Id(),
                                    .body = fmt::format("Who has seen moth {}?", id),
                                    .created = static_cast<int64_t>(clock.UtcTime() * 1000)};
        // The message is stored before it is announced, so that listeners which look into the
        // channel find it there.
        channel->AddMessage(message);
        service.onMessagePublished.Call(channel->Id(), message);
    };
    channel->Reset();
    service.onMessagesAvailable.Call(channel->Id());
    for (int count = 0; count < state.range(0); ++count)
        receive();
    client.Step();
    for (auto _ : state) {
        // A copy, because the event below still needs the message after the channel has removed
        // it.
        const Quib::Message oldest = channel->Messages().front();
        channel->RemoveMessage(oldest);
        service.onMessageDeleted.Call(channel->Id(), oldest);
        // Replaces the message just removed, so the channel stays at `range(0)` messages. Here
        // both changes are timed.
        receive();
        client.Step();
    }
}

} // namespace

// Real time, because the library's default counts only the processor time of the main thread and
// would leave out waiting for the server.
BENCHMARK_CAPTURE(WithServer, , Start<false>)
    ->Name("start/first_picture")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK_CAPTURE(WithServer, , Start<true>)->Name("start/menu")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(WithServer, , OpenHub)->Name("hub/open")->Unit(benchmark::kMillisecond)->UseRealTime();
// 960 frames are four full rounds of the tour in SwipeHub, so every page change is measured
// equally often.
BENCHMARK_CAPTURE(WithServer, , SwipeHub)->Name("hub/frame")->Unit(benchmark::kMillisecond)->Iterations(960);
BENCHMARK_CAPTURE(WithServer, , ReceiveGuildMessage)
    ->Name("guild/message")
    ->Arg(20)
    ->Arg(500)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(200);
BENCHMARK_CAPTURE(WithServer, , ReceiveChannelMessage)
    ->Name("chat/message")
    ->Arg(20)
    ->Arg(500)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(200);
