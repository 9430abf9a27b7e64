// How plays enter the battle of ActorManager: in time, late, or after they were
// lost and found again on the server.

#include "battle/ActorManager.h"
#include "battle/KrelGame.h"
#include "engine/Port.h"
#include "engine/ports/Reachability.h"
#include "foundation/GameEventsConstants.h"
#include "foundation/GameEventsManager.h"
#include "net/ClientManager.h"
#include "net/TelemetryManager.h"
#include "net/match/KrelPVPService.h"
#include "net/neighbours/IClientDisplay.h"
#include "net/neighbours/Neighbour.h"
#include "simulation/Arithmetic.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;

namespace {

constexpr int REBUILD_INTERVAL = 30; // ticks between two requests for the server's list

// Plays may come without a callback, so an empty one is passed over here instead of being checked
// by each caller.
void Answer(const ActorManager::Callback& callback, bool tookPlace)
{
    if (callback)
        callback(tookPlace);
}

// As the simulation wants it, whoever sent it.
ActorManager::Play MakePlay(AISystem& simulation, const UseCardAISystemCommand& sent, const std::string& actionID,
                            const std::string& lastActionID)
{
    // The new command takes over both ids but neither the sender's tick nor its cost, since those
    // belong to the sender's own copy.
    const auto play = simulation.NewUseCardCommand(sent.slot, sent.level, sent.cardId, sent.spawnTick, sent.spawnDelay,
                                                   sent.positionX, sent.positionY);
    play->actionID = actionID;
    play->lastActionID = lastActionID;
    return play;
}

} // namespace

// Sorts a play from the server: refused without a simulation or command, confirmed if already
// known, added if in time, and otherwise late. With the simulation at tick 100 a play for tick 120
// is in time, and so is one for 100; at 125 the first would be 5 ticks late.
void ActorManager::ProcessPvpAction(const Model::KrelMatchAction& action, Callback callback)
{
    if (!simulation || !action.command) {
        Answer(callback, false);
        return;
    }
    const std::string actionID = action.actionId.value_or("");
    // A play can arrive twice, or come again after the server's list brought it. The sender hears
    // true, because the first copy is in the match or waiting for the rebuild.
    if (simulation->IsDuplicateCommand(actionID) || waitingPlays.contains(actionID)) {
        Answer(callback, true);
        return;
    }
    const Play play = MakePlay(*simulation, *action.command, actionID, action.lastActionId.value_or(""));
    if (play->tick >= simulation->TotalTicks()) {
        AddPlay(play, std::move(callback), false);
        return;
    }
    // A late play names the one before it. If the simulation doesn't know that one either, at
    // least two plays are missing, and adding this one alone would leave a gap. It waits with its
    // callback until the server's list has been fetched. Without both ids the gap can't be seen,
    // and the play is merely late.
    if (restoreOnMissedAction && !actionID.empty() && !play->lastActionID.empty() &&
        !simulation->IsDuplicateCommand(play->lastActionID)) {
        waitingPlays[actionID] = {play, std::move(callback)};
        simulation->PostEvent({.eventType = AIEventTypes::MISSED_ACTION});
        return;
    }
    AddLatePlay(play, std::move(callback));
}

void ActorManager::AddLatePlay(const Play& play, Callback callback)
{
    simulation->AppendLateUseCardCommandId(play->actionID);
    TelemetryManager::Instance().ReportLateCommand(WrapSubtract(simulation->TotalTicks(), play->tick));
    AddPlay(play, std::move(callback), restoreOnInvalidTick);
    // This follows AddPlay, since the rerun has to find the play among the commands.
    if (restoreOnInvalidTick)
        ResimulateFromSnapshot(play->tick);
}

// Hands a play to the simulation and makes sure that its callback can be answered later. `delayed`
// is for plays that belong to ticks already simulated.
void ActorManager::AddPlay(const Play& play, Callback callback, bool delayed)
{
    if (!simulation) {
        Answer(callback, false);
        return;
    }
    // Once the simulation has taken the play, it accounts for the mana itself.
    const auto isTaken = std::make_shared<bool>(false);
    // The callback can outlive the manager, so it holds a handle and still answers the caller when
    // the manager is gone. Slot and cost are copied, because a play captured by its own callback
    // would keep itself alive.
    play->successCallback = [living = Engine::Handle<ActorManager>(this), isTaken, slot = play->slot, cost = play->cost,
                             callback](bool tookPlace) {
        const ActorManager* self = living.Get();
        if (!tookPlace && !*isTaken && self && self->simulation)
            self->simulation->RefundEnergy(slot, cost);
        Answer(callback, tookPlace);
    };
    // A play with a cleared callback has had its answer; what stays in the list is what
    // AnswerOpenPlays still has to answer.
    std::erase_if(openPlays, [](const Play& open) { return !open->successCallback; });
    openPlays.push_back(play);
    if (delayed)
        simulation->AddAISystemDelayedCommand(play);
    else
        simulation->AddAISystemCommand(play);
    *isTaken = true;
}

// Notes the gap and leaves the request to RebuildAfterMissedAction, so that no history is
// rewritten while an event is being handled.
void ActorManager::OnAIEvent(const AIEvent& event)
{
    if (event.eventType == AIEventTypes::MISSED_ACTION) {
        TelemetryManager::Instance().ReportMissedCommand();
        isMissingPlays = true;
    } else if (event.eventType == AIEventTypes::SHORT_MANA) {
        simulation->AddShortMana();
        TelemetryManager::Instance().ReportShortMana(game->GameData().matchId);
    }
}

// Asks for the server's list when plays are missing, but not too often: after a request at tick
// 100 the next can go out at 130. A negative lastRebuildTick means that none has been made. Until
// then the flag stays set, so a later call tries again.
void ActorManager::RebuildAfterMissedAction()
{
    if (!isMissingPlays || !restoreOnMissedAction ||
        (lastRebuildTick >= 0 && simulation->TotalTicks() < lastRebuildTick + REBUILD_INTERVAL))
        return;
    isMissingPlays = false;
    lastRebuildTick = simulation->TotalTicks();
    RestoreToServerCommandList({});
}

// Fetches the server's list and plays whatever is missing here. The callback hears true if the
// past was changed by it, and false for a replay, a failed request or a list without news.
void ActorManager::RestoreToServerCommandList(Callback callback)
{
    if (!simulation || game->GameType() == Model::GameTypes::REPLAY) {
        Answer(callback, false);
        return;
    }
    // Whoever asks meanwhile hears the same answer: the end of the match must know what this one finds.
    restoreCallbacks.push_back(std::move(callback));
    // One request at a time: a second caller has left its callback in the queue above and is done.
    if (std::exchange(restoringCommandList, true))
        return;
    ClientManager::Instance().Get<KrelPVPService>().GetMatchCommands(
        game->GameData().matchId, [living = Engine::Handle<ActorManager>(this)](
                                      const Error& error, const Model::GetMatchCommandsResponse& response) {
            ActorManager* self = living.Get();
            if (!self || !self->simulation)
                return;
            // Cleared before the callbacks run, so that one of them can start a new request.
            self->restoringCommandList = false;
            const bool isRestored = !error && self->RestoreToCommandList(response.useCardCommands);
            // After a failed request the waiting plays are still there, and the flag makes the
            // rebuild try again.
            self->isMissingPlays |= !self->waitingPlays.empty();
            // The queue is emptied first; a callback that asks again then adds to a fresh list and
            // not to the one being walked.
            for (const Callback& waiting : std::exchange(self->restoreCallbacks, {}))
                Answer(waiting, isRestored);
        });
}

// Adds the plays that the simulation lacks, then reruns it from the earliest of them. At tick 200,
// missing plays for 150 and 180 lead to a rerun from 150; a single one for 210 is merely added,
// and the result is false.
bool ActorManager::RestoreToCommandList(const std::vector<Play>& plays)
{
    // KrelGame resets the player's hand on this event.
    simulation->PostEvent({.eventType = AIEventTypes::RESET_LOADOUT});
    int validTick = simulation->TotalTicks();
    const auto add = [&](const Play& play, Callback callback) {
        simulation->AppendMissedUseCardCommandId(play->actionID);
        validTick = std::min(validTick, play->tick);
        AddPlay(play, std::move(callback), true);
    };
    for (const Play& sent : plays) {
        // One without an id can't be told from those that are here.
        if (!sent || sent->actionID.empty() || simulation->IsDuplicateCommand(sent->actionID))
            continue;
        // Taking the play out of the waiting ones gives its callback to the server's copy and
        // keeps the loop below from adding it a second time.
        const auto waiting = waitingPlays.extract(sent->actionID);
        add(MakePlay(*simulation, *sent, sent->actionID, sent->lastActionID),
            waiting ? std::move(waiting.mapped().callback) : Callback());
    }
    // The server took these in after it had made the list.
    for (auto& [id, waiting] : std::exchange(waitingPlays, {}))
        add(waiting.play, std::move(waiting.callback));
    // Plays still to come change nothing that has happened.
    return validTick < simulation->TotalTicks() && ResimulateFromSnapshot(validTick);
}

// Gives false to everyone still waiting for an answer. Both lists are emptied before the calls, so
// callbacks can't disturb the loops.
void ActorManager::AnswerOpenPlays()
{
    for (const auto& [id, waiting] : std::exchange(waitingPlays, {}))
        Answer(waiting.callback, false);
    // The callback is taken out of the play, so the simulation can't answer the same caller again.
    for (const Play& open : std::exchange(openPlays, {}))
        Answer(std::exchange(open->successCallback, nullptr), false);
}

void ActorManager::ListenToConnection()
{
    auto& events = Tzor::Trevane::GameEventsManager::Instance();
    events.RegisterListener(Tzor::Trevane::GameEventsConstants::ON_SOCKET_CONNECTED,
                            Engine::Listener<>(this, &ActorManager::OnConnectionRecovered));
    events.RegisterListener(Tzor::Trevane::GameEventsConstants::ON_SOCKET_DISCONNECTED,
                            Engine::Listener<>(this, &ActorManager::OnConnectionDropped));
}

// Reacts to changes and not to the state itself: two checks in a row without a network report one
// drop.
void ActorManager::CheckReachability()
{
    const bool wasReachable = std::exchange(isReachable, Engine::Port<Engine::Reachability>::Get().IsReachable());
    if (wasReachable && !isReachable)
        OnConnectionDropped();
    else if (!wasReachable && isReachable)
        OnConnectionRecovered();
}

void ActorManager::OnConnectionDropped()
{
    if (!simulation)
        return;
    // A resume still waiting for the server sees this and leaves the match stopped.
    isConnected = false;
    takeSnapshots = false;
    isTickingDisabled = true;
    Neighbour<IClientDisplay>().ShowLoading(LoadingView::NO_CONNECTION, true);
}

// Starts the match again after a drop. With restoreOnMissedAction it stands still until the
// server's list has been asked for, as plays may have been lost meanwhile. The answer itself
// doesn't matter: the match resumes after a failed request too.
void ActorManager::OnConnectionRecovered()
{
    if (!simulation)
        return;
    isConnected = true;
    Neighbour<IClientDisplay>().HideLoading(LoadingView::NO_CONNECTION);
    const auto resume = [living = Engine::Handle<ActorManager>(this)](bool) {
        ActorManager* self = living.Get();
        if (!self)
            return;
        Neighbour<IClientDisplay>().HideLoading(LoadingView::BLOCKING_THROBBER);
        if (!self->isConnected)
            return; // lost again meanwhile
        self->takeSnapshots = true;
        self->isTickingDisabled = false;
    };
    if (!restoreOnMissedAction) {
        resume(true);
        return;
    }
    Neighbour<IClientDisplay>().ShowLoading(LoadingView::BLOCKING_THROBBER, true);
    RestoreToServerCommandList(resume);
}

} // namespace Krel
