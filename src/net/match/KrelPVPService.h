#pragma once
// The player's match against another player or the bot: exchanges its start, the plays of both sides and the result
// with the server. MatchSearch finds the match first.
//
//     auto& matches = ClientManager::Instance().Get<KrelPVPService>();
//     matches.SendReady(simulation.GetSerializedCommands());  // once the battle is set up
//     if (matches.Ready()) ...                                // each frame: the match begins
//     matches.SendAction(command, callback);                  // the play comes back through IBattle
//     matches.SendMatchComplete(report, callback);
//
// The battle's game mode calls JoinMatchRoom when the battle is ready, and LeaveMatchRoom after the player has left it.
// After a lost connection, the player is back in the match as soon as the socket is open again; after a restart of the
// program, MatchSearch::SendMatchReconnect leads back.

#include "foundation/time/DelayedCall.h"
#include "model/match/MatchAction.h"
#include "model/match/MatchComplete.h"
#include "model/match/MatchFound.h"
#include "model/match/MatchHistory.h"
#include "model/match/MatchMessage.h"
#include "net/match/FavoriteCards.h"
#include "net/requests/Service.h"
#include "simulation/match/AISystemState.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client {

// A battle's report of how it ended.
struct MatchReport
{
    int result = 0; // 0 the opponent has won, 1 the player, 2 a draw
    int stars = 0;  // the player's
    int opponentStars = 0;
    std::string gameData; // JSON of the KrelData, with all commands
    std::string endType;
    Simulation::AISystemState state;
};

class KrelPVPService : public Service
{
public:
    using Service::Service;

    // The event by which emotes reach the battle, with a Model::EmoteInfo.
    static constexpr char EMOTE_MESSAGE[] = "EMOTE_MESSAGE";

    // -- The match

    // Null if there is no match. The pointer is valid only as long as this match is the current one.
    const Model::KrelMatchFoundResponse* CurrentMatch() const { return current.match ? &*current.match : nullptr; }
    int ClientSlot() const { return clientSlot; } // the player's slot in the current match or, without one, in the last
    bool Ready() const { return current.ready; }  // the match has begun
    // Ms since 1970 on the server's clock; 0: not known. The server may correct it while the match goes on.
    double StartTimestamp() const { return current.startTimestamp; }
    int Spectators() const { return current.spectators; }
    bool IsTraining() const { return current.isTraining; }

    // Sends the commands that set the match up. Without an answer in time, the match begins all the same.
    void SendReady(const Simulation::AISystemCommands& commands);
    // The callback hears whether the play took place. Its command reaches the simulation through IBattle.
    void SendAction(const Simulation::UseCardAISystemCommand& command, std::function<void(bool)> callback);
    void SendEmote(const std::string& emoteId); // comes back as EMOTE_MESSAGE
    // To be called as soon as the current match is over. Until the server has answered its result, this device
    // remembers that the player has fought it to the end: after a restart, only then the server leads back to a lesson.
    void RememberEnd();
    void SendMatchComplete(const MatchReport& report, Answer<Model::PVPMatchCompleteResponse> callback);

    void JoinMatchRoom();
    void LeaveMatchRoom(); // forgets the match, unless the next one has already been found

    // Counts a card that the player has played, for the report.
    void UpdateUsedCards(const std::string& cardId);

    // The results of the matches since the list was last cleared.
    const std::vector<Model::PVPMatchCompleteResponse>& GetCompletedMatchesList() const { return completedMatches; }
    void ClearCompletedMatchesList() { completedMatches.clear(); }

    // -- For servers that follow each device during the match; ours doesn't

    void SendCurrentTick(int currentTick);
    void MatchHeartBeat();
    int MissedHeartBeats() const { return missedHeartBeats; }             // in a row, up to now
    float HeartBeatResponseTime() const { return heartBeatResponseTime; } // ms, on the server
    bool HasSlowConnection() const { return heartBeatResponseTime > 400; }

    // -- Matches as the server knows them (KrelPVPServiceQueries.cpp)

    // All plays of the match so far. Answers with the error ID_MATCH_ID_EMPTY if the id is empty.
    void GetMatchCommands(const std::string& matchId, Answer<Model::GetMatchCommandsResponse> callback);
    void GetUserReplays(Answer<Model::GetUserReplaysResponse> callback); // the player's history
    void GetLatestMatches(Answer<std::vector<std::string>> callback);    // their ids
    void GetMatchReplay(const Model::ReplayOptions& options, bool opponentTeam,
                        Answer<Model::GetMatchReplayResponse> callback);
    // For developers who compare the client's simulation with the server's: the server plays the match again.
    void RunSim(const std::string& matchId, Answer<Model::MatchSimResult> callback);
    void GetMatchSimSnapshots(const std::string& matchId, int startAt, int endAt,
                              Answer<Model::MatchSimResult> callback);

    // -- The offer of a revenge, between the players of a finished match

    void SendRevengeMessage(const Model::RevengeMessage& message, Done callback);
    void SubscribeToRevengeMessages(std::function<void(const Model::RevengeMessage& message)> onMessage);
    void UnsubscribeToRevengeMessages();

private:
    friend class MatchSearch;
    friend class SpectateService;

    static std::string RememberedEnd(); // the match's id, or empty

    void OnConnected() override;
    void ListenToMessages();
    void ResetVariables();
    void EnterMatch(const Model::KrelMatchFoundResponse& found, const std::string& tournament, bool isTraining);
    void ResumeMatch(const Model::KrelMatchFoundResponse& running);
    void RejoinMatch(const std::string& matchId, bool isSpectate);
    void WatchMatch(const Model::SpectateMatchResponse& watched);

    void OnStartGame(const Model::StartGameMessage& message);
    void OnOpponentDisconnected(const Model::OpponentDisconnectedMessage& message);
    void OnOpponentReconnected();
    static void TellThatOpponentHasLeft();
    void OnMatchMessage(const Model::MatchMessage& message);
    void ExecuteAction(const Model::KrelMatchAction& action, const std::function<void(bool)>& callback);
    void LookForPlay(const Model::KrelMatchAction& sent, const std::function<void(bool)>& callback);
    void OnCompleted(const Model::PVPMatchCompleteResponse& result, bool hasInventory);

    bool IsCurrentMatch(const std::string& matchId) const { return current.match && current.match->matchId == matchId; }
    bool IsAgainstBot() const { return current.match && current.match->isAsync; }
    bool IsInBattle() const { return IsCurrentMatch(room); }
    std::string MatchId() const { return current.match ? current.match->matchId : ""; }

    struct Current
    {
        std::optional<Model::KrelMatchFoundResponse> match;
        std::string watched; // id of the match that the player watches instead of playing one
        std::string tournament;
        bool isTraining = false;
        bool ready = false;
        bool isOver = false; // its result has been reported
        bool opponentHasLeft = false;
        double startTimestamp = 0;
        int spectators = 0;
        CardCounts cardsUsed;
    };
    Current current{.isTraining = true}; // IsTraining is true before the first match
    DelayedCall readyTimeout;

    std::string room; // id of the match whose battle is on the screen
    int clientSlot = 0;
    int missedHeartBeats = 0;
    float heartBeatResponseTime = 0;
    std::vector<Model::PVPMatchCompleteResponse> completedMatches;
};

} // namespace Tzor::Client
