#include "net/match/KrelPVPService.h"

#include "foundation/ConstantWrapper.h"
#include "foundation/Constants.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/match/RequestHash.h"
#include "net/neighbours/IBattle.h"
#include "net/neighbours/IInventory.h"
#include "net/requests/Endpoints.h"
#include "net/services/UserService.h"
#include "net/telemetry/TelemetryManager.h"

namespace Tzor::Client {

using Trevane::GameEventsConstants;
using Trevane::GameEventsManager;

void KrelPVPService::ResetVariables()
{
    StopWaitingForMatch();
    ++search;
    request.reset();
    match.reset();
    tournament.clear();
    isTraining = false;
    ready = false;
    isOver = false;
    opponentHasLeft = false;
    startTimestamp = 0;
    spectators = 0;
    cardsUsed.clear();
    readyTimeout.Stop();
}

// Subscribes to the pushes of a match, in place of any earlier listener.
void KrelPVPService::ListenToMessages()
{
    Off("matchFound");
    On<Model::KrelMatchFoundResponse>("matchFound",
                                      [this](const Error& error, const auto& found) { OnMatchFound(error, found); });
    Listen<Model::StartGameMessage>("startGame", [this](const auto& message) { OnStartGame(message); });
    Listen<Model::KrelMatchAction>("pvpAction", [this](const auto& action) { ExecuteAction(action, {}); });
    Listen<Model::OpponentDisconnectedMessage>("oppDisconnected",
                                               [this](const auto& message) { OnOpponentDisconnected(message); });
    Listen<Model::MatchMessage>("/match/message", [this](const auto& message) { OnMatchMessage(message); });
}

void KrelPVPService::OnConnected()
{
    if (match)
        RejoinMatch(match->matchId, false);
}

void KrelPVPService::RejoinMatch(const std::string& matchId, bool isSpectate)
{
    Send(Endpoints::REJOIN_MATCH, {{"match_id", matchId}, {"spectate", isSpectate}});
}

void KrelPVPService::EnterMatch(const Model::KrelMatchFoundResponse& found)
{
    match = found;
    clientSlot = std::clamp(found.pc.slot, 0, 1);
    spectators = 0; // during the search those of the match before may have been counted
}

void KrelPVPService::WatchMatch(const Model::SpectateMatchResponse& watched)
{
    ResetVariables();
    ListenToMessages();
    startTimestamp = watched.startTimestamp;
    spectators = watched.spectators;
}

void KrelPVPService::SendReady(const Simulation::AISystemCommands& commands)
{
    Members body{{"match_id", MatchId()}};
    if (!commands.empty())
        body["serialized_commands"] = Json::Write(commands);
    readyTimeout.Start(Gamedata::ConstantWrapper().GetPVPWaitForReadySeconds(), [this] { ready = true; });
    Send(Endpoints::READY, body, [this, number = search](const Error&, const Model::StartGameMessage& start) {
        // If the push "startGame" came before this reply, its start time holds.
        if (number == search && startTimestamp == 0)
            startTimestamp = start.startTimestampMs;
    });
}

void KrelPVPService::OnStartGame(const Model::StartGameMessage& message)
{
    if (!IsCurrentMatch(message.matchId) || isOver)
        return;
    readyTimeout.Stop();
    ready = true;
    startTimestamp = message.startTimestampMs;
}

void KrelPVPService::OnOpponentDisconnected(const Model::OpponentDisconnectedMessage& message)
{
    if (!match || isOver)
        return;
    if (!std::exchange(opponentHasLeft, true))
        Neighbour<IClientDisplay>().ShowCallout("ID_BATTLE_HUD_OPPONENT_LEFT_MATCH");
    if (IsCurrentMatch(message.matchId)) {
        readyTimeout.Stop();
        ready = true; // nobody is left to wait for
    }
}

void KrelPVPService::SendAction(const Simulation::UseCardAISystemCommand& command, std::function<void(bool)> callback)
{
    if (!match) {
        if (callback)
            callback(false);
        return;
    }
    const Model::KrelMatchAction action{.matchId = match->matchId,
                                        .latency = static_cast<float>(Latency()),
                                        .command = std::make_shared<Simulation::UseCardAISystemCommand>(command)};
    Send(
        Endpoints::ACT, action,
        [this, action, callback = std::move(callback)](const Error& error, const Model::KrelMatchAction& taken) {
            if (error && error->retriable)
                LookForPlay(action, callback);
            else
                ExecuteAction(taken, callback);
        },
        [](RequestBuilder& sent) {
            const Gamedata::ConstantWrapper constants;
            sent.MaxAttempts(constants.GetSendActionMaxAttempts()).Timeout(constants.GetSendActionTimeoutSeconds());
        });
}

// The request or its answer was lost. If the server has the play, so has the opponent.
void KrelPVPService::LookForPlay(const Model::KrelMatchAction& sent, const std::function<void(bool)>& callback)
{
    const auto isSent = [play = sent.command](const auto& known) {
        return known && known->slot == play->slot && known->cardId == play->cardId &&
               known->positionX == play->positionX && known->positionY == play->positionY &&
               known->spawnTick >= play->spawnTick; // the server may have moved it
    };
    Send(
        Endpoints::MATCH_COMMANDS, {{"match_id", sent.matchId}},
        [=, this, matchId = sent.matchId](const Error&, const Model::GetMatchCommandsResponse& known) {
            Model::KrelMatchAction taken{.matchId = matchId};
            const auto found = std::ranges::find_if(known.useCardCommands, isSent);
            if (found != known.useCardCommands.end()) {
                taken.actionId = (*found)->actionID;
                taken.lastActionId = (*found)->lastActionID;
                taken.command = *found;
            }
            ExecuteAction(taken, callback);
        },
        [](RequestBuilder& request) { request.Background(); });
}

void KrelPVPService::ExecuteAction(const Model::KrelMatchAction& action, const std::function<void(bool)>& callback)
{
    if (!action.command || !IsCurrentMatch(action.matchId) || isOver) {
        if (callback)
            callback(false);
        return;
    }
    const double serverStart = action.startTimestamp;
    if (serverStart != 0 && serverStart != startTimestamp && Gamedata::ConstantWrapper().IsStartTimeSyncedPerAct()) {
        TelemetryManager::Instance().ReportStartTimeDesync(action.matchId, startTimestamp, serverStart);
        startTimestamp = serverStart;
    }
    IBattle& battle = Neighbour<IBattle>();
    if (battle.ProcessPvpAction(action, callback) && action.command->slot == battle.LocalSlot())
        UpdateUsedCards(action.command->cardId);
}

void KrelPVPService::UpdateUsedCards(const std::string& cardId)
{
    CountCard(cardsUsed, cardId);
    if (const Model::User* user = ClientManager::Instance().User())
        CountFavoriteCard(user->id.value_or(""), cardId);
}

void KrelPVPService::SendCurrentTick(int currentTick)
{
    Send(Endpoints::SEND_TICK, {{"current_tick", currentTick}, {"match_id", MatchId()}});
}

void KrelPVPService::SendEmote(const std::string& emoteId)
{
    if (match)
        Send(Endpoints::EMOTE,
             {.matchId = match->matchId, .slot = Neighbour<IBattle>().LocalSlot(), .emoteId = emoteId});
}

void KrelPVPService::OnMatchMessage(const Model::MatchMessage& message)
{
    IBattle& battle = Neighbour<IBattle>();
    const bool isLocalSide = message.slot == battle.LocalSlot();
    if (message.type == Model::MatchMessageType::EMOTE) {
        if (!message.emoteId.value_or("").empty())
            GameEventsManager::Instance().BroadcastMessage(EMOTE_MESSAGE,
                                                           Model::EmoteInfo{*message.emoteId, isLocalSide});
    } else if (message.type == Model::MatchMessageType::SPECTATE_COUNT) {
        spectators = message.spectators;
        battle.UpdateSpectators(spectators);
    } else if (message.type == Model::MatchMessageType::CHEER) {
        GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_SPECTATOR_CHEER, isLocalSide ? 0 : 1);
    }
}

void KrelPVPService::MatchHeartBeat()
{
    ++missedHeartBeats;
    SendForReply(Endpoints::MATCH_HEARTBEAT, {}, [this](const Error& error, const auto& reply) {
        if (error)
            return;
        missedHeartBeats = 0;
        heartBeatResponseTime = reply.processingTimeMs;
    });
}

void KrelPVPService::SendMatchComplete(const MatchReport& report, Answer<Model::PVPMatchCompleteResponse> callback)
{
    isOver = true;
    const Model::User* user = ClientManager::Instance().User();
    Model::MatchCompleteRequest body{.matchId = MatchId(),
                                     .result = report.result,
                                     .stars = report.stars,
                                     .opponentStars = report.opponentStars,
                                     .cards = cardsUsed,
                                     .lastTick = report.state.matchEndedTick,
                                     .state = report.state.ToJson(),
                                     .gameEndType = report.endType,
                                     .gameData = report.gameData,
                                     .favoriteCard = user ? GetFavoriteCardAndCount(user->id.value_or("")) : nullptr};
    body.requestHash = RequestHash(body);
    const bool isTournament = !tournament.empty();
    SendForReply(isTournament ? Endpoints::COMPLETE_TOURNAMENT_MATCH : Endpoints::COMPLETE_MATCH, body,
                 [=, this](const Error& error, const auto& reply) {
                     Model::PVPMatchCompleteResponse result;
                     if (reply.result) {
                         result = *reply.result;
                         result.isTournament = isTournament;
                         OnCompleted(result);
                     }
                     if (callback)
                         callback(error, result);
                 });
}

void KrelPVPService::OnCompleted(const Model::PVPMatchCompleteResponse& result)
{
    if (result.dropsRewarded && result.drops)
        for (const auto& drop : *result.drops)
            if (drop.key.starts_with(Krel::Constants::ID_ITEM_PREFIX_PVP_CHEST))
                Neighbour<IInventory>().NewChestReceived(drop.key);
    ClientManager::Instance().Get<UserService>().UpdateDailyRewards(result.dailyRewards);
    completedMatches.push_back(result);
}

void KrelPVPService::JoinMatchRoom()
{
    room = MatchId();
}

void KrelPVPService::LeaveMatchRoom()
{
    // A revenge has been found while the battle before it was still there.
    const bool nextIsFound = match && match->matchId != room;
    if (!room.empty())
        Send(Endpoints::LEAVE_MATCH_ROOM, {{"match_id", std::exchange(room, {})}});
    if (!nextIsFound)
        ResetVariables();
}

} // namespace Tzor::Client
