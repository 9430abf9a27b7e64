// How KrelPVPService finds a match.

#include "foundation/CurrentGamedata.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/MainThreadManager.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/neighbours/IGameMode.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

namespace {

constexpr double DIRECT_MATCH_SECONDS = 30; // without a search among all players

// The first matches of a new player are part of the tutorial.
bool IsTutorialMatchNext(const Model::UserStat* stat)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    return gamedata && stat && Neighbour<IGameMode>().IsTutorialEnabled() &&
           stat->totalWins < static_cast<int>(gamedata->fteBattles.items.size());
}

const auto& CancelEndpoint(bool isTournament)
{
    return isTournament ? Endpoints::CANCEL_TOURNAMENT_MATCH : Endpoints::CANCEL_MATCH;
}

} // namespace

KrelPVPService::~KrelPVPService()
{
    AbortSearch();
}

void KrelPVPService::BeginSearch(MatchAnswer callback)
{
    ResetVariables();
    onMatchFound = std::move(callback);
    ListenToMessages();
}

void KrelPVPService::AnswerSearch(const Error& error, const std::optional<Model::KrelMatchFoundResponse>& found)
{
    matchTimeout.Stop();
    if (const MatchAnswer callback = std::exchange(onMatchFound, {}))
        callback(error, found);
}

// The callback is answered through the main-thread queue, since it may begin the next search.
void KrelPVPService::AbortSearch()
{
    matchTimeout.Stop();
    if (onMatchFound)
        Trevane::MainThreadManager::Instance().QueueEvent(
            [callback = std::exchange(onMatchFound, {})] { callback(ResponseError::Aborted(), {}); });
}

void KrelPVPService::StopWaitingForMatch()
{
    if (current.match)
        return;
    ++search;
    if (const auto abandoned = std::exchange(current.request, {}))
        Abandon(*abandoned, !current.tournament.empty());
    AbortSearch();
}

// The server would go on searching for a player who has left.
void KrelPVPService::Abandon(const Model::MatchRequestResponse& abandoned, bool isTournament)
{
    Forget(abandoned);
    Send(CancelEndpoint(isTournament), abandoned);
}

// Notes a cancelled request, since the server may have pushed a match for it already.
void KrelPVPService::Forget(const Model::MatchRequestResponse& cancelled)
{
    if (!cancelled.mReqId.value_or("").empty())
        abandonedRequests.insert(*cancelled.mReqId);
}

void KrelPVPService::SendMatchRequestCancel(Done callback)
{
    if (!current.request) {
        StopWaitingForMatch();
        callback(current.match ? ResponseError::Aborted() : Error());
        return;
    }
    Send(CancelEndpoint(!current.tournament.empty()), *current.request, [=, this, number = search](const Error& error) {
        const bool isOurs = number == search;
        if (!error && isOurs && !current.match) {
            Forget(*std::exchange(current.request, {}));
            StopWaitingForMatch();
        }
        callback(!error && isOurs && current.match ? ResponseError::Aborted() : error);
    });
}

void KrelPVPService::SendMatchRequest(Model::MatchRequest body, MatchAnswer callback, Accepted onAccepted,
                                      const std::string& tournamentId)
{
    BeginSearch(std::move(callback));
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    if (!tournamentId.empty()) {
        if (!stat || stat->league < 1) {
            Neighbour<IClientDisplay>().ShowAlert(
                {.title = "Invalid League",
                 .message = "You need to be in League 1 or higher to play in tournaments.",
                 .isCritical = false});
            AnswerSearch(ResponseError(), {});
            return;
        }
        body.tournament = current.tournament = tournamentId;
    }
    body.latency = static_cast<float>(Latency());
    body.simVersion = BuildInfo::SimVersion;
    SendForReply(IsTutorialMatchNext(stat)    ? Endpoints::REQUEST_TUTORIAL_MATCH
                 : current.tournament.empty() ? Endpoints::REQUEST_MATCH
                                              : Endpoints::REQUEST_TOURNAMENT_MATCH,
                 body, AcceptanceHandler(std::move(onAccepted)));
}

void KrelPVPService::SendTrainingMatchRequest(Model::MatchRequest body, MatchAnswer callback)
{
    BeginSearch(std::move(callback));
    current.isTraining = true;
    StartMatchTimeout("ID_ERROR_PROCESSING_REQUEST"); // nobody can cancel this wait
    body.latency = static_cast<float>(Latency());
    SendForReply(Endpoints::REQUEST_TRAINING_MATCH, body, AcceptanceHandler({}));
}

Service::ReplyHandler<Model::MatchRequestResponse> KrelPVPService::AcceptanceHandler(Accepted onAccepted)
{
    return
        [=, this, number = search, isTournament = !current.tournament.empty()](const Error& error, const auto& reply) {
            if (number != search) {
                if (reply.result)
                    Abandon(*reply.result, isTournament);
            } else if (error) {
                AnswerSearch(error, {});
            } else if (reply.result && onMatchFound) { // else the match has come first
                current.request = *reply.result;
                if (onAccepted)
                    onAccepted(*reply.result);
            }
        };
}

void KrelPVPService::OnMatchFound(const Error& error, const std::shared_ptr<Model::KrelMatchFoundResponse>& found)
{
    missedHeartBeats = 0;
    if (!onMatchFound)
        return;
    if (error) {
        AnswerSearch(error, {});
        return;
    }
    if (!found || found->matchId.empty())
        return;
    const auto& requestId = found->pc.requestId;
    const bool isOfAnother = requestId && current.request && !current.request->directMatch &&
                             !current.request->mReqId.value_or("").empty() && requestId != current.request->mReqId;
    if (isOfAnother || (requestId && abandonedRequests.contains(*requestId)))
        return;
    EnterMatch(*found);
    AnswerSearch({}, *found);
}

Done KrelPVPService::WaitForMatch(double timeoutSeconds, std::function<void()> onTimeout, MatchAnswer callback)
{
    BeginSearch(std::move(callback));
    matchTimeout.Start(timeoutSeconds, [this, onTimeout = std::move(onTimeout)] {
        onMatchFound = {};
        onTimeout();
    });
    return FailureHandler();
}

Done KrelPVPService::FailureHandler()
{
    return [this, weak = weak_from_this(), number = search](const Error& error) {
        if (const auto living = weak.lock(); living && error && number == search)
            AnswerSearch(error, {});
    };
}

void KrelPVPService::StartMatchTimeout(const std::string& message)
{
    matchTimeout.Start(DIRECT_MATCH_SECONDS, [this, message] {
        ClientErrorManager::Instance().ShowErrorMessage(message);
        AnswerSearch(ResponseError(), {});
    });
}

void KrelPVPService::DirectBattleRequest(int selectedDeck, std::function<void(const std::string&)> onCreated,
                                         MatchAnswer callback)
{
    BeginSearch(std::move(callback));
    Send(Endpoints::CREATE_DIRECT_MATCH,
         {{"selected_deck", selectedDeck}, {"lat", Latency()}, {"sim_version", BuildInfo::SimVersion}},
         [=, this, number = search](const Error& error, const Model::DirectMatchRequestResponse& created) {
             if (number != search)
                 return;
             if (error) {
                 AnswerSearch(error, {});
                 return;
             }
             StartMatchTimeout();
             onCreated(created.matchCode);
         });
}

void KrelPVPService::AcceptDirectBattleRequest(int selectedDeck, const std::string& matchCode, MatchAnswer callback)
{
    BeginSearch(std::move(callback));
    StartMatchTimeout();
    Send(Endpoints::ACCEPT_DIRECT_MATCH,
         {{"match_code", matchCode},
          {"selected_deck", selectedDeck},
          {"lat", Latency()},
          {"sim_version", BuildInfo::SimVersion}},
         FailureHandler());
}

void KrelPVPService::SendMatchReconnect(MatchAnswer callback)
{
    if (!Neighbour<IGameMode>().MayReconnectMatch()) {
        callback({}, {});
        return;
    }
    ResetVariables();
    ListenToMessages();
    AfterReportedPlays([=, this, callback = std::move(callback)] {
        Send(Endpoints::RECONNECT_MATCH, {{"match_id", ""}},
             [=, this, number = search](const Error& error, const Model::KrelMatchFoundResponse& running) {
                 if (error || running.matchId.empty() || number != search) {
                     callback({}, {});
                     return;
                 }
                 EnterMatch(running);
                 current.startTimestamp = running.startTimestamp;
                 current.tournament = running.tournamentConfigId;
                 RejoinMatch(running.matchId, false);
                 callback({}, running);
             });
    });
}

} // namespace Tzor::Client
