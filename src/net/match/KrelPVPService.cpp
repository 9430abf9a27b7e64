#include "net/match/KrelPVPService.h"

#include "engine/device/Preferences.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Constants.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/match/MatchReportHash.h"
#include "net/match/MatchSearch.h"
#include "net/match/PlaysAgainstBot.h"
#include "net/neighbours/IBattle.h"
#include "net/neighbours/IInventory.h"
#include "net/requests/Endpoints.h"
#include "net/services/UserService.h"
#include "net/telemetry/TelemetryManager.h"

namespace Tzor::Client {

using Trevane::GameEventsConstants;
using Trevane::GameEventsManager;

namespace {

// Moves the mana reservation from the play that was sent to the play that the server returned. If the server returned
// none, the player gets the mana back.
void HandOnReservation(const Model::KrelMatchAction& sent, const Model::KrelMatchAction& taken)
{
    const Simulation::EnergyReservation reserved = std::exchange(sent.command->reserved, nullptr);
    if (taken.command)
        taken.command->reserved = reserved;
}

// Another player may log in on this device before the match's result is answered.
std::string RememberedEndKey()
{
    return "ended_match_" + ClientManager::Instance().Session().playerId;
}

} // namespace

void KrelPVPService::ResetVariables()
{
    ClientManager::Instance().Get<MatchSearch>().Reset();
    current = {};
    readyTimeout.Stop();
}

// Subscribes to the pushes of a match, and ends earlier subscriptions to them.
void KrelPVPService::ListenToMessages()
{
    Listen<Model::StartGameMessage>("startGame", [this](const auto& message) { OnStartGame(message); });
    Listen<Model::KrelMatchAction>("pvpAction", [this](const auto& action) { ExecuteAction(action, {}); });
    Listen<Model::OpponentDisconnectedMessage>("oppDisconnected",
                                               [this](const auto& message) { OnOpponentDisconnected(message); });
    Listen<Model::OpponentReconnectedMessage>("oppReconnected", [this](const auto&) { OnOpponentReconnected(); });
    Listen<Model::MatchMessage>("/match/message", [this](const auto& message) { OnMatchMessage(message); });
}

void KrelPVPService::OnConnected()
{
    if (current.match)
        RejoinMatch(current.match->matchId, false);
}

void KrelPVPService::RejoinMatch(const std::string& matchId, bool isSpectate)
{
    Send(Endpoints::REJOIN_MATCH, {{"match_id", matchId}, {"spectate", isSpectate}});
}

void KrelPVPService::EnterMatch(const Model::KrelMatchFoundResponse& found, const std::string& tournament,
                                bool isTraining)
{
    current.match = found;
    missedHeartBeats = 0;
    current.tournament = tournament;
    current.isTraining = isTraining;
    clientSlot = std::clamp(found.pc.slot, 0, 1);
}

// Enters a match that was running when the program last ended.
void KrelPVPService::ResumeMatch(const Model::KrelMatchFoundResponse& running)
{
    EnterMatch(running, running.tournamentConfigId, running.isTraining);
    current.startTimestamp = running.startTimestamp;
    RejoinMatch(running.matchId, false);
}

void KrelPVPService::WatchMatch(const Model::SpectateMatchResponse& watched)
{
    ResetVariables();
    ListenToMessages();
    current.watched = watched.match ? watched.match->matchId : "";
    current.startTimestamp = watched.startTimestamp;
    current.spectators = watched.spectators;
}

void KrelPVPService::SendReady(const Simulation::AISystemCommands& commands)
{
    Members body{{"match_id", MatchId()}};
    if (!commands.empty())
        body["serialized_commands"] = Json::Write(commands);
    readyTimeout.Start(Gamedata::ConstantWrapper().GetPVPWaitForReadySeconds(), [this] { current.ready = true; });
    Send(
        Endpoints::READY, body,
        [this, of = MatchId()](const Error&, const Model::StartGameMessage& start) {
            // If the push "startGame" came before this reply, its start time is kept.
            if (of == MatchId() && current.startTimestamp == 0 && !IsAgainstBot())
                current.startTimestamp = start.startTimestampMs;
        },
        [this](RequestBuilder& request) {
            if (IsAgainstBot()) // the battle takes place whatever the server says
                request.Background();
        });
}

// Not every server names the match. If it is named, this may be the late start of an earlier one.
void KrelPVPService::OnStartGame(const Model::StartGameMessage& message)
{
    const bool isOfAnother = !message.matchId.empty() && !IsCurrentMatch(message.matchId);
    if (!current.match || isOfAnother || current.isOver)
        return;
    readyTimeout.Stop();
    current.ready = true;
    if (!IsAgainstBot()) // a match against the bot didn't wait for the server, and goes by this device's clock
        current.startTimestamp = message.startTimestampMs;
}

void KrelPVPService::OnOpponentDisconnected(const Model::OpponentDisconnectedMessage& message)
{
    if (!current.match || current.isOver)
        return;
    if (!std::exchange(current.opponentHasLeft, true) && IsInBattle())
        TellThatOpponentHasLeft();
    if (IsCurrentMatch(message.matchId)) {
        readyTimeout.Stop();
        current.ready = true; // nobody is left to wait for
    }
}

// If the opponent is back before the player's battle begins, the player isn't told that the opponent was away.
void KrelPVPService::OnOpponentReconnected()
{
    if (!IsInBattle())
        current.opponentHasLeft = false;
}

void KrelPVPService::TellThatOpponentHasLeft()
{
    Neighbour<IClientDisplay>().ShowCallout("ID_BATTLE_HUD_OPPONENT_LEFT_MATCH");
}

void KrelPVPService::SendAction(const Simulation::UseCardAISystemCommand& command, std::function<void(bool)> callback)
{
    if (!current.match || current.isOver) {
        if (callback)
            callback(false);
        return;
    }
    const Model::KrelMatchAction action{.matchId = current.match->matchId,
                                        .latency = static_cast<float>(Latency()),
                                        .command = std::make_shared<Simulation::UseCardAISystemCommand>(command)};
    Send(
        Endpoints::ACT, action,
        [this, action, callback = std::move(callback)](const Error& error, const Model::KrelMatchAction& taken) {
            if (error && error->retriable)
                return LookForPlay(action, callback);
            HandOnReservation(action, taken);
            ExecuteAction(taken, callback);
        },
        [](RequestBuilder& sent) {
            const Gamedata::ConstantWrapper constants;
            sent.MaxAttempts(constants.GetSendActionMaxAttempts()).Timeout(constants.GetSendActionTimeoutSeconds());
        });
}

// Called when a play was sent but its answer didn't come: asks the server whether it has the play. If it has, the
// opponent has it too, and the player's own battle must run it.
void KrelPVPService::LookForPlay(const Model::KrelMatchAction& sent, const std::function<void(bool)>& callback)
{
    const auto isSent = [play = sent.command](const auto& known) {
        return known && known->slot == play->slot && known->cardId == play->cardId &&
               known->positionX == play->positionX && known->positionY == play->positionY &&
               known->spawnTick >= play->spawnTick; // the server may have moved it to a later tick
    };
    Send(
        Endpoints::MATCH_COMMANDS, {{"match_id", sent.matchId}},
        [=, this](const Error&, const Model::GetMatchCommandsResponse& known) {
            Model::KrelMatchAction taken{.matchId = sent.matchId};
            const auto found = std::ranges::find_if(known.useCardCommands, isSent);
            if (found != known.useCardCommands.end()) {
                taken.actionId = (*found)->actionID;
                taken.lastActionId = (*found)->lastActionID;
                taken.command = *found;
            }
            HandOnReservation(sent, taken);
            ExecuteAction(taken, callback);
        },
        [](RequestBuilder& request) { request.Background(); });
}

void KrelPVPService::ExecuteAction(const Model::KrelMatchAction& action, const std::function<void(bool)>& callback)
{
    if (!action.command || !IsCurrentMatch(action.matchId) || current.isOver) {
        if (callback)
            callback(false);
        return;
    }
    const double serverStart = action.startTimestamp;
    if (serverStart != 0 && serverStart != current.startTimestamp &&
        Gamedata::ConstantWrapper().IsStartTimeSyncedPerAct()) {
        TelemetryManager::Instance().ReportStartTimeDesync(action.matchId, current.startTimestamp, serverStart);
        current.startTimestamp = serverStart;
    }
    IBattle& battle = Neighbour<IBattle>();
    if (battle.ProcessPvpAction(action, callback) && action.command->slot == battle.LocalSlot())
        UpdateUsedCards(action.command->cardId);
}

void KrelPVPService::UpdateUsedCards(const std::string& cardId)
{
    CountCard(current.cardsUsed, cardId);
    if (const Model::User* user = ClientManager::Instance().User())
        CountFavoriteCard(user->id.value_or(""), cardId);
}

void KrelPVPService::SendCurrentTick(int currentTick)
{
    Send(Endpoints::SEND_TICK, {{"current_tick", currentTick}, {"match_id", MatchId()}});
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

void KrelPVPService::SendEmote(const std::string& emoteId)
{
    if (current.match)
        Send(Endpoints::EMOTE,
             {.matchId = current.match->matchId, .slot = Neighbour<IBattle>().LocalSlot(), .emoteId = emoteId});
}

// Skips messages of an earlier match: its opponent may still be sending some from the result screen. But not every
// server names the match.
void KrelPVPService::OnMatchMessage(const Model::MatchMessage& message)
{
    const std::string known = current.match ? current.match->matchId : current.watched;
    if (known.empty() || (!message.matchId.empty() && message.matchId != known))
        return;
    IBattle& battle = Neighbour<IBattle>();
    const bool isLocalSide = message.slot == battle.LocalSlot();
    if (message.type == Model::MatchMessageType::EMOTE) {
        if (!message.emoteId.value_or("").empty())
            GameEventsManager::Instance().BroadcastMessage(EMOTE_MESSAGE,
                                                           Model::EmoteInfo{*message.emoteId, isLocalSide});
    } else if (message.type == Model::MatchMessageType::SPECTATE_COUNT) {
        current.spectators = message.spectators;
        battle.UpdateSpectators(current.spectators);
    } else if (message.type == Model::MatchMessageType::CHEER) {
        GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_SPECTATOR_CHEER, isLocalSide ? 0 : 1);
    }
}

void KrelPVPService::RememberEnd()
{
    auto& preferences = Engine::Preferences::Instance();
    preferences.SetString(RememberedEndKey(), MatchId());
    preferences.FlushInBackground(); // the program may be killed before the result is sent
}

std::string KrelPVPService::RememberedEnd()
{
    return Engine::Preferences::Instance().GetString(RememberedEndKey());
}

void KrelPVPService::SendMatchComplete(const MatchReport& report, Answer<Model::PVPMatchCompleteResponse> callback)
{
    current.isOver = true;
    const Model::User* user = ClientManager::Instance().User();
    Model::MatchCompleteRequest body{.matchId = MatchId(),
                                     .result = report.result,
                                     .stars = report.stars,
                                     .opponentStars = report.opponentStars,
                                     .cards = current.cardsUsed,
                                     .lastTick = report.state.matchEndedTick,
                                     .state = report.state.ToJson(),
                                     .gameEndType = report.endType,
                                     .gameData = report.gameData,
                                     .favoriteCard = user ? GetFavoriteCardAndCount(user->id.value_or("")) : nullptr};
    body.requestHash = MatchReportHash(body);
    const bool isTournament = !current.tournament.empty();
    const auto send = [=, this, self = shared_from_this(), callback = std::move(callback)] {
        SendForReply(isTournament ? Endpoints::COMPLETE_TOURNAMENT_MATCH : Endpoints::COMPLETE_MATCH, body,
                     [=, this](const Error& error, const auto& reply) {
                         if (!error)
                             Engine::Preferences::Instance().DeleteKey(RememberedEndKey());
                         Model::PVPMatchCompleteResponse result;
                         if (reply.result) {
                             result = *reply.result;
                             result.isTournament = isTournament;
                             OnCompleted(result, reply.inventory.has_value());
                         }
                         if (callback)
                             callback(error, result);
                     });
    };
    if (IsAgainstBot())
        ClientManager::Instance().Get<PlaysAgainstBot>().AfterReportedPlays(send);
    else
        send();
}

void KrelPVPService::OnCompleted(const Model::PVPMatchCompleteResponse& result, bool hasInventory)
{
    std::vector<std::string> chests;
    if (result.dropsRewarded && result.drops)
        for (const auto& drop : *result.drops)
            if (drop.key.starts_with(Krel::Constants::ID_ITEM_PREFIX_PVP_CHEST))
                chests.push_back(drop.key);
    const auto place = [chests](const Error&) {
        for (const std::string& chest : chests)
            Neighbour<IInventory>().NewChestReceived(chest);
    };
    // A chest keeps its slot only if the inventory lists it.
    if (chests.empty() || hasInventory)
        place({});
    else
        Neighbour<IInventory>().GetInventory(place);
    ClientManager::Instance().Get<UserService>().UpdateDailyRewards(result.dailyRewards);
    completedMatches.push_back(result);
}

void KrelPVPService::JoinMatchRoom()
{
    room = MatchId();
    if (current.opponentHasLeft) // the opponent left while the battle was loading
        TellThatOpponentHasLeft();
}

void KrelPVPService::LeaveMatchRoom()
{
    // The next match may be a revenge, found while the finished battle was still on the screen.
    const bool nextIsFound = current.match && current.match->matchId != room;
    // If the login has ended, the player was cut off, and may go on with the training after the next one.
    if (IsInBattle() && current.isTraining && CurrentClient())
        ClientManager::Instance().Get<PlaysAgainstBot>().ReportLeaving(std::exchange(room, {}));
    else if (!room.empty())
        Send(Endpoints::LEAVE_MATCH_ROOM, {{"match_id", std::exchange(room, {})}});
    if (!nextIsFound)
        ResetVariables();
}

} // namespace Tzor::Client
