#pragma once
// How two players come together: the request, the match that the server finds, and its start.

#include "model/player/Card.h"
#include "json/Fields.h"

#include <optional>
#include <string>

namespace Tzor::Client::Model {

// One side of a match.
struct KrelPlayerInfo
{
    std::string nickname;
    int trophies = 0;
    std::string guildName;
    std::string guildIcon;
    int slot = 0;
    UserCards towers;
    UserCards specials; // abilities
    UserCards cards;
    std::optional<std::string> requestId; // MatchRequestResponse::mReqId of the player's request

    template <class F> static void Fields(F& f)
    {
        f("nickname", &KrelPlayerInfo::nickname);
        f("trophies", &KrelPlayerInfo::trophies);
        f("guild_name", &KrelPlayerInfo::guildName);
        f("guild_icon", &KrelPlayerInfo::guildIcon);
        f("slot", &KrelPlayerInfo::slot);
        f("towers", &KrelPlayerInfo::towers);
        f("specials", &KrelPlayerInfo::specials);
        f("cards", &KrelPlayerInfo::cards);
        f("requestId", &KrelPlayerInfo::requestId);
    }
};

// A search for an opponent, with the deck to play.
struct MatchRequest
{
    UserCards cards;
    UserCards towers;
    UserCards specials; // abilities
    float latency = 0;  // the player's average, ms
    std::optional<int> simVersion;
    std::optional<std::string> tournament;

    template <class F> static void Fields(F& f)
    {
        f("cards", &MatchRequest::cards);
        f("tower", &MatchRequest::towers);
        f("specials", &MatchRequest::specials);
        f("lat", &MatchRequest::latency);
        f("sim_version", &MatchRequest::simVersion);
        f("tournament", &MatchRequest::tournament);
    }
};

// The server's answer to a search. To cancel the search, the client sends it back unchanged.
struct MatchRequestResponse
{
    std::optional<std::string> mReqId;
    std::optional<std::string> bId;
    int waitTime = 0;         // expected wait in seconds; 0: not known
    bool directMatch = false; // joined by a code, so the client accepts any match that comes

    template <class F> static void Fields(F& f)
    {
        f("m_req_id", &MatchRequestResponse::mReqId);
        f("b_id", &MatchRequestResponse::bId);
        f("wait_time", &MatchRequestResponse::waitTime);
        f("direct_match", &MatchRequestResponse::directMatch);
    }
};

struct KrelMatchFoundResponse
{
    std::string matchId;
    KrelPlayerInfo opponent;
    KrelPlayerInfo pc; // the player of this device
    int seed = 0;
    bool isAsync = false;      // against the client's own bot
    bool oneTimeMatch = false; // no revenge is offered
    std::string levelId;       // empty: the level of the player's league
    std::string gameMode;      // a Gamedata::DataBattleMode, in upper or lower case
    double startTimestamp = 0; // ms since 1970; only when a running match is rejoined
    std::string tournamentConfigId;
    bool isTraining = false;

    template <class F> static void Fields(F& f)
    {
        f("match_id", &KrelMatchFoundResponse::matchId);
        f("opponent", &KrelMatchFoundResponse::opponent);
        f("playerData", &KrelMatchFoundResponse::pc);
        f("seed", &KrelMatchFoundResponse::seed);
        f("match_async", &KrelMatchFoundResponse::isAsync);
        f("one_time_match", &KrelMatchFoundResponse::oneTimeMatch);
        f("level_id", &KrelMatchFoundResponse::levelId);
        f("game_mode", &KrelMatchFoundResponse::gameMode);
        f("start_ts", &KrelMatchFoundResponse::startTimestamp);
        f("tournament", &KrelMatchFoundResponse::tournamentConfigId);
        f("training", &KrelMatchFoundResponse::isTraining);
    }
};

struct StartGameMessage
{
    std::string matchId;
    double startTimestampMs = 0; // since 1970

    template <class F> static void Fields(F& f)
    {
        f("match_id", &StartGameMessage::matchId);
        f("start_timestamp_ms", &StartGameMessage::startTimestampMs);
    }
};

// Pushes that contain only the match's id.
struct OpponentDisconnectedMessage
{
    std::string matchId;

    template <class F> static void Fields(F& f) { f("match_id", &OpponentDisconnectedMessage::matchId); }
};
using OpponentReconnectedMessage = OpponentDisconnectedMessage;
using VerifyConnMessage = OpponentDisconnectedMessage;

// The code by which the other player joins a direct battle.
struct DirectMatchRequestResponse
{
    std::string matchCode;

    template <class F> static void Fields(F& f) { f("match_code", &DirectMatchRequestResponse::matchCode); }
};

} // namespace Tzor::Client::Model
