#pragma once
// Finds a match for the player, and hands it to KrelPVPService, which takes part in it:
//
//     auto& search = ClientManager::Instance().Get<MatchSearch>();
//     search.SendMatchRequest({.cards = cards, .towers = towers, .specials = abilities}, onMatch);
//
// There is one search at a time; a new one ends the one before. Each answers once, with the match or an error: Aborted
// if it was given up, which the server is told as soon as it knows of the search.

#include "foundation/time/Deadline.h"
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

    // The caller fills in the deck. onAccepted hears how long it may take.
    void SendMatchRequest(Model::MatchRequest body, MatchAnswer callback, Accepted onAccepted = {},
                          const std::string& tournamentId = {});
    void SendTrainingMatchRequest(Model::MatchRequest body, MatchAnswer callback);
    // Answers Aborted if a match has been found meanwhile; it then takes place.
    void SendMatchRequestCancel(Done callback);

    // A battle between two players who know each other: one creates it and hands its code to the other.
    void DirectBattleRequest(int selectedDeck, std::function<void(const std::string& matchCode)> onCreated,
                             MatchAnswer callback);
    void AcceptDirectBattleRequest(int selectedDeck, const std::string& matchCode, MatchAnswer callback);

    // For a match that another service asks for. onTimeout is called in place of the callback. Hand what this returns
    // the answer of the request: an error ends the wait.
    Done WaitForMatch(double timeoutSeconds, std::function<void()> onTimeout, MatchAnswer callback);
    void StopWaitingForMatch(); // does nothing once there is a match

    // The match that was running when the program ended. Nothing if there is none, also after an error.
    void SendMatchReconnect(MatchAnswer callback);

    void Reset(); // forgets the search; to be called before each new one, and after a match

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

    // What is searched for.
    struct Wanted
    {
        std::optional<Model::MatchRequestResponse> request; // how the server knows the search
        std::string tournament;
        bool isTraining = false;
    };
    Wanted wanted;
    int number = 0;                          // counts the searches, so that late answers find theirs ended
    MatchAnswer onMatchFound;                // set while one goes on
    std::set<std::string> abandonedRequests; // ids; their matches are for nobody
    Deadline matchTimeout;
};

} // namespace Tzor::Client
