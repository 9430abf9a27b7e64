#include "net/match/MatchSearch.h"

#include "foundation/CurrentGamedata.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/Setup.h"
#include "foundation/events/MainThreadManager.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/match/PlaysAgainstBot.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

namespace {

constexpr double DIRECT_MATCH_SECONDS = 30; // how long to wait for a direct or training match

// The first matches of a new player are part of the tutorial.
bool IsTutorialMatchNext(const Model::UserStat* stat)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    return gamedata && stat && Setup::FTEEnabled &&
           stat->totalWins < static_cast<int>(gamedata->fteBattles.items.size());
}

const auto& CancelEndpoint(bool isTournament)
{
    return isTournament ? Endpoints::CANCEL_TOURNAMENT_MATCH : Endpoints::CANCEL_MATCH;
}

} // namespace

MatchSearch::~MatchSearch()
{
    AbortSearch();
}

KrelPVPService& MatchSearch::Match()
{
    return ClientManager::Instance().Get<KrelPVPService>();
}

void MatchSearch::Reset()
{
    StopWaitingForMatch();
    ++number;
    wanted = {};
}

void MatchSearch::Begin(MatchAnswer callback)
{
    Match().ResetVariables();
    onMatchFound = std::move(callback);
    Off("matchFound");
    On<Model::KrelMatchFoundResponse>("matchFound",
                                      [this](const Error& error, const auto& found) { OnMatchFound(error, found); });
    Match().ListenToMessages();
}

void MatchSearch::AnswerSearch(const Error& error, const std::optional<Model::KrelMatchFoundResponse>& found)
{
    matchTimeout.Stop();
    if (const MatchAnswer callback = std::exchange(onMatchFound, {}))
        callback(error, found);
}

// The callback is called through the main-thread queue, since it may begin the next search.
void MatchSearch::AbortSearch()
{
    matchTimeout.Stop();
    if (onMatchFound)
        Trevane::MainThreadManager::Instance().QueueEvent(
            [callback = std::exchange(onMatchFound, {})] { callback(ResponseError::Aborted(), {}); });
}

void MatchSearch::StopWaitingForMatch()
{
    if (Match().CurrentMatch())
        return;
    ++number;
    if (const auto abandoned = std::exchange(wanted.request, {}))
        Abandon(*abandoned, !wanted.tournament.empty());
    AbortSearch();
}

// Cancels the request at the server, which would otherwise go on searching.
void MatchSearch::Abandon(const Model::MatchRequestResponse& abandoned, bool isTournament)
{
    Forget(abandoned);
    Send(CancelEndpoint(isTournament), abandoned);
}

// Notes a cancelled request, since the server may already have pushed a match for it.
void MatchSearch::Forget(const Model::MatchRequestResponse& cancelled)
{
    if (!cancelled.mReqId.value_or("").empty())
        abandonedRequests.insert(*cancelled.mReqId);
}

void MatchSearch::SendMatchRequestCancel(Done callback)
{
    if (!wanted.request) {
        StopWaitingForMatch();
        callback(Match().CurrentMatch() ? ResponseError::Aborted() : Error());
        return;
    }
    Send(CancelEndpoint(!wanted.tournament.empty()), *wanted.request, [=, this, of = number](const Error& error) {
        const bool isOurs = of == number;
        if (!error && isOurs && !Match().CurrentMatch()) {
            Forget(*std::exchange(wanted.request, {}));
            StopWaitingForMatch();
        }
        callback(!error && isOurs && Match().CurrentMatch() ? ResponseError::Aborted() : error);
    });
}

void MatchSearch::SendMatchRequest(Model::MatchRequest body, MatchAnswer callback, Accepted onAccepted,
                                   const std::string& tournamentId)
{
    Begin(std::move(callback));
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
        body.tournament = wanted.tournament = tournamentId;
    }
    body.latency = static_cast<float>(Latency());
    body.simVersion = BuildInfo::SimVersion;
    SendForReply(IsTutorialMatchNext(stat)   ? Endpoints::REQUEST_TUTORIAL_MATCH
                 : wanted.tournament.empty() ? Endpoints::REQUEST_MATCH
                                             : Endpoints::REQUEST_TOURNAMENT_MATCH,
                 body, AcceptanceHandler(std::move(onAccepted)));
}

void MatchSearch::SendTrainingMatchRequest(Model::MatchRequest body, MatchAnswer callback)
{
    Begin(std::move(callback));
    wanted.isTraining = true;
    StartMatchTimeout("ID_ERROR_PROCESSING_REQUEST"); // the player can't cancel this wait
    body.latency = static_cast<float>(Latency());
    SendForReply(Endpoints::REQUEST_TRAINING_MATCH, body, AcceptanceHandler({}));
}

Service::ReplyHandler<Model::MatchRequestResponse> MatchSearch::AcceptanceHandler(Accepted onAccepted)
{
    return [=, this, of = number, isTournament = !wanted.tournament.empty()](const Error& error, const auto& reply) {
        if (of != number) {
            if (reply.result)
                Abandon(*reply.result, isTournament);
        } else if (error) {
            AnswerSearch(error, {});
        } else if (reply.result && onMatchFound) { // otherwise the match has come before this reply
            wanted.request = *reply.result;
            if (onAccepted)
                onAccepted(*reply.result);
        }
    };
}

void MatchSearch::OnMatchFound(const Error& error, const std::shared_ptr<Model::KrelMatchFoundResponse>& found)
{
    if (!onMatchFound)
        return;
    if (error) {
        AnswerSearch(error, {});
        return;
    }
    if (!found || found->matchId.empty())
        return;
    const auto& requestId = found->pc.requestId;
    const bool isOfAnother = requestId && wanted.request && !wanted.request->directMatch &&
                             !wanted.request->mReqId.value_or("").empty() && requestId != wanted.request->mReqId;
    if (isOfAnother || (requestId && abandonedRequests.contains(*requestId)))
        return;
    Match().EnterMatch(*found, wanted.tournament, wanted.isTraining);
    AnswerSearch({}, *found);
}

Done MatchSearch::WaitForMatch(double timeoutSeconds, std::function<void()> onTimeout, MatchAnswer callback)
{
    Begin(std::move(callback));
    matchTimeout.Start(timeoutSeconds, [this, onTimeout = std::move(onTimeout)] {
        onMatchFound = {};
        onTimeout();
    });
    return FailureHandler();
}

Done MatchSearch::FailureHandler()
{
    return [this, weak = weak_from_this(), of = number](const Error& error) {
        if (const auto living = weak.lock(); living && error && of == number)
            AnswerSearch(error, {});
    };
}

void MatchSearch::StartMatchTimeout(const std::string& message)
{
    matchTimeout.Start(DIRECT_MATCH_SECONDS, [this, message] {
        ClientErrorManager::Instance().ShowErrorMessage(message);
        AnswerSearch(ResponseError(), {});
    });
}

void MatchSearch::DirectBattleRequest(int selectedDeck, std::function<void(const std::string&)> onCreated,
                                      MatchAnswer callback)
{
    Begin(std::move(callback));
    Send(Endpoints::CREATE_DIRECT_MATCH,
         {{"selected_deck", selectedDeck}, {"lat", Latency()}, {"sim_version", BuildInfo::SimVersion}},
         [=, this, of = number](const Error& error, const Model::DirectMatchRequestResponse& created) {
             if (of != number)
                 return;
             if (error) {
                 AnswerSearch(error, {});
                 return;
             }
             StartMatchTimeout();
             onCreated(created.matchCode);
         });
}

void MatchSearch::AcceptDirectBattleRequest(int selectedDeck, const std::string& matchCode, MatchAnswer callback)
{
    Begin(std::move(callback));
    StartMatchTimeout();
    Send(Endpoints::ACCEPT_DIRECT_MATCH,
         {{"match_code", matchCode},
          {"selected_deck", selectedDeck},
          {"lat", Latency()},
          {"sim_version", BuildInfo::SimVersion}},
         FailureHandler());
}

void MatchSearch::SendMatchReconnect(MatchAnswer callback)
{
    if (!Setup::ReconnectMatch) {
        callback({}, {});
        return;
    }
    Match().ResetVariables();
    Match().ListenToMessages();
    const auto ask = [=, this, self = shared_from_this(), of = number, callback = std::move(callback)] {
        Send(Endpoints::RECONNECT_MATCH, {{"match_id", ""}},
             [=, this](const Error& error, const Model::KrelMatchFoundResponse& running) {
                 if (error || running.matchId.empty() || of != number) {
                     callback({}, {});
                     return;
                 }
                 Match().ResumeMatch(running);
                 callback({}, running);
             });
    };
    ClientManager::Instance().Get<PlaysAgainstBot>().AfterReportedPlays(ask);
}

} // namespace Tzor::Client
