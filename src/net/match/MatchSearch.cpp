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
constexpr double DOUBT_SECONDS = 5; // how long a player who gives up waits for a server that hasn't answered anything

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
    Withdraw();
    AbortSearch();
}

void MatchSearch::AskBy(RequestBuilder& request)
{
    wanted.sent = request.weak_from_this();
    wanted.request.mReqId = ClientManager::Instance().Session().ServerIdOf(request.RequestId());
}

// The request isn't sent again, and its answer no longer counts.
void MatchSearch::StopAsking()
{
    ++number;
    if (const auto request = wanted.sent.lock())
        request->Cancel();
}

// Tells the server that the search is given up, whether or not it has got the request.
void MatchSearch::Withdraw()
{
    StopAsking();
    if (const auto request = std::exchange(wanted.request, {}); !request.mReqId.value_or("").empty())
        Send(CancelEndpoint(!wanted.tournament.empty()), request);
}

void MatchSearch::SendMatchRequestCancel(Done callback)
{
    // While the socket is closed, the server can hardly have got a search that it hasn't answered, so nobody waits.
    const auto connection = CurrentClient();
    const bool isOnItsWay = wanted.isAccepted || (connection && connection->IsSocketOpen());
    if (!onMatchFound || !isOnItsWay || wanted.request.mReqId.value_or("").empty()) {
        StopWaitingForMatch();
        callback(Match().CurrentMatch() ? ResponseError::Aborted() : Error());
        return;
    }
    StopAsking();
    const auto answer = [once = std::make_shared<Done>(std::move(callback))](const Error& error) {
        if (const Done callback = std::exchange(*once, {}))
            callback(error);
    };
    if (!wanted.isAccepted)
        matchTimeout.Start(DOUBT_SECONDS, [=, this] {
            StopWaitingForMatch();
            answer({});
        });
    Send(CancelEndpoint(!wanted.tournament.empty()), wanted.request, [=, this, of = number](const Error& error) {
        const bool isOurs = of == number;
        if (isOurs)
            matchTimeout.Stop();
        if (isOurs && error && error->statusCode != 0)
            return FetchMatch([=] { answer(error); });
        if (!error && isOurs && !Match().CurrentMatch()) {
            wanted.request = {};
            StopWaitingForMatch();
        }
        answer(!error && isOurs && Match().CurrentMatch() ? ResponseError::Aborted() : error);
    });
}

// If the server can't cancel a search any more, its match has begun. The push that tells so may have been lost with the
// socket.
void MatchSearch::FetchMatch(const std::function<void()>& onAnswer)
{
    Send(
        Endpoints::RECONNECT_MATCH, {{"match_id", ""}},
        [=, this, of = number](const Error&, const Model::KrelMatchFoundResponse& running) {
            if (of == number)
                OnMatchFound({}, std::make_shared<Model::KrelMatchFoundResponse>(running));
            onAnswer();
        },
        [](auto& request) { request.Background(); });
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
                 body, AcceptanceHandler(std::move(onAccepted)), [this](auto& request) { AskBy(request); });
}

void MatchSearch::SendTrainingMatchRequest(Model::MatchRequest body, MatchAnswer callback)
{
    Begin(std::move(callback));
    wanted.isTraining = true;
    StartMatchTimeout("ID_ERROR_PROCESSING_REQUEST"); // the player can't cancel this wait
    body.latency = static_cast<float>(Latency());
    SendForReply(Endpoints::REQUEST_TRAINING_MATCH, body, AcceptanceHandler({}),
                 [this](auto& request) { AskBy(request); });
}

Service::ReplyHandler<Model::MatchRequestResponse> MatchSearch::AcceptanceHandler(Accepted onAccepted)
{
    return [=, this, of = number](const Error& error, const auto& reply) {
        if (of != number)
            return;
        if (error) {
            Fail(error);
        } else if (reply.result && onMatchFound) { // otherwise the match has come before this reply
            wanted.request = *reply.result;
            wanted.isAccepted = true;
            if (onAccepted)
                onAccepted(*reply.result);
        }
    };
}

// If the server has refused the search, there is nothing to withdraw. Without an answer, it may have the request.
void MatchSearch::Fail(const Error& error)
{
    if (error->statusCode != 0)
        wanted.request = {};
    Withdraw();
    AnswerSearch(error, {});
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
    const bool isOfAnother = requestId && !wanted.request.directMatch && !wanted.request.mReqId.value_or("").empty() &&
                             requestId != wanted.request.mReqId;
    if (isOfAnother)
        return;
    Match().EnterMatch(*found, wanted.tournament, wanted.isTraining);
    AnswerSearch({}, *found);
}

Done MatchSearch::WaitForMatch(double timeoutSeconds, std::function<void()> onTimeout, MatchAnswer callback)
{
    Begin(std::move(callback));
    matchTimeout.Start(timeoutSeconds, [this, onTimeout = std::move(onTimeout)] {
        Withdraw();
        onMatchFound = {};
        onTimeout();
    });
    return FailureHandler();
}

Done MatchSearch::FailureHandler()
{
    return [this, weak = weak_from_this(), of = number](const Error& error) {
        if (const auto living = weak.lock(); living && error && of == number)
            Fail(error);
    };
}

void MatchSearch::StartMatchTimeout(const std::string& message)
{
    matchTimeout.Start(DIRECT_MATCH_SECONDS, [this, message] {
        ClientErrorManager::Instance().ShowErrorMessage(message);
        Fail(ResponseError());
    });
}

void MatchSearch::DirectBattleRequest(int selectedDeck, std::function<void(const std::string&)> onCreated,
                                      MatchAnswer callback)
{
    Begin(std::move(callback));
    Send(
        Endpoints::CREATE_DIRECT_MATCH,
        {{"selected_deck", selectedDeck}, {"lat", Latency()}, {"sim_version", BuildInfo::SimVersion}},
        [=, this, of = number](const Error& error, const Model::DirectMatchRequestResponse& created) {
            if (of != number)
                return;
            if (error) {
                Fail(error);
                return;
            }
            StartMatchTimeout();
            onCreated(created.matchCode);
        },
        [this](auto& request) { AskBy(request); });
}

void MatchSearch::AcceptDirectBattleRequest(int selectedDeck, const std::string& matchCode, MatchAnswer callback)
{
    Begin(std::move(callback));
    StartMatchTimeout();
    Send(
        Endpoints::ACCEPT_DIRECT_MATCH,
        {{"match_code", matchCode},
         {"selected_deck", selectedDeck},
         {"lat", Latency()},
         {"sim_version", BuildInfo::SimVersion}},
        [onAnswer = FailureHandler()](const Error& error, const auto&) { onAnswer(error); },
        [this](auto& request) { AskBy(request); });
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
