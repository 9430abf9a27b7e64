#pragma once
// The turn-based matches of our other games. This game has none.
//
//     ClientManager::Instance().Get<PVPService>().SendMatchRequest(team, callback);
//
// The server's pushes have the same names for turn-based matches as for this game's matches (KrelPVPService). So the
// two services must never share a connection: this one opens its own when it is first asked for.

#include "extras/model/match/TurnBasedMatch.h"
#include "foundation/time/DelayedCall.h"
#include "net/client/ClientManager.h"
#include "net/requests/LoadingScope.h"
#include "net/requests/Service.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client {

class PVPService : public Service
{
public:
    using Service::Service;
    ~PVPService() override;

    using Team = std::vector<std::string>; // card ids
    template <class T> using MatchAnswer = Answer<std::optional<T>>;

    const std::string& MatchID() const { return matchId; } // empty until a match is set up
    bool IsReady() const { return isReady; }
    bool IsAsync() const { return isAsync; } // the computer plays for the opponent
    bool IsTrainerMatch() const { return isTrainerMatch; }
    const ServiceRecords::PlayerInfo& OpponentInfo() const { return opponentInfo; }
    const ServiceRecords::PlayerInfo& PCInfo() const { return pcInfo; }

    // The search begins once the socket is open. If it finds no opponent in time, the match is against the computer.
    void SendMatchRequest(const Team& team, MatchAnswer<ServiceRecords::MatchFoundResponse> callback);
    void SendTrainingMatchRequest(const Team& team, MatchAnswer<ServiceRecords::MatchFoundResponse> callback);
    void SendMatchRequestCancel(Done callback);
    // If no match is running or the request fails, the answer has neither a match nor an error.
    void SendMatchReconnect(MatchAnswer<ServiceRecords::MatchReconnectMessage> callback);

    void SendMatchReady();
    void SendAction(ServiceRecords::PVPAction action);
    void SendTargetChange(int target);
    void SendEmote(const std::string& emoteId);
    void SendCheckConnection(); // asks whether the opponent is still there
    void SendMatchForfeit(int stars, Answer<ServiceRecords::PVPMatchCompleteResponse> callback);
    void SendMatchComplete(int result, int stars, Answer<ServiceRecords::PVPMatchCompleteResponse> callback);

    void OnConnected() override;

private:
    void SendAsyncMatchRequest(const Team& team);
    void TakeAsyncMatch(const Error& error, const ServiceRecords::MatchFoundResponse& found); // against the computer
    void AnswerRequest(const Error& error, const std::optional<ServiceRecords::MatchFoundResponse>& found);
    void OnMatchFound(ServiceRecords::MatchFoundResponse found);
    void SetUpMatch(const std::string& id, int seed);
    void StopWaiting();
    void ShowPoorConnection(bool isPoor);
    template <class T> void ListenInMatch(const std::string& event, std::function<void(const T& message)> handler);

    std::string matchId;
    MatchAnswer<ServiceRecords::MatchFoundResponse> onMatchFound; // set while a match is searched for
    std::function<void()> unsentSearch;
    DelayedCall matchTimeout;
    bool isReady = false;
    bool isAsync = false;
    bool isTrainerMatch = false;
    std::optional<LoadingScope> poorConnection; // while the opponent doesn't answer
    ServiceRecords::PlayerInfo opponentInfo;
    ServiceRecords::PlayerInfo pcInfo;
};

// Unlike other services, this one isn't made at the login, but by the first call of Get after it.
template <> PVPService& ClientManager::Get<PVPService>() const;

} // namespace Tzor::Client
