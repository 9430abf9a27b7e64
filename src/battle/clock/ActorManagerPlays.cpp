// How plays enter the battle of ActorManager: in time, late, or after they were lost and found again on the server.

#include "battle/clock/ActorManager.h"
#include "battle/game/KrelGame.h"
#include "engine/Port.h"
#include "engine/ports/Reachability.h"
#include "engine/time/Clock.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/telemetry/TelemetryManager.h"
#include "simulation/maths/Arithmetic.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;

namespace {

constexpr double REBUILD_INTERVAL = 1; // seconds between two requests for the server's list of plays

// An empty callback is allowed, as RebuildAfterMissedAction and RestoreToCommandList pass one;
// calling an empty std::function would throw.
void Tell(const ActorManager::Callback& callback, bool tookPlace)
{
    if (callback)
        callback(tookPlace);
}

// Builds the simulation's own command from a play that either side sent.
ActorManager::Play MakePlay(AISystem& simulation, const UseCardAISystemCommand& sent, const std::string& actionID,
                            const std::string& lastActionID)
{
    const auto play = simulation.NewUseCardCommand(sent.slot, sent.level, sent.cardId, sent.spawnTick, sent.spawnDelay,
                                                   sent.positionX, sent.positionY);
    play->actionID = actionID;
    play->lastActionID = lastActionID;
    play->reserved = sent.reserved;
    return play;
}

} // namespace

// Sorts out plays that can't be added or are known already, notes why a late one is late, and
// leaves the adding to AddPlay.
void ActorManager::ProcessPvpAction(const Model::KrelMatchAction& action, Callback callback)
{
    if (!simulation || !action.command || game->MatchEnded()) {
        Tell(callback, false);
        return;
    }
    const std::string actionID = action.actionId.value_or("");
    // The simulation already has this play, so adding it again would run it twice. The caller
    // still hears true.
    if (simulation->IsDuplicateCommand(actionID)) {
        Tell(callback, true);
        return;
    }
    const Play play = MakePlay(*simulation, *action.command, actionID, action.lastActionId.value_or(""));
    const bool isLate = play->tick < simulation->TotalTicks();
    // A late play that names a predecessor unknown to the simulation shows that plays were lost.
    // The event makes OnAIEvent set isMissingPlays, which leads to a request for the server's
    // list. Any other late play is only recorded as late.
    if (isLate && !play->lastActionID.empty() && !simulation->IsDuplicateCommand(play->lastActionID)) {
        simulation->PostEvent({.eventType = AIEventTypes::MISSED_ACTION});
    } else if (isLate) {
        simulation->AppendLateUseCardCommandId(play->actionID);
        TelemetryManager::Instance().ReportLateCommand(WrapSubtract(simulation->TotalTicks(), play->tick));
    }
    // The play must be in the simulation before MakeUpForLatePlays looks for ticks that ran
    // without their plays.
    AddPlay(play, std::move(callback));
    if (restoreOnInvalidTick)
        MakeUpForLatePlays();
}

// Hands the play to the simulation and keeps it in openPlays, so that CleanUp can still answer it.
void ActorManager::AddPlay(const Play& play, Callback callback)
{
    if (!simulation) {
        Tell(callback, false);
        return;
    }
    play->successCallback = [callback = std::move(callback)](bool tookPlace) { Tell(callback, tookPlace); };
    // An empty successCallback marks a play as answered. The wrapper above is never empty, even
    // around an empty callback, so a play without a caller also stays listed until its
    // successCallback is cleared.
    std::erase_if(openPlays, [](const Play& open) { return !open->successCallback; });
    openPlays.push_back(play);
    // With 100 total ticks, a play for tick 99 is late, while one for tick 100 is still in time.
    if (play->tick < simulation->TotalTicks())
        simulation->AddAISystemDelayedCommand(play); // recorded only if the battle goes back and runs it
    else
        simulation->AddAISystemCommand(play);
}

void ActorManager::OnAIEvent(const AIEvent& event)
{
    if (!simulation)
        return;
    if (event.eventType == AIEventTypes::MISSED_ACTION) {
        TelemetryManager::Instance().ReportMissedCommand();
        isMissingPlays = true;
    } else if (event.eventType == AIEventTypes::SHORT_MANA) {
        simulation->AddShortMana();
        TelemetryManager::Instance().ReportShortMana(game->GameData().matchId);
    }
}

// Runs at the end of each ActualFixedUpdate. If the interval since the last request isn't over,
// isMissingPlays stays set, so a later update asks.
void ActorManager::RebuildAfterMissedAction()
{
    const double now = Engine::Clock::Instance().RealTime();
    if (!isMissingPlays || !restoreOnMissedAction || now < nextRebuildTime)
        return;
    isMissingPlays = false;
    nextRebuildTime = now + REBUILD_INTERVAL;
    RestoreToServerCommandList({});
}

// While the request is under way, restoringCommandList makes IsWaiting true, so no tick runs until
// the answer is in.
void ActorManager::RestoreToServerCommandList(Callback callback)
{
    if (!simulation || game->MatchEnded() || game->GameType() == Model::GameTypes::REPLAY) {
        Tell(callback, false);
        return;
    }
    // Callers who ask while a request is under way get its answer too. The end of a match, for example, waits for it.
    restoreCallbacks.push_back(std::move(callback));
    if (std::exchange(restoringCommandList, true))
        return;
    ClientManager::Instance().Get<KrelPVPService>().GetMatchCommands(
        game->GameData().matchId, [living = Engine::Handle<ActorManager>(this)](
                                      const Error& error, const Model::GetMatchCommandsResponse& response) {
            // The answer can arrive after this object is gone or the battle was cleaned up, so
            // both are checked before anything is touched.
            ActorManager* self = living.Get();
            if (!self || !self->simulation)
                return;
            // Reset before the callbacks run, so that one of them can start a new request. The
            // list is emptied first for the same reason: a callback added meanwhile belongs to the
            // next answer.
            self->restoringCommandList = false;
            const bool isRestored = !error && self->RestoreToCommandList(response.useCardCommands);
            for (const Callback& waiting : std::exchange(self->restoreCallbacks, {}))
                Tell(waiting, isRestored);
        });
}

// Adds all unknown plays first and goes back once afterwards, so that a single resimulation covers
// them. New plays that are all still in time give false.
bool ActorManager::RestoreToCommandList(const std::vector<Play>& plays)
{
    simulation->PostEvent({.eventType = AIEventTypes::RESET_LOADOUT});
    bool isNew = false;
    for (const Play& sent : plays) {
        // A play without an action id can't be told from those that the simulation already has.
        if (!sent || sent->actionID.empty() || simulation->IsDuplicateCommand(sent->actionID))
            continue;
        isNew = true;
        simulation->AppendMissedUseCardCommandId(sent->actionID);
        AddPlay(MakePlay(*simulation, *sent, sent->actionID, sent->lastActionID), {});
    }
    return isNew && MakeUpForLatePlays();
}

// Each callback is taken out of its play before it is called, so it can't be called a second time.
// CleanUp has cleared the simulation by then, so a play added from a callback is refused at once
// instead of joining the list.
void ActorManager::AnswerOpenPlays()
{
    for (const Play& open : std::exchange(openPlays, {}))
        Tell(std::exchange(open->successCallback, nullptr), false);
}

void ActorManager::ListenToConnection()
{
    auto& events = Tzor::Trevane::GameEventsManager::Instance();
    events.RegisterListener(Tzor::Trevane::GameEventsConstants::ON_SOCKET_CONNECTED,
                            Engine::Listener<>(this, &ActorManager::OnSocketConnected));
    events.RegisterListener(Tzor::Trevane::GameEventsConstants::ON_SOCKET_DISCONNECTED,
                            Engine::Listener<>(this, &ActorManager::OnConnectionDropped));
}

// Acts only when the state changes. Since isReachable starts as true, a missing network at the
// first check counts as a drop.
void ActorManager::CheckReachability()
{
    const bool wasReachable = std::exchange(isReachable, Engine::Port<Engine::Reachability>::Get().IsReachable());
    if (wasReachable && !isReachable)
        OnConnectionDropped();
    else if (!wasReachable && isReachable)
        OnSocketConnected();
}

void ActorManager::OnSocketConnected()
{
    // A battle that needs the server recovers even if no drop was noticed, since plays may have
    // been lost before the socket connected again.
    if (!isConnected || (simulation && game->NeedsServer()))
        OnConnectionRecovered();
}

void ActorManager::OnConnectionDropped()
{
    if (!simulation || !game->NeedsServer())
        return;
    // Stops the ticks through IsWaiting until OnConnectionRecovered sets it again.
    isConnected = false;
    Neighbour<IClientDisplay>().ShowLoading(LoadingView::NO_CONNECTION, true);
}

void ActorManager::OnConnectionRecovered()
{
    if (!simulation)
        return;
    isConnected = true;
    Neighbour<IClientDisplay>().HideLoading(LoadingView::NO_CONNECTION);
    if (!restoreOnMissedAction)
        return;
    // Shown before the request, because RestoreToServerCommandList may answer at once, for example
    // after the match has ended. If the battle is cleaned up meanwhile, the callback never comes,
    // and CleanUp hides the throbber itself.
    Neighbour<IClientDisplay>().ShowLoading(LoadingView::BLOCKING_THROBBER, true);
    RestoreToServerCommandList([](bool) { Neighbour<IClientDisplay>().HideLoading(LoadingView::BLOCKING_THROBBER); });
}

} // namespace Krel
