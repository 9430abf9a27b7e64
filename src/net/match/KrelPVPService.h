#pragma once
// The player's match against another one, as the server takes part in it: the search for an opponent, the start, the
// plays of both sides, the result.
//
//     auto& matches = ClientManager::Instance().Get<KrelPVPService>();
//     matches.SendMatchRequest({.cards = cards, .towers = towers, .specials = abilities}, onMatch);
//
//     matches.SendReady(simulation.GetSerializedCommands());  // once the battle is set up
//     if (matches.Ready()) ...                                // each frame: the match begins
//     matches.SendAction(command, callback);                  // the play comes back through IBattle
//     matches.SendMatchComplete(report, callback);
//
// The game mode of battles calls JoinMatchRoom when it is ready and LeaveMatchRoom after it has been left. A socket
// that was lost takes the player back into their match by itself; after a restart of the program, SendMatchReconnect
// does.

#include "foundation/time/Deadline.h"
#include "model/match/MatchAction.h"
#include "model/match/MatchComplete.h"
#include "model/match/MatchFound.h"
#include "model/match/MatchInfo.h"
#include "model/match/MatchMessage.h"
#include "net/match/FavoriteCards.h"
#include "net/requests/Service.h"
#include "simulation/match/AISystemState.h"

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Tzor::Client {

// What a battle reports of its end.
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
    ~KrelPVPService() override;

    // The event by which emotes reach the battle, with a Model::EmoteInfo.
    static constexpr char EMOTE_MESSAGE[] = "EMOTE_MESSAGE";
    // IsServerSilent has changed.
    static constexpr char SERVER_SILENCE[] = "SERVER_SILENCE";

    // -- The search for a match. There is one at a time; a new one ends the one
    // before. Each answers once, with the match or an error: Aborted if it was
    // given up, which the server is told as soon as it knows of the search.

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

    // -- The match

    // Null if there is none. Keep no pointer.
    const Model::KrelMatchFoundResponse* CurrentMatch() const { return current.match ? &*current.match : nullptr; }
    int ClientSlot() const { return clientSlot; } // the player's, in this match or the last one
    bool Ready() const { return current.ready; }  // the match has begun
    // Ms since 1970 on the server's clock; 0: not known. The server may correct it while the match goes on.
    double StartTimestamp() const { return current.startTimestamp; }
    int Spectators() const { return current.spectators; }
    bool IsTraining() const { return current.isTraining; }

    // Sends the commands that set the match up. Without an answer in time, the match begins all the same.
    void SendReady(const Simulation::AISystemCommands& commands);
    // The callback hears whether the play took place. Its command reaches the simulation through IBattle.
    void SendAction(const Simulation::UseCardAISystemCommand& command, std::function<void(bool)> callback);
    void SendCurrentTick(int currentTick);      // for servers that want to know how far each device is; ours doesn't
    void SendEmote(const std::string& emoteId); // comes back as EMOTE_MESSAGE
    void SendMatchComplete(const MatchReport& report, Answer<Model::PVPMatchCompleteResponse> callback);

    void JoinMatchRoom();
    void LeaveMatchRoom(); // forgets the match, unless the next one has been found already

    // A play against the bot, which has run or will run whatever becomes of this. It has a number, and is told in the
    // background, again and again if need be (PlaysAgainstBot.cpp).
    void ReportPlay(const Simulation::UseCardAISystemCommand& command);
    void UpdateUsedCards(const std::string& cardId); // of those plays

    // What the matches of this session have brought, until it is cleared.
    const std::vector<Model::PVPMatchCompleteResponse>& GetCompletedMatchesList() const { return completedMatches; }
    void ClearCompletedMatchesList() { completedMatches.clear(); }

    // -- Whether the server still answers (MatchHeartBeat.cpp)

    // During a match against another player: two heartbeats in a row were lost, or a play waits for its confirmation
    // for too long. Each change is announced by SERVER_SILENCE.
    bool IsServerSilent() const { return isServerSilent; }

    void MatchHeartBeat(); // sends one; from JoinMatchRoom to the match's end they follow each other by themselves
    int MissedHeartBeats() const { return missedHeartBeats; }
    bool HasSlowConnection() const { return heartBeatResponseTime > SLOW_CONNECTION_MS; }
    float HeartBeatResponseTime() const { return heartBeatResponseTime; } // of the server, ms

    // -- Matches as the server knows them (MatchQueries.cpp)

    // All plays so far. The error ID_MATCH_ID_EMPTY without a match id.
    void GetMatchCommands(const std::string& matchId, Answer<Model::GetMatchCommandsResponse> callback);
    void GetUserReplays(Answer<Model::GetUserReplaysResponse> callback); // the player's history
    void GetLatestMatches(Answer<std::vector<std::string>> callback);    // their ids
    void GetMatchReplay(const Model::ReplayOptions& options, bool opponentTeam,
                        Answer<Model::GetMatchReplayResponse> callback);
    // For developers who look for a difference to the server's simulation: it plays the match again.
    void RunSim(const std::string& matchId, Answer<Model::MatchSimResult> callback);
    void GetMatchSimSnapshots(const std::string& matchId, int startAt, int endAt,
                              Answer<Model::MatchSimResult> callback);

    // -- The offer of a revenge, between the players of a finished match

    void SendRevengeMessage(const Model::RevengeMessage& message, Done callback);
    void SubscribeToRevengeMessages(std::function<void(const Model::RevengeMessage& message)> onMessage);
    void UnsubscribeToRevengeMessages();

private:
    friend class SpectateService;

    static constexpr float SLOW_CONNECTION_MS = 400;

    void OnConnected() override;
    void ListenToMessages();
    void ResetVariables();
    void BeginSearch(MatchAnswer callback);
    void AnswerSearch(const Error& error, const std::optional<Model::KrelMatchFoundResponse>& found);
    void AbortSearch();
    void Forget(const Model::MatchRequestResponse& cancelled);
    void Abandon(const Model::MatchRequestResponse& abandoned, bool isTournament);
    ReplyHandler<Model::MatchRequestResponse> AcceptanceHandler(Accepted onAccepted);
    Done FailureHandler();
    void StartMatchTimeout(const std::string& message = "ID_DIRECT_MATCH_WAIT_TIME_EXPIRED");
    void EnterMatch(const Model::KrelMatchFoundResponse& found);
    void RejoinMatch(const std::string& matchId, bool isSpectate);
    void WatchMatch(const Model::SpectateMatchResponse& watched);

    void OnMatchFound(const Error& error, const std::shared_ptr<Model::KrelMatchFoundResponse>& found);
    void OnStartGame(const Model::StartGameMessage& message);
    void OnOpponentDisconnected(const Model::OpponentDisconnectedMessage& message);
    void OnOpponentReconnected();
    static void TellThatOpponentHasLeft();
    void OnMatchMessage(const Model::MatchMessage& message);
    void ExecuteAction(const Model::KrelMatchAction& action, const std::function<void(bool)>& callback);
    void LookForPlay(const Model::KrelMatchAction& sent, const std::function<void(bool)>& callback,
                     const std::function<void()>& onConfirmed);
    void ReportNextPlay();
    void AfterReportedPlays(std::function<void()> action);
    void StartHeartBeats();
    std::function<void()> ExpectConfirmation();
    void UpdateServerSilence();
    void OnCompleted(const Model::PVPMatchCompleteResponse& result);

    bool IsCurrentMatch(const std::string& matchId) const { return current.match && current.match->matchId == matchId; }
    bool IsAgainstBot() const { return current.match && current.match->isAsync; }
    bool IsInBattle() const { return IsCurrentMatch(room); }
    std::string MatchId() const { return current.match ? current.match->matchId : ""; }

    int search = 0;                          // counts them, so that late answers find theirs ended
    MatchAnswer onMatchFound;                // set while it goes on
    std::set<std::string> abandonedRequests; // ids; their matches are for nobody
    Deadline matchTimeout;

    // Of the current match, or of the search for it.
    struct Current
    {
        std::optional<Model::MatchRequestResponse> request; // how the server knows the search
        std::optional<Model::KrelMatchFoundResponse> match;
        std::string watched; // id of another player's match, in place of one
        std::string tournament;
        bool isTraining = false;
        bool ready = false;
        bool isOver = false; // it has been reported
        bool opponentHasLeft = false;
        double startTimestamp = 0;
        int spectators = 0;
        CardCounts cardsUsed;
        bool isHeartBeatLost = false;
        std::set<int> latePlays; // by their numbers, those that the server should have confirmed by now
    };
    Current current{.isTraining = true}; // before the first match, too
    Deadline readyTimeout;
    Deadline nextHeartBeat;

    bool isReportingPlay = false;
    std::vector<std::function<void()>> onPlaysReported;
    Deadline nextReport;

    std::string room; // the match whose battle is on
    int clientSlot = 0;
    std::vector<Model::PVPMatchCompleteResponse> completedMatches;
    int playsSent = 0;
    int missedHeartBeats = 0; // since the last one that was answered
    float heartBeatResponseTime = 0;
    bool isServerSilent = false;
};

} // namespace Tzor::Client
