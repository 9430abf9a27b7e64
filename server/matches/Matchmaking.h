#pragma once
// Finds opponents for players: somebody else who is searching, somebody whose offer they accept, or after a while the
// bot. RunningMatches.h then begins the match.

#include "server/matches/Match.h"
#include "server/records/Records.h"

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Tzor::Server {

struct World;
struct Account;

// A player who wants a match.
struct Search
{
    std::string account;
    Model::KrelPlayerInfo info; // its `requestId` comes back with the match
    MatchKind kind = MatchKind::RANKED;
    Client::Gamedata::DataBattleMode mode{};
    std::string levelId;
    std::string tournament;
    int64_t offer = 0;    // the message in the guild's chat that offers the match; 0: none
    int64_t since = 0;    // ms since 1970
    bool canMeet = false; // see Matchmaking::secondsUntilOpponent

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
        f("can_meet", &Search::canMeet);
    }
};

class Matchmaking
{
public:
    explicit Matchmaking(World& world);

    // Continues the searches that were going on when the server ended.
    void Resume();

    double secondsUntilBot = 5;
    // A new search meets no other player before. If a player gives up while their line stands still, the search and its
    // withdrawal arrive together, and nobody else may be drawn into that match.
    double secondsUntilOpponent = 1;

    // Whoever begins a search, an offer or a match has given up their other searches and offers.
    void Start(Search search);
    void StartAgainstBot(const Search& search);
    void StartBetween(const Search& first, const Search& second);
    void GiveUp(const std::string& account);

    static constexpr size_t MAX_REQUEST_ID = 100; // searches with a longer id get one of the server's own

    // Withdraws the search or offer that this request has brought, or will bring: a withdrawal can overtake it on
    // another connection. False if a match has come of it, or if no search can have this id.
    bool Cancel(const std::string& account, const std::string& requestId);
    bool WasCancelled(const std::string& account, const std::string& requestId) const;

    // Offers a match, and returns the code with which one player can accept it.
    std::string Offer(const Search& search);
    std::optional<Search> TakeOffer(const std::string& code);
    std::optional<Search> TakeOffer(const std::string& account, int64_t message); // see Search::offer

private:
    void WaitForOpponent(const Search& search);
    void LookForOpponent(const Search& search);
    void WithdrawOffer(const std::string& code);
    void Begin(const Search& search, const MatchSide& opponent);
    Model::KrelPlayerInfo MakeBot(const Search& search) const;

    World& world;
    Records<Search> searches;                                  // by account
    std::map<std::string, Search> offers;                      // by the code that Offer has returned
    std::deque<std::pair<std::string, std::string>> cancelled; // accounts and requests that haven't arrived yet
};

// Describes a player as both sides get to see them. Cards that they don't own are left out.
Model::KrelPlayerInfo DescribePlayer(const Account& account, const std::vector<std::string>& cards,
                                     const std::vector<std::string>& towers, const std::vector<std::string>& specials);

} // namespace Tzor::Server
