/*
 * Runs one search for a match at a time. Begin clears the previous one and listens for the
 * matchFound push; the request then passes through AskBy, which notes how to withdraw it. The
 * request's answer goes to OnAnswered, whereas the match itself comes by the push to OnMatchFound,
 * which enters it and answers the caller. Answer handlers capture the Search they belong to, and
 * comparing it with wanted keeps late answers from disturbing a newer search. onMatchFound and
 * onCancelled are emptied before they are called, since a callback may begin the next search.
 */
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
// How long a player who gives up waits for a server that hasn't answered anything. The withdrawal is sent again until
// shortly before the end, after 3 and after 7 s.
constexpr double DOUBT_SECONDS = 8;

// The first matches of a new player are part of the tutorial.
bool IsTutorialMatchNext(const Model::UserStat* stat)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    // Without gamedata or stat the answer is no. With 5 tutorial battles, 4 wins still lead to the
    // tutorial, 5 don't.
    return gamedata && stat && Setup::FTEEnabled &&
           stat->totalWins < static_cast<int>(gamedata->fteBattles.items.size());
}

} // namespace

MatchSearch::~MatchSearch()
{
    // The server isn't told here. The queued calls own their callbacks and hold nothing of this
    // object, so they can run after it's gone.
    AbortSearch();
}

KrelPVPService& MatchSearch::Match()
{
    return ClientManager::Instance().Get<KrelPVPService>();
}

void MatchSearch::Reset()
{
    // The old search is ended while wanted still points to it; replaced first, its withdrawal
    // would be lost.
    StopWaitingForMatch();
    wanted = std::make_shared<Search>();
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

void MatchSearch::AnswerCancel(const Error& error)
{
    if (const Done callback = std::exchange(onCancelled, {}))
        callback(error);
}

// The callbacks are called through the main-thread queue, since they may begin the next search.
void MatchSearch::AbortSearch()
{
    matchTimeout.Stop();
    if (onCancelled)
        Trevane::MainThreadManager::Instance().QueueEvent(
            [callback = std::exchange(onCancelled, {})] { callback({}); });
    if (onMatchFound)
        Trevane::MainThreadManager::Instance().QueueEvent(
            [callback = std::exchange(onMatchFound, {})] { callback(ResponseError::Aborted(), {}); });
}

void MatchSearch::StopWaitingForMatch()
{
    if (Match().CurrentMatch())
        return;
    GiveUp();
    AbortSearch();
}

void MatchSearch::AskBy(RequestBuilder& request)
{
    wanted->request = request.weak_from_this();
    wanted->requestId = ClientManager::Instance().Session().ServerIdOf(request.RequestId());
    // Without an id, withdraw stays null: a cancel then ends the search here at once, and the
    // server is told only if its answer gives a name.
    if (!wanted->requestId.empty())
        wanted->withdraw = CancelBy(*wanted, {.mReqId = wanted->requestId});
}

// The record names the search to the server.
MatchSearch::Withdrawal MatchSearch::CancelBy(const Search& search, Model::MatchRequestResponse record)
{
    const auto& endpoint = search.tournament.empty() ? Endpoints::CANCEL_MATCH : Endpoints::CANCEL_TOURNAMENT_MATCH;
    return
        [this, &endpoint, record = std::move(record)](Done callback) { Send(endpoint, record, std::move(callback)); };
}

void MatchSearch::GiveUp()
{
    const SearchPtr search = std::exchange(wanted, std::make_shared<Search>());
    Ignore(*search);
    // A withdrawal that is still unanswered isn't repeated. One that was answered is sent again,
    // unless EndCancel has cleared withdraw after a success.
    if (search->withdrawals == 0 || search->withdrawalAnswer)
        Withdraw(search);
}

// Nobody would play a match that comes of this search.
void MatchSearch::Ignore(const Search& search)
{
    for (const std::string& id : {search.requestId, search.accepted.mReqId.value_or("")})
        if (!id.empty())
            givenUp.insert(id);
}

void MatchSearch::Withdraw(const SearchPtr& search)
{
    if (const auto request = search->request.lock())
        request->SendNoMore();
    search->withdrawalAnswer.reset();
    // Only the last withdrawal counts. If the first goes by the request's id and a second by the
    // server's name, the answer to number 1 finds withdrawals at 2 and is dropped.
    const int number = ++search->withdrawals;
    if (search->withdraw)
        search->withdraw([=, this](const Error& error) {
            if (number != search->withdrawals)
                return;
            search->withdrawalAnswer = error;
            EndCancel(search);
        });
}

void MatchSearch::SendMatchRequestCancel(Done callback)
{
    const auto request = wanted->request.lock();
    const bool mayHaveArrived = wanted->isAnswered || (request && request->HasLeft());
    // There is nothing to ask the server if no search runs, the request hasn't left, or no
    // withdrawal is known. The cancel is then answered at once, with Aborted if a match exists.
    if (!onMatchFound || !mayHaveArrived || !wanted->withdraw) {
        StopWaitingForMatch();
        callback(Match().CurrentMatch() ? ResponseError::Aborted() : Error());
        return;
    }
    AnswerCancel({});
    onCancelled = std::move(callback);
    // After 8 s of doubt the search is given up, and AbortSearch reports the cancel as a success.
    if (!wanted->isAnswered)
        matchTimeout.Start(DOUBT_SECONDS, [this] { StopWaitingForMatch(); });
    Withdraw(wanted);
}

// Once the server has answered both the search and its withdrawal, the player knows whether there is a match.
void MatchSearch::EndCancel(const SearchPtr& search)
{
    if (search != wanted || !onCancelled || !search->isAnswered || !search->withdrawalAnswer)
        return;
    matchTimeout.Stop();
    const Error error = *search->withdrawalAnswer;
    // A status other than 0 is the server's refusal, so the match may be running and FetchMatch
    // looks for it. With status 0 the player gets the error and the search goes on.
    if (error && error->statusCode != 0)
        return FetchMatch([=, this] { AnswerCancel(error); });
    if (error)
        return AnswerCancel(error);
    // With withdraw cleared, the GiveUp in StopWaitingForMatch sends the server no further
    // withdrawal.
    search->withdraw = {};
    StopWaitingForMatch();
}

// If the server can't cancel a search any more, its match has begun. The push that tells so may have been lost with the
// socket.
void MatchSearch::FetchMatch(const std::function<void()>& onAnswer)
{
    Send(
        Endpoints::RECONNECT_MATCH, {{"match_id", ""}},
        [=, this, search = wanted](const Error&, const Model::KrelMatchFoundResponse& running) {
            if (search != wanted)
                return;
            // If there is a match, this answers the waiting cancel with Aborted, and the onAnswer
            // of EndCancel then finds no callback left. An empty matchId changes nothing, so
            // onAnswer passes on the refusal.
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
        // Stored before the request is built, since CancelBy chooses the tournament endpoint by
        // it.
        body.tournament = wanted->tournament = tournamentId;
    }
    body.latency = static_cast<float>(Latency());
    body.simVersion = BuildInfo::SimVersion;
    SendForReply(IsTutorialMatchNext(stat) ? Endpoints::REQUEST_TUTORIAL_MATCH
                 : tournamentId.empty()    ? Endpoints::REQUEST_MATCH
                                           : Endpoints::REQUEST_TOURNAMENT_MATCH,
                 body, AcceptanceHandler(std::move(onAccepted)), [this](auto& request) { AskBy(request); });
}

void MatchSearch::SendTrainingMatchRequest(Model::MatchRequest body, MatchAnswer callback)
{
    Begin(std::move(callback));
    // Has to follow Begin, since a Reset puts a fresh Search into wanted.
    wanted->isTraining = true;
    StartMatchTimeout("ID_ERROR_PROCESSING_REQUEST"); // the player can't cancel this wait
    body.latency = static_cast<float>(Latency());
    SendForReply(Endpoints::REQUEST_TRAINING_MATCH, body, AcceptanceHandler({}),
                 [this](auto& request) { AskBy(request); });
}

Service::ReplyHandler<Model::MatchRequestResponse> MatchSearch::AcceptanceHandler(Accepted onAccepted)
{
    return [=, this, search = wanted](const Error& error, const auto& reply) {
        if (!reply.result)
            return OnAnswered(search, error);
        search->accepted = *reply.result;
        // A search given up earlier learns the server's name for it only now, so its match has to
        // be ignored under that name too.
        if (search != wanted)
            Ignore(*search);
        // If the request's id is "a" and the server also calls the search "a", the withdrawal
        // already sent was enough. If it's called "b", OnAnswered withdraws it again under that
        // name.
        const bool isWithdrawn = search->withdrawals > 0 && search->accepted.mReqId == search->requestId;
        OnAnswered(search, {}, isWithdrawn ? Withdrawal() : CancelBy(*search, search->accepted));
        if (search == wanted && search->withdrawals == 0 && onMatchFound && onAccepted)
            onAccepted(search->accepted);
    };
}

// The answer may come when the search has already been given up, or after the match.
void MatchSearch::OnAnswered(const SearchPtr& search, const Error& error, Withdrawal withdrawal)
{
    search->isAnswered = true;
    const bool isNamed = withdrawal != nullptr;
    if (isNamed)
        search->withdraw = std::move(withdrawal);
    if (search->withdrawals > 0 && isNamed)
        Withdraw(search);
    else if (search->withdrawals > 0)
        EndCancel(search);
    else if (search == wanted && onMatchFound && error)
        Fail(error);
}

// If the server has refused the search, there is nothing to withdraw. Without an answer, it may have the request.
void MatchSearch::Fail(const Error& error)
{
    if (error->statusCode != 0)
        wanted->withdraw = {};
    // The search is given up before the callbacks run: one of them may begin another search, which
    // GiveUp would then end instead.
    GiveUp();
    AnswerSearch(error, {});
    AnswerCancel({});
}

void MatchSearch::OnMatchFound(const Error& error, const std::shared_ptr<Model::KrelMatchFoundResponse>& found)
{
    if (!onMatchFound)
        return;
    if (error)
        return Fail(error);
    if (!found || found->matchId.empty())
        return;
    const auto& requestId = found->pc.requestId;
    const std::string name = wanted->accepted.directMatch ? "" : wanted->accepted.mReqId.value_or("");
    // Once the server has named the search, a push with another requestId is dropped. Before that,
    // or with directMatch, only ids in givenUp are turned away. A push without requestId is
    // accepted.
    if (requestId && (name.empty() ? givenUp.contains(*requestId) : *requestId != name))
        return;
    wanted->withdrawals = 0; // the match takes place, although the player may have tried to cancel it
    Match().EnterMatch(*found, wanted->tournament, wanted->isTraining);
    AnswerSearch({}, *found);
    AnswerCancel(ResponseError::Aborted());
}

MatchSearch::Answered MatchSearch::WaitForMatch(double timeoutSeconds, std::function<void()> onTimeout,
                                                MatchAnswer callback)
{
    Begin(std::move(callback));
    matchTimeout.Start(timeoutSeconds, [this, onTimeout = std::move(onTimeout)] {
        // Emptied first, or AbortSearch would queue an Aborted answer for the caller besides
        // onTimeout.
        onMatchFound = {};
        StopWaitingForMatch();
        onTimeout();
    });
    // The other service may keep this function longer than MatchSearch lives, hence the weak
    // pointer. The search is captured now, so a late answer is credited to the right one.
    return [this, weak = weak_from_this(), search = wanted](const Error& error, Withdrawal withdrawal) {
        if (const auto living = weak.lock())
            OnAnswered(search, error, std::move(withdrawal));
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
        [=, this, search = wanted](const Error& error, const Model::DirectMatchRequestResponse& created) {
            OnAnswered(search, error);
            if (error || search != wanted || search->withdrawals > 0)
                return;
            // The 30 s begin with the code, not with the request. Started after the match was
            // found, the timer would later report a failure in the middle of the battle.
            if (onMatchFound) // otherwise the match has come before this answer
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
        [=, this, search = wanted](const Error& error, const auto&) { OnAnswered(search, error); },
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
    // self keeps this object alive while the action waits in PlaysAgainstBot. If another search
    // replaces wanted meanwhile, the running match isn't resumed.
    const auto ask = [=, this, self = shared_from_this(), search = wanted, callback = std::move(callback)] {
        Members body{{"match_id", ""}};
        if (const std::string ended = KrelPVPService::RememberedEnd(); !ended.empty())
            body["ended"] = ended;
        Send(Endpoints::RECONNECT_MATCH, body,
             [=, this](const Error& error, const Model::KrelMatchFoundResponse& running) {
                 if (error || running.matchId.empty() || search != wanted) {
                     callback({}, {});
                     return;
                 }
                 Match().ResumeMatch(running);
                 callback({}, running);
             });
    };
    // The question goes out after the stored plays have been dealt with, so that the server's
    // answer can take them into account.
    ClientManager::Instance().Get<PlaysAgainstBot>().AfterReportedPlays(ask);
}

} // namespace Tzor::Client
