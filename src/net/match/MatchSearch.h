#pragma once
// Finds a match for the player, and hands it to KrelPVPService, which takes part in it:
//
//     auto& search = ClientManager::Instance().Get<MatchSearch>();
//     search.SendMatchRequest({.cards = cards, .towers = towers, .specials = abilities}, onMatch);
//
// There is one search at a time: starting another ends it. Each search answers once, with the match or an error. A
// search that was given up answers Aborted. Its request isn't sent any more, and the server is told at once, since it
// may have got the request although no answer has come.

#include "foundation/time/DelayedCall.h"
#include "model/match/MatchFound.h"
#include "net/requests/Service.h"

#include <functional>
#include <memory>
#include <optional>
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

    // A battle between two players who know each other: one creates it and hands its code to the other.
    void DirectBattleRequest(int selectedDeck, std::function<void(const std::string& matchCode)> onCreated,
                             MatchAnswer callback);
    void AcceptDirectBattleRequest(int selectedDeck, const std::string& matchCode, MatchAnswer callback);

    // Waits for a match that another service requests. After a time-out, onTimeout is called in place of the callback.
    // That service passes its request to AskBy, and calls the returned function with the reply; an error ends the wait.
    Done WaitForMatch(double timeoutSeconds, std::function<void()> onTimeout, MatchAnswer callback);
    void AskBy(RequestBuilder& request); // the search is withdrawn by this request's id
    void StopWaitingForMatch();          // gives up the search; does nothing once there is a match

    // Takes the player back into the match that was running when the program ended. Answers with neither a match nor an
    // error if there is none or the request fails.
    void SendMatchReconnect(MatchAnswer callback);

    void Reset(); // forgets the search; called by KrelPVPService whenever it forgets its match

private:
    static KrelPVPService& Match();

    void Begin(MatchAnswer callback);
    void AnswerSearch(const Error& error, const std::optional<Model::KrelMatchFoundResponse>& found);
    void AbortSearch();
    void StopAsking();
    void Withdraw();
    void Fail(const Error& error);
    void FetchMatch(const std::function<void()>& onAnswer);
    ReplyHandler<Model::MatchRequestResponse> AcceptanceHandler(Accepted onAccepted);
    Done FailureHandler();
    void StartMatchTimeout(const std::string& message = "ID_DIRECT_MATCH_WAIT_TIME_EXPIRED");
    void OnMatchFound(const Error& error, const std::shared_ptr<Model::KrelMatchFoundResponse>& found);

    // The match that the player is looking for.
    struct Wanted
    {
        Model::MatchRequestResponse request; // only its id until the server has accepted the search
        bool isAccepted = false;
        std::weak_ptr<RequestBuilder> sent; // the request itself
        std::string tournament;
        bool isTraining = false;
    };
    Wanted wanted;
    int number = 0;           // counts the searches, so that late answers of an earlier one are recognised
    MatchAnswer onMatchFound; // set while a search goes on
    DelayedCall matchTimeout;
};

} // namespace Tzor::Client
