#pragma once
// Finished matches: the player's history and what is needed to watch one again.

#include "model/player/Card.h"
#include "json/Fields.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct MatchInfo
{
    std::string matchId;
    std::string playerId; // the player whose history this is
    int playerScore = 0;  // stars
    int opponentScore = 0;
    std::string playerName;
    std::string opponentName;
    UserCards playerCards;
    UserCards playerTowers;
    UserCards playerAbilities;
    UserCards opponentCards;
    UserCards opponentTowers;
    UserCards opponentAbilities;
    std::string playerGuildName;
    std::string opponentGuildName;
    std::string playerGuildIcon;
    std::string opponentGuildIcon;
    int playerTrophies = 0;
    int opponentTrophies = 0;
    int trophyDelta = 0;
    int64_t timestamp = 0; // UTC seconds
    std::string gameDataVersion;
    std::string tournamentId; // a row of the tournaments table; empty for other matches
    std::string gameMode;
    std::string gameplayDataVersion; // only matches with the current version can be replayed

    template <class F> static void Fields(F& f)
    {
        f("id", &MatchInfo::matchId);
        f("player_id", &MatchInfo::playerId);
        f("player_stars", &MatchInfo::playerScore);
        f("opponent_stars", &MatchInfo::opponentScore);
        f("player_name", &MatchInfo::playerName);
        f("opponent_name", &MatchInfo::opponentName);
        f("player_cards", &MatchInfo::playerCards);
        f("player_towers", &MatchInfo::playerTowers);
        f("player_abilities", &MatchInfo::playerAbilities);
        f("opponent_cards", &MatchInfo::opponentCards);
        f("opponent_towers", &MatchInfo::opponentTowers);
        f("opponent_abilities", &MatchInfo::opponentAbilities);
        f("player_guild_name", &MatchInfo::playerGuildName);
        f("opponent_guild_name", &MatchInfo::opponentGuildName);
        f("player_guild_icon", &MatchInfo::playerGuildIcon);
        f("opponent_guild_icon", &MatchInfo::opponentGuildIcon);
        f("player_trophies", &MatchInfo::playerTrophies);
        f("opponent_trophies", &MatchInfo::opponentTrophies);
        f("trophies_awarded", &MatchInfo::trophyDelta);
        f("ts", &MatchInfo::timestamp);
        f("gamedata_version", &MatchInfo::gameDataVersion);
        f("tournament_gd_id", &MatchInfo::tournamentId);
        f("game_mode", &MatchInfo::gameMode);
        f("gameplay_data_version", &MatchInfo::gameplayDataVersion);
    }
};

struct GetUserReplaysResponse
{
    std::vector<MatchInfo> matches;

    template <class F> static void Fields(F& f) { f("matches", &GetUserReplaysResponse::matches); }
};

// Which replay a screen wants.
struct ReplayOptions
{
    std::string matchId;
    std::string guildId;   // this and the next two are set for a replay from the guild's chat
    int64_t messageId = 0; // the timestamp of the message that shares the replay
    std::string userId;    // MatchInfo::playerId
    bool isDebug = false;
    std::string tournamentId;
};

struct GetMatchReplayResponse
{
    std::string gameData; // JSON of the KrelData with which the match started; empty: no replay
    // The commands of the match. CreateCommandsFromList reads them and leaves out unreadable ones.
    std::vector<Json::Value> commands;

    template <class F> static void Fields(F& f)
    {
        f("game_data", &GetMatchReplayResponse::gameData);
        f("commands", &GetMatchReplayResponse::commands);
    }
};

// A match that the server ran again to check it.
struct MatchSimResult
{
    std::string gameData;                 // JSON of the KrelData that it started from
    std::map<int, std::string> hashes;    // of the state, by tick
    std::map<int, Json::Value> snapshots; // descriptions of the state, by tick
    int lastTick = 0;

    template <class F> static void Fields(F& f)
    {
        f("game_data_p1", &MatchSimResult::gameData);
        f("hashes", &MatchSimResult::hashes);
        f("snapshots", &MatchSimResult::snapshots);
        f("last_tick", &MatchSimResult::lastTick);
    }
};

} // namespace Tzor::Client::Model
