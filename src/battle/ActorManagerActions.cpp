// How plays enter the battle of ActorManager: in time, late, or after they were
// lost and found again on the server.

#include "battle/ActorManager.h"
#include "battle/KrelGame.h"
#include "foundation/GameEventsConstants.h"
#include "foundation/GameEventsManager.h"
#include "net/ClientManager.h"
#include "net/TelemetryManager.h"
#include "net/match/KrelPVPService.h"
#include "net/neighbours/IClientDisplay.h"
#include "net/neighbours/Neighbour.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;

namespace {

constexpr int REBUILD_INTERVAL = 30; // ticks between two requests for the server's list

void Answer(const ActorManager::Callback& callback, bool tookPlace)
{
    if (callback)
        callback(tookPlace);
}

// As the simulation wants it, whoever sent it.
ActorManager::Play MakePlay(AISystem& simulation, const UseCardAISystemCommand& sent, const std::string& actionID,
                            const std::string& lastActionID)
{
    const auto play = simulation.NewUseCardCommand(sent.slot, sent.level, sent.cardId, sent.spawnTick, sent.spawnDelay,
                                                   sent.positionX, sent.positionY);
    play->actionID = actionID;
    play->lastActionID = lastActionID;
    return play;
}

} // namespace

void ActorManager::ProcessPvpAction(const Model::KrelMatchAction& action, Callback callback)
{
    if (!simulation || !action.command) {
        Answer(callback, false);
        return;
    }
    const std::string actionID = action.actionId.value_or("");
    if (!actionID.empty() && simulation->IsDuplicateCommand(actionID)) {
        Answer(callback, true);
        return;
    }
    const Play play = MakePlay(*simulation, *action.command, actionID, action.lastActionId.value_or(""));
    if (play->tick >= simulation->TotalTicks()) {
        AddPlay(play, std::move(callback), false);
        return;
    }
    if (restoreOnMissedAction && !play->lastActionID.empty() && !simulation->IsDuplicateCommand(play->lastActionID)) {
        waitingPlays[actionID] = {play, std::move(callback)};
        simulation->PostEvent({.eventType = AIEventTypes::MISSED_ACTION});
        return;
    }
    AddLatePlay(play, std::move(callback));
}

void ActorManager::AddLatePlay(const Play& play, Callback callback)
{
    simulation->AppendLateUseCardCommandId(play->actionID);
    TelemetryManager::Instance().ReportLateCommand(simulation->TotalTicks() - play->tick);
    AddPlay(play, std::move(callback), restoreOnInvalidTick);
    if (restoreOnInvalidTick)
        ResimulateFromSnapshot(play->tick);
}

void ActorManager::AddPlay(const Play& play, Callback callback, bool delayed)
{
    // Once the simulation has taken the play, it accounts for the mana itself.
    const auto isTaken = std::make_shared<bool>(false);
    play->successCallback = [living = Engine::Handle<ActorManager>(this), isTaken, slot = play->slot, cost = play->cost,
                             callback](bool tookPlace) {
        const ActorManager* self = living.Get();
        if (!tookPlace && !*isTaken && self && self->simulation)
            self->simulation->RefundEnergy(slot, cost);
        Answer(callback, tookPlace);
    };
    if (delayed)
        simulation->AddAISystemDelayedCommand(play);
    else
        simulation->AddAISystemCommand(play);
    *isTaken = true;
}

void ActorManager::OnAIEvent(const AIEvent& event)
{
    if (event.eventType != AIEventTypes::MISSED_ACTION)
        return;
    TelemetryManager::Instance().ReportMissedCommand();
    if (!restoreOnMissedAction || restoringCommandList ||
        (lastRebuildTick >= 0 && simulation->TotalTicks() < lastRebuildTick + REBUILD_INTERVAL))
        return;
    lastRebuildTick = simulation->TotalTicks();
    RestoreToServerCommandList({});
}

void ActorManager::RestoreToServerCommandList(Callback callback)
{
    if (!simulation || restoringCommandList) {
        Answer(callback, false);
        return;
    }
    restoringCommandList = true;
    ClientManager::Instance().Get<KrelPVPService>().GetMatchCommands(
        game->GameData().matchId, [living = Engine::Handle<ActorManager>(this), callback = std::move(callback)](
                                      const Error& error, const Model::GetMatchCommandsResponse& response) {
            ActorManager* self = living.Get();
            bool isRestored = false;
            if (self && self->simulation) {
                self->restoringCommandList = false;
                isRestored = !error && self->RestoreToCommandList(response.useCardCommands);
            }
            Answer(callback, isRestored);
        });
}

bool ActorManager::RestoreToCommandList(const std::vector<Play>& plays)
{
    simulation->PostEvent({.eventType = AIEventTypes::RESET_LOADOUT});
    int validTick = simulation->TotalTicks();
    bool isAnyMissing = false;
    for (const Play& sent : plays) {
        if (!sent || simulation->IsDuplicateCommand(sent->actionID))
            continue;
        const Play play = MakePlay(*simulation, *sent, sent->actionID, sent->lastActionID);
        simulation->AppendMissedUseCardCommandId(play->actionID);
        Callback callback;
        if (const auto waiting = waitingPlays.extract(play->actionID))
            callback = std::move(waiting.mapped().callback);
        isAnyMissing = true;
        validTick = std::min(validTick, play->tick);
        AddPlay(play, std::move(callback), true);
    }
    return isAnyMissing && (validTick >= simulation->TotalTicks() || ResimulateFromSnapshot(validTick));
}

void ActorManager::AnswerWaitingPlays()
{
    for (const auto& [id, waiting] : std::exchange(waitingPlays, {}))
        Answer(waiting.callback, false);
}

void ActorManager::ListenToConnection()
{
    auto& events = Tzor::Trevane::GameEventsManager::Instance();
    events.RegisterListener(Tzor::Trevane::GameEventsConstants::ON_SOCKET_CONNECTED,
                            Engine::Listener<>(this, &ActorManager::OnConnectionRecovered));
    events.RegisterListener(Tzor::Trevane::GameEventsConstants::ON_SOCKET_DISCONNECTED,
                            Engine::Listener<>(this, &ActorManager::OnConnectionDropped));
}

void ActorManager::OnConnectionDropped()
{
    if (!simulation)
        return;
    takeSnapshots = false;
    isTickingDisabled = true;
    Neighbour<IClientDisplay>().ShowLoading(LoadingView::NO_CONNECTION, true);
}

void ActorManager::OnConnectionRecovered()
{
    if (!simulation)
        return;
    Neighbour<IClientDisplay>().HideLoading(LoadingView::NO_CONNECTION);
    const auto resume = [living = Engine::Handle<ActorManager>(this)](bool) {
        if (ActorManager* self = living.Get()) {
            self->takeSnapshots = true;
            self->isTickingDisabled = false;
        }
    };
    if (restoreOnMissedAction && !restoringCommandList)
        RestoreToServerCommandList(resume);
    else
        resume(true);
}

} // namespace Krel
