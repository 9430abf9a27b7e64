#pragma once
// Finds a match for the player, and hands it to KrelPVPService, which takes part in it:
//
//     auto& search = ClientManager::Instance().Get<MatchSearch>();
//     search.SendMatchRequest({.cards = cards, .towers = towers, .specials = abilities}, onMatch);
//
// There is one search at a time: starting another ends it. Each search answers once, with the match or an error. A
// search that was given up answers Aborted. Its request isn't sent any more, and the server is told at once, by the id
// of the request. Some servers have a name of their own for the search: if their late answer gives it, they are told
// again. If a match comes of it all the same, it's ignored.

#include "foundation/time/DelayedCall.h"
#include "model/match/MatchFound.h"
#include "net/requests/Service.h"

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>

namespace Tzor::Client {

class KrelPVPService;

class MatchSearch : public Service
{
public:
    using Service::Service;
    ~MatchSearch() override;

    using MatchAnswer = Answer<std::optional<Model::KrelMatchFoundResponse>>;
    using Accepted = std::function<void(const Model::MatchRequestResponse& request)>;

    // The caller fills in only the deck of `body`. onAccepted is told how long the search may take.
    void SendMatchRequest(Model::MatchRequest body, MatchAnswer callback, Accepted onAccepted = {},
                          const std::string& tournamentId = {});
    void SendTrainingMatchRequest(Model::MatchRequest body, MatchAnswer callback);
    // Answers Aborted if a match has been found meanwhile; that match takes place. Without any answer from the server
    // to the search or to this, it answers after some seconds that the search is over.
    void SendMatchRequestCancel(Done callback);
    bool IsSearching() const { return onMatchFound != nullptr; }

    // A battle between two players who know each other: one creates it and hands its code to the other.
    void DirectBattleRequest(int selectedDeck, std::function<void(const std::string& matchCode)> onCreated,
                             MatchAnswer callback);
    void AcceptDirectBattleRequest(int selectedDeck, const std::string& matchCode, MatchAnswer callback);

    // Asks the server to end a search.
    using Withdrawal = std::function<void(Done callback)>;
    // Takes the answer to another service's request: an error, which ends the wait, or how the server withdraws the
    // search. Without a Withdrawal, that is by the id of the request.
    using Answered = std::function<void(const Error& error, Withdrawal withdrawal)>;

    // Waits for a match that another service requests. After a time-out, onTimeout is called in place of the callback.
    // That service passes its request to AskBy, and its answer to the returned function.
    Answered WaitForMatch(double timeoutSeconds, std::function<void()> onTimeout, MatchAnswer callback);
    void AskBy(RequestBuilder& request);
    void StopWaitingForMatch(); // gives up the search; does nothing once there is a match

    // Takes the player back into the match that was running when the program ended. Answers with neither a match nor an
    // error if there is none or the request fails.
    void SendMatchReconnect(MatchAnswer callback);

    void Reset(); // forgets the search; called by KrelPVPService whenever it forgets its match

private:
    // A match that the player is looking for, or was: the answer to its request may come later.
    struct Search
    {
        std::weak_ptr<RequestBuilder> request;
        std::string requestId;                 // under which the server may know the search
        Model::MatchRequestResponse accepted;  // the server's answer to a search; empty before, and for direct battles
        Withdrawal withdraw;                   // null if there is nothing to withdraw
        bool isAnswered = false;               // or no answer can come
        int withdrawals = 0;                   // how often it was to be ended, even if the server couldn't be asked yet
        std::optional<Error> withdrawalAnswer; // to the last time
        std::string tournament;
        bool isTraining = false;
    };
    using SearchPtr = std::shared_ptr<Search>;

    static KrelPVPService& Match();

    void Begin(MatchAnswer callback);
    void AnswerSearch(const Error& error, const std::optional<Model::KrelMatchFoundResponse>& found);
    void AbortSearch();
    void AnswerCancel(const Error& error);
    Withdrawal CancelBy(const Search& search, Model::MatchRequestResponse record);
    void GiveUp();
    void Ignore(const Search& search);
    void Withdraw(const SearchPtr& search);
    void EndCancel(const SearchPtr& search);
    void Fail(const Error& error);
    void FetchMatch(const std::function<void()>& onAnswer);
    void OnAnswered(const SearchPtr& search, const Error& error, Withdrawal withdrawal = {});
    ReplyHandler<Model::MatchRequestResponse> AcceptanceHandler(Accepted onAccepted);
    void StartMatchTimeout(const std::string& message = "ID_DIRECT_MATCH_WAIT_TIME_EXPIRED");
    void OnMatchFound(const Error& error, const std::shared_ptr<Model::KrelMatchFoundResponse>& found);

    SearchPtr wanted = std::make_shared<Search>();
    std::set<std::string> givenUp; // ids of searches whose matches don't count
    MatchAnswer onMatchFound;      // set while a search goes on
    Done onCancelled;              // set while the player waits for its end
    DelayedCall matchTimeout;
};

} // namespace Tzor::Client
