#include "battle/clock/ActorManager.h"

#include "battle/game/KrelGame.h"
#include "engine/time/Clock.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/telemetry/TelemetryManager.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;

namespace {

constexpr int SNAPSHOT_INTERVAL = 150; // ticks
constexpr int MAX_SNAPSHOTS = 6;
constexpr double FAST_UPDATE_LAG = 3; // if the battle is this many seconds behind, it catches up unseen
constexpr double INDICATOR_SECONDS = 3;

// Catching up after a long pause is spread over several frames, so that the program goes on answering.
constexpr int MAX_TICKS_PER_FRAME = 300;

} // namespace

void ActorManager::Init(KrelGame& battle)
{
    game = &battle;
    simulation = &battle.Simulation();
    const Gamedata::ConstantWrapper constants;
    ticksPerSecond = constants.GetTicksPerSecond();
    clock.maxLatencyMs = constants.IsTickLatencyEnabled() ? constants.GetMaxClockAdjustMs() : 0;
    showDesyncInterval = constants.GetShowDesyncSeconds();
    restoreOnMissedAction = constants.RestoresOnMissedAction();
    restoreOnInvalidTick = constants.RestoresOnInvalidTick();

    game->onAIEvent.Add({this, &ActorManager::OnAIEvent});
    ListenToConnection();
    SetTickRate(1.0 / ticksPerSecond);
}

void ActorManager::SetTickRate(double seconds)
{
    const bool isReplay = game->GameType() == Model::GameTypes::REPLAY;
    const auto update = isReplay ? &ActorManager::ReplayFixedUpdate : &ActorManager::ActualFixedUpdate;
    tickRate = seconds;
    StopRepeating(update);
    Repeat(update, 0, tickRate);
}

float ActorManager::TicksSinceLastTick() const
{
    const double ticks = (Engine::Clock::Instance().GameTime() - lastTickTime) * ticksPerSecond * speed;
    return static_cast<float>(std::clamp(ticks, 0.0, 2.0));
}

void ActorManager::CleanUp()
{
    if (!simulation)
        return;
    StopRepeating(&ActorManager::ReplayFixedUpdate);
    StopRepeating(&ActorManager::ActualFixedUpdate);
    simulation = nullptr;
    savedGameStateSnapshots.clear();
    HideLowConnectivityIndicator();
    for (const LoadingView view : {LoadingView::NO_CONNECTION, LoadingView::BLOCKING_THROBBER})
        Neighbour<IClientDisplay>().HideLoading(view);
    AnswerOpenPlays();
}

void ActorManager::OnDestroy()
{
    CleanUp();
}

// How many ticks should have run by now. Before the battle's start, the first one may run already.
double ActorManager::TicksDue()
{
    const ClientManager& client = ClientManager::Instance();
    const double elapsed = clock.Seconds(client.ServerTime(), client.Get<KrelPVPService>().StartTimestamp());
    const double ticks = elapsed * speed * ticksPerSecond;
    return ticks <= -1 ? 1 : ticks;
}

// Called before every tick, since a listener may have paused the battle during the last one.
bool ActorManager::IsWaiting() const
{
    return !simulation || isTickingDisabled || !isConnected || restoringCommandList ||
           game->GameState() != KrelGame::GameStates::RUNNING;
}

void ActorManager::ActualFixedUpdate()
{
    CheckReachability();
    if (IsWaiting())
        return;
    const double due = TicksDue();
    const int target = ToInteger(due);
    const double lag = static_cast<double>(target - simulation->TotalTicks()) / ticksPerSecond;
    if (lag > 1 && simulation->TotalTicks() >= 2)
        ReportLag(lag);
    if (lag >= FAST_UPDATE_LAG)
        BeginFastUpdate();
    const bool hasCaughtUp = Advance(target);
    if (!simulation)
        return;
    lastTickTime = Engine::Clock::Instance().GameTime() - (due - simulation->TotalTicks()) / (ticksPerSecond * speed);
    if (hasCaughtUp && isFastUpdating)
        CompleteFastUpdate();
    onTickClient.Call();
    if (simulation)
        simulation->LateTick();
    RebuildAfterMissedAction();
}

// Runs the ticks up to the target. False if the rest must wait for the next frame, or until the battle goes on.
bool ActorManager::Advance(int target)
{
    if (const uint64_t now = Engine::Clock::Instance().FrameCount(); now != std::exchange(frame, now))
        ticksInFrame = 0;
    const auto isBehind = [&] { return simulation && simulation->ShouldTick() && simulation->TotalTicks() < target; };
    while (isBehind() && !IsWaiting() && ticksInFrame < MAX_TICKS_PER_FRAME) {
        simulation->Tick();
        ++ticksInFrame;
        SnapshotGameStateUpdate();
    }
    return !isBehind();
}

void ActorManager::BeginFastUpdate()
{
    if (!std::exchange(isFastUpdating, true))
        onFastUpdate.Call(true);
}

// Listeners missed the events of the fast update, so the states that still hold are announced again.
void ActorManager::CompleteFastUpdate()
{
    isFastUpdating = false;
    AISystem& match = *simulation; // stays valid if a listener ends the battle
    onFastUpdate.Call(false);
    for (const AgentView& agent : match.Agents())
        for (const auto& [isOn, event] : {std::pair(agent.Stealth() == 1, AIEventTypes::STEALTH_START),
                                          {agent.Charge() == 1, AIEventTypes::CHARGE_START},
                                          {agent.FreezeCount() > 0 || agent.StunCount() > 0, AIEventTypes::STUN_START}})
            if (isOn)
                match.PostEvent({agent.AgentIndex(), event});
}

void ActorManager::ReplayFixedUpdate()
{
    if (IsWaiting())
        return;
    simulation->Tick();
    const double now = Engine::Clock::Instance().GameTime();
    lastTickTime = std::clamp(lastTickTime + tickRate, now - tickRate, now);
    onTickClient.Call();
    if (simulation)
        simulation->LateTick();
}

void ActorManager::ReportLag(double lag)
{
    const double now = Engine::Clock::Instance().RealTime();
    TelemetryManager::Instance().ReportLowCPU(lag);
    if (lastDesyncShownTime && now - *lastDesyncShownTime < showDesyncInterval)
        return;
    ShowLowConnectivityIndicator();
    lastDesyncShownTime = now;
}

void ActorManager::ShowLowConnectivityIndicator()
{
    if (!simulation) // the battle has ended, and nobody would hide the indicator again
        return;
    Neighbour<IClientDisplay>().ShowLoading(LoadingView::DESYNC, false);
    StopRepeating(&ActorManager::HideLowConnectivityIndicator);
    Repeat(&ActorManager::HideLowConnectivityIndicator, INDICATOR_SECONDS, INDICATOR_SECONDS);
}

void ActorManager::HideLowConnectivityIndicator()
{
    StopRepeating(&ActorManager::HideLowConnectivityIndicator);
    Neighbour<IClientDisplay>().HideLoading(LoadingView::DESYNC);
}

// Keeps the first snapshot for the whole match, so that the battle can go back however late a play arrives.
void ActorManager::SnapshotGameStateUpdate()
{
    if (!simulation)
        return;
    const int tick = simulation->TotalTicks();
    if (savedGameStateSnapshots.empty() ? simulation->Agents().empty() : tick % SNAPSHOT_INTERVAL != 0)
        return;
    savedGameStateSnapshots.push_back({tick, simulation->CreateSnapshot()});
    if (savedGameStateSnapshots.size() > MAX_SNAPSHOTS)
        savedGameStateSnapshots.erase(savedGameStateSnapshots.begin() + 1);
}

bool ActorManager::MakeUpForLatePlays()
{
    if (savedGameStateSnapshots.empty())
        return false;
    const auto tick = simulation->FirstTickWithoutItsPlays(savedGameStateSnapshots.front().tick + 1);
    if (tick)
        ResimulateFromSnapshot(*tick);
    return tick.has_value();
}

void ActorManager::ResimulateFromSnapshot(int validTick)
{
    simulation->AppendRestoreSimTicks(fmt::format("{}[?{}],", simulation->TotalTicks(), validTick));
    std::erase_if(savedGameStateSnapshots, [&](const auto& snapshot) { return snapshot.tick >= validTick; });
    const GameStateSnapshotInfo& chosen = savedGameStateSnapshots.back();
    TelemetryManager::Instance().ReportRestoreSnapshot(simulation->TotalTicks() - chosen.tick);
    PrepareToGoBack();
    simulation->RestoreAISystemState(chosen.state);
}

void ActorManager::PrepareToGoBack()
{
    ShowLowConnectivityIndicator();
    BeginFastUpdate();
    onRollBack.Call();
}

} // namespace Krel
