#pragma once
// Brings players together and leads them through their matches: search, ready, plays, reports. What only some kinds of
// matches pay is in Results.h.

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

// A player who wants a match.
struct Search
{
    std::string account;
    Model::KrelPlayerInfo info; // with the id of the request, which comes back with the match
    MatchKind kind = MatchKind::RANKED;
    Client::Gamedata::DataBattleMode mode{};
    std::string levelId;
    std::string tournament;
    int64_t offer = 0; // Match::offer
    int64_t since = 0; // ms since 1970

    template <class F> static void Fields(F& f)
    {
        f("account", &Search::account);
        f("info", &Search::info);
        f("kind", &Search::kind);
        f("mode", &Search::mode);
        f("level", &Search::levelId);
        f("tournament", &Search::tournament);
        f("offer", &Search::offer);
        f("since", &Search::since);
    }
};

class Matches
{
public:
    explicit Matches(World& world);
    ~Matches();

    // Takes up the searches and matches that went on when the server ended. Their players come back by themselves.
    void Resume();

    double secondsUntilBot = 5;

    // -- Finding a match. What comes of it is pushed as "matchFound".

    void Start(Search search); // replaces an earlier search of the player
    void StartAgainstBot(const Search& search);
    void StartBetween(const Search& first, const Search& second);
    bool Cancel(const std::string& account, const std::string& requestId); // false if that search is over

    // Returns a code. Whoever has it can take up the offer of a match, once.
    std::string Offer(const Search& search);
    std::optional<Search> TakeOffer(const std::string& code);
    std::optional<Search> TakeOffer(const std::string& account, int64_t message); // finds it by Match::offer

    // -- Running matches

    MatchPtr Find(const std::string& id); // also finds one that is over; null if unknown
    // The match to which the player's client leads them back after a restart; it may be over by now. Null if there is
    // none.
    MatchPtr FindCurrent(const std::string& account) const;
    MatchPtr FindRunning(const std::string& account) const; // only against another player, and only once it has begun
    // The player has left a match whose end is still being computed.
    bool IsEndingWithout(const std::string& account) const;

    static Model::KrelMatchFoundResponse Describe(const Match& match, int slot); // as the player in this slot gets it

    static int CurrentTick(const Match& match);       // 0 until it starts
    static double StartTimestamp(const Match& match); // as clients are told it: ms since 1970, or 0
    // The latest tick in which the match can have ended by now. No play that is still to come takes effect before it.
    static int LatestEndTick(const Match& match);
    // Whether the player has the card to play. Against the bot always true: there plays come late and in any order, and
    // those of other cards will have no effect (MatchRun.h).
    bool IsInHand(const Match& match, const MatchSide& side, const Simulation::UseCardAISystemCommand& play);

    void SetReady(const MatchPtr& match, MatchSide& side);
    // Gives the play its number and a tick that both players can still reach, stores it, and passes it on. A play
    // against the bot has its number and tick already, since it runs on the player's device at once; it may come late,
    // and more than once.
    Model::KrelMatchAction Play(Match& match, MatchSide& side, const Model::KrelMatchAction& action);
    // Called when all have reported the match, or nobody will any more. The others are paid by its end.
    void Finish(const MatchPtr& match);
    void TellGuilds(const Match& match); // tells them whether its players are in a match now

    void Join(Match& match, const std::string& spectator);
    void Leave(Match& match, const std::string& account);  // for a spectator, or a player who may come back
    void SetHeard(const MatchPtr& match, MatchSide& side); // clears MatchSide::unheard
    // Pushes the message to the spectators, and to the players unless they are in another match by now.
    void Tell(const Match& match, const Model::MatchMessage& message);
    void TellSpectatorCount(const Match& match);

    void OnPresence(const std::string& account, bool online);

    std::vector<Verdict> verdicts;          // of the newest matches
    std::weak_ptr<const Rerun> description; // the one that is being written, if any

private:
    void WaitForOpponent(const Search& search);
    void Begin(const Search& search, const MatchSide& opponent);
    void LeaveForGood(const std::string& account); // leaves all matches until now
    void Watch(const MatchPtr& match);
    void Close(const MatchPtr& match);
    void Forget(const MatchPtr& match);        // drops a finished match once there are enough newer ones
    void StartInTime(const MatchPtr& match);   // begins it at Match::start, unless its players are ready before
    void StartGame(Match& match, double time); // the time is that of Match::start
    Model::KrelPlayerInfo MakeBot(const Search& search) const;

    World& world;
    Records<Search> searches;                              // by account
    std::map<std::string, Search> offers;                  // by code
    Records<MatchPtr> matches;                             // by id
    std::map<std::string, std::unique_ptr<MatchRun>> runs; // of matches between two players, as far as they have come
    std::deque<std::string> finished;                      // ids, the oldest first
};

// Describes a player as both sides get to see them. Cards that they don't own are left out.
Model::KrelPlayerInfo DescribePlayer(const Account& account, const std::vector<std::string>& cards,
                                     const std::vector<std::string>& towers, const std::vector<std::string>& specials);

} // namespace Tzor::Server
