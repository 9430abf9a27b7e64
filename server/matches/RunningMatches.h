#pragma once
// Leads players through a match once Matchmaking.h has brought them together: they say that they are ready, play cards
// and report the end. Results.h then pays them.

#include "model/match/MatchMessage.h"
#include "server/matches/Match.h"
#include "server/records/Records.h"

#include <deque>
#include <map>
#include <string>
#include <vector>

namespace Tzor::Server {

struct World;
struct Account;
class MatchRun;
class Rerun;

class RunningMatches
{
public:
    explicit RunningMatches(World& world);
    ~RunningMatches();

    // Continues the matches that were running when the server ended. Their players come back by themselves.
    void Resume();

    // Begins a match whose id, sides and other terms are set. The push "matchFound" tells its players.
    void Begin(const MatchPtr& match);

    MatchPtr Find(const std::string& id); // also finds a match that is over; null if unknown
    // The match to which the player's client leads them back after a restart; it may be over by now. Null if there is
    // none. `ended` is the id of the match that the player has fought to its end, as their device says, without having
    // heard of its result. A lesson is found only by that; one that was left in the middle begins anew.
    MatchPtr FindCurrent(const std::string& account, const std::string& ended) const;
    MatchPtr FindRunning(const std::string& account) const; // a match against another player that has begun
    bool HasBegun(const std::string& account, const std::string& requestId) const; // the match that was asked for so
    // Whether the player has left a match whose end is still being computed.
    bool IsEndingWithout(const std::string& account) const;

    static Model::KrelMatchFoundResponse Describe(const Match& match, int slot); // as the player in this slot gets it

    static int CurrentTick(const Match& match);       // 0 until it starts
    static double StartTimestamp(const Match& match); // for clients: ms since 1970; 0 if nobody is ready
    // If the match is over by now, it ended in this tick at the latest. In a match between two players, the server has
    // already received all plays that run before this tick.
    static int LatestEndTick(const Match& match);

    // Replaces what the client says of its play by what the server knows better: whose it is, its level, its delay, and
    // between two players the earliest tick from which the delay can count. To be called before the play is judged.
    void Correct(const Match& match, const MatchSide& side, Simulation::UseCardAISystemCommand& play) const;
    // False if the play is against the bot and an honest client would have reported it long ago: clients report plays
    // at once and in order, each until it is answered. So a late one comes right after others, or after the player was
    // offline. Otherwise one could fight a battle when its time is over.
    bool IsInTime(const Match& match, const Simulation::UseCardAISystemCommand& play) const;
    // Whether the player has the card to play. Always true against the bot: those plays come late, and have no effect
    // if the card wasn't in hand (MatchRun.h).
    bool IsInHand(const Match& match, const Simulation::UseCardAISystemCommand& play);

    void SetReady(const MatchPtr& match, MatchSide& side);
    // Gives the play its number and a tick that both players can still reach, stores it, and passes it on. A play
    // against the bot already has its number and tick, since it runs on the player's device at once. It may come late,
    // and more than once.
    Model::KrelMatchAction Play(Match& match, MatchSide& side, const Model::KrelMatchAction& action);
    // Called when all players have reported the match, or no more reports will come. Players without a report are paid
    // by the ending that the server computes.
    void Finish(const MatchPtr& match);
    void TellGuilds(const Match& match); // tells the players' guilds whether they are in a match now

    void Join(Match& match, const std::string& spectator);
    void Leave(Match& match, const std::string& account);  // for a spectator, or a player who may come back
    void SetHeard(const MatchPtr& match, MatchSide& side); // clears MatchSide::unheard
    // Pushes the message to the spectators, and to the players unless they are in another match by now.
    void Tell(const Match& match, const Model::MatchMessage& message);
    void TellSpectatorCount(const Match& match);

    void OnPresence(const std::string& account, bool online);

    std::vector<Verdict> verdicts;          // of the newest matches
    std::weak_ptr<const Rerun> description; // the match that is being simulated again for a developer, if any

private:
    bool WasSilent(const Match& match) const;      // against the bot: nothing can have held back the player's reports
    bool IsLapsed(const Match& match) const;       // the player has come back too late for it
    void LeaveForGood(const std::string& account); // marks all of the player's matches so far as left
    void Watch(const MatchPtr& match);
    void FinishInTime(const Match& match); // also if nobody reports its end
    void Close(const MatchPtr& match);
    void Forget(const MatchPtr& match);        // drops a finished match once there are enough newer ones
    void StartInTime(const MatchPtr& match);   // starts the game at Match::start, unless the players are ready earlier
    void StartGame(Match& match, double time); // `time` becomes Match::start

    World& world;
    Records<MatchPtr> matches;                             // by id
    std::map<std::string, std::unique_ptr<MatchRun>> runs; // of matches between two players, simulated up to now
    std::deque<std::string> finished;                      // ids of finished matches, the oldest first
};

} // namespace Tzor::Server
