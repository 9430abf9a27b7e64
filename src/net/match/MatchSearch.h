#pragma once
// Finds a match for the player, and hands it to KrelPVPService, which takes part in it:
//
//     auto& search = ClientManager::Instance().Get<MatchSearch>();
//     search.SendMatchRequest({.cards = cards, .towers = towers, .specials = abilities}, onMatch);
//
// There is one search at a time: starting another ends it. Each search answers once, with the match or an error. A
// search that was given up answers Aborted, and is cancelled at the server as soon as the server has accepted it.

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
    // Answers Aborted if a match has been found meanwhile; that match takes place.
    void SendMatchRequestCancel(Done callback);

    // A battle between two players who know each other: one creates it and hands its code to the other.
    void DirectBattleRequest(int selectedDeck, std::function<void(const std::string& matchCode)> onCreated,
                             MatchAnswer callback);
    void AcceptDirectBattleRequest(int selectedDeck, const std::string& matchCode, MatchAnswer callback);

    // Waits for a match that another service requests. After a time-out, onTimeout is called in place of the callback.
    // That service calls the returned function with the reply to its request; an error ends the wait.
    Done WaitForMatch(double timeoutSeconds, std::function<void()> onTimeout, MatchAnswer callback);
    void StopWaitingForMatch(); // gives up the search; does nothing once there is a match

    // Takes the player back into the match that was running when the program ended. Answers with neither a match nor an
    // error if there is none or the request fails.
    void SendMatchReconnect(MatchAnswer callback);

    void Reset(); // forgets the search; called by KrelPVPService whenever it forgets its match

private:
    static KrelPVPService& Match();

    void Begin(MatchAnswer callback);
    void AnswerSearch(const Error& error, const std::optional<Model::KrelMatchFoundResponse>& found);
    void AbortSearch();
    void Forget(const Model::MatchRequestResponse& cancelled);
    void Abandon(const Model::MatchRequestResponse& abandoned, bool isTournament);
    ReplyHandler<Model::MatchRequestResponse> AcceptanceHandler(Accepted onAccepted);
    Done FailureHandler();
    void StartMatchTimeout(const std::string& message = "ID_DIRECT_MATCH_WAIT_TIME_EXPIRED");
    void OnMatchFound(const Error& error, const std::shared_ptr<Model::KrelMatchFoundResponse>& found);

    // The match that the player is looking for.
    struct Wanted
    {
        std::optional<Model::MatchRequestResponse> request; // set once the server has accepted the search
        std::string tournament;
        bool isTraining = false;
    };
    Wanted wanted;
    int number = 0;           // counts the searches, so that late answers of an earlier one are recognised
    MatchAnswer onMatchFound; // set while a search goes on
    std::set<std::string> abandonedRequests; // ids; a match found for one of them is ignored
    DelayedCall matchTimeout;
};

} // namespace Tzor::Client
