#pragma once
// One match between two players, or between a player and the bot, whose plays the player's client computes. Slots are 0
// and 1. `Match` holds what is the same for both slots, `MatchSide` what belongs to one of them.

#include "model/gamedata/Battles.h"
#include "model/match/MatchAction.h"
#include "model/match/MatchComplete.h"
#include "model/match/MatchFound.h"
#include "simulation/match/AISystemCommands.h"

#include <algorithm>
#include <array>
#include <future>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Tzor::Server {

namespace Model = Client::Model;

enum class MatchKind
{
    RANKED,
    TRAINING,
    FRIENDLY, // also a revenge
    TOURNAMENT,
};
JSON_ENUM(MatchKind, RANKED, TRAINING, FRIENDLY, TOURNAMENT)

// A match's result for one player. Clients report it by the same numbers.
enum MatchResult
{
    LOST,
    WON,
    DRAW,
};

using TowerCommands = std::vector<std::shared_ptr<Simulation::CreateTowerAISystemCommand>>;
using PlayCommands = std::vector<std::shared_ptr<Simulation::UseCardAISystemCommand>>;
using EmoteCommands = std::vector<std::shared_ptr<Simulation::PlayEmoteAISystemCommand>>;

inline constexpr int BOT_SLOT = 1;

// How a match has ended, by the server's own simulation.
struct Ending
{
    std::array<int, 2> stars{}; // by slot
    int lastTick = 0;
    PlayCommands plays; // those that took place, including the bot's

    int ResultOf(int slot) const
    {
        const int lead = stars[slot] - stars[1 - slot];
        return lead == 0 ? DRAW : lead > 0 ? WON : LOST;
    }
};

struct MatchSide
{
    std::string account;        // empty: the bot
    Model::KrelPlayerInfo info; // includes the player's slot
    bool ready = false;
    std::string lastActionId;                          // the actionID of this player's newest play
    std::optional<Model::MatchCompleteRequest> report; // from the client; only the numbers are kept
    bool left = false;                                 // the player has left for good, to play another match
    // The result and rewards of a player who wasn't there at the end of the match. They get them when they come back.
    std::optional<Model::PVPMatchCompleteResponse> unheard;

    bool Holds(std::string_view card) const
    {
        const auto isIt = [&](const auto& held) { return held->id == card; };
        return std::ranges::any_of(info.cards, isIt) || std::ranges::any_of(info.specials, isIt);
    }

    template <class F> static void Fields(F& f)
    {
        f("account", &MatchSide::account);
        f("info", &MatchSide::info);
        f("ready", &MatchSide::ready);
        f("last_action", &MatchSide::lastActionId);
        f("report", &MatchSide::report);
        f("left", &MatchSide::left);
        f("unheard", &MatchSide::unheard);
    }
};

struct Match
{
    std::string id;
    MatchKind kind = MatchKind::RANKED;
    Client::Gamedata::DataBattleMode mode{};
    std::string levelId;
    std::string tournament;
    int64_t offer = 0; // the message in the guild's chat that has offered the match; 0: none
    int seed = 0;
    int wins = 0;                    // the player's wins before this match, by which the bot chooses how to play
    bool isLesson = false;           // part of the tutorial, against the bot; a player who leaves it has to begin again
    double foundTime = 0;            // when the match was made, in ms since 1970
    double found = 0;                // `foundTime` in seconds of Clock::RealTime(), which never jumps
    std::vector<MatchSide> sides{2}; // by slot
    double startTime = 0;            // when the match starts, at the latest (ms since 1970); 0 until a player is ready
    double start = 0;                // `startTime` in seconds of Clock::RealTime()
    double lastSign = 0;             // when a player last came online, or a play was taken; by RealTime()
    bool started = false;
    bool finished = false; // no more plays or reports will come
    TowerCommands towers;
    PlayCommands plays; // in the order of their numbers; without the bot's
    EmoteCommands emotes;
    std::optional<Ending> ending; // computed when it is first needed
    bool isBeingEnded = false;    // its players are gone, and the server is computing how it ends
    // The latest attempt to compute `ending`; its result is empty if the match wasn't over yet. The first thread that
    // asks for the result does the work.
    std::shared_future<std::optional<Ending>> look;
    int64_t nextLook = 0;             // the tick from which the server may make the next attempt
    std::set<std::string> spectators; // their accounts; not stored, since their clients join again by themselves

    bool HasBot() const { return sides[BOT_SLOT].account.empty(); }

    // Whether the side is a player, not the bot, who has neither finished the match nor left it.
    bool IsPlaying(const MatchSide& side) const
    {
        return !side.account.empty() && !finished && !side.report && !side.left;
    }

    // Null if this account doesn't play in the match.
    MatchSide* SideOf(const std::string& account)
    {
        for (MatchSide& side : sides)
            if (!account.empty() && side.account == account)
                return &side;
        return nullptr;
    }
    MatchSide& OpponentOf(const MatchSide& side) { return sides[1 - side.info.slot]; }

    template <class F> static void Fields(F& f)
    {
        f("id", &Match::id);
        f("kind", &Match::kind);
        f("mode", &Match::mode);
        f("level", &Match::levelId);
        f("tournament", &Match::tournament);
        f("offer", &Match::offer);
        f("seed", &Match::seed);
        f("wins", &Match::wins);
        f("lesson", &Match::isLesson);
        f("found", &Match::foundTime);
        f("sides", &Match::sides);
        f("start", &Match::startTime);
        f("started", &Match::started);
        f("finished", &Match::finished);
        f("towers", &Match::towers);
        f("plays", &Match::plays);
        f("emotes", &Match::emotes);
    }
};

using MatchPtr = std::shared_ptr<Match>;

// Only matches that are running, or whose result a player hasn't heard yet, are stored (records/Records.h).
inline bool IsKept(const MatchPtr& match)
{
    return !match->finished || std::ranges::any_of(match->sides, [](auto& side) { return side.unheard.has_value(); });
}

// Called when a match is taken back to its stored state: keeps the members that aren't stored.
inline void KeepUnstored(const Match& match, Match& stored)
{
    stored.found = match.found;
    stored.start = match.start;
    stored.lastSign = match.lastSign;
    stored.ending = match.ending;
    stored.isBeingEnded = match.isBeingEnded;
    stored.look = match.look;
    stored.nextLook = match.nextLook;
    stored.spectators = match.spectators;
}

// Whether the players' reports of a match agree with what the server has computed. Against the bot there is one report.
struct Verdict
{
    std::string matchId;
    bool agreed = false; // on the result, the stars and the last tick
    std::array<int, 2> lastTicks{};
    std::array<int, 2> results{};
};

} // namespace Tzor::Server
