#pragma once
// Rankings of players and guilds: worldwide, by region, among friends, in live events.

#include "json/Fields.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

// The members that the rows of all rankings have.
struct LeaderboardInfo
{
    std::string id; // a player's nickname, or a guild's id
    int position = 0;
    int64_t trophies = 0; // what the list ranks by
    int level = 0;
    std::string refId;      // the id of the player's account; empty for guilds
    int positionChange = 0; // ranks gained since the player last looked; set by the screens
    int onlineStatus = 0;   // above 0: online
    int matchStatus = 0;    // above 0: in a match

    template <class F> static void Fields(F& f)
    {
        f("id", &LeaderboardInfo::id);
        f("rank", &LeaderboardInfo::position);
        f("trophies", &LeaderboardInfo::trophies);
        f("level", &LeaderboardInfo::level);
        f("ref_id", &LeaderboardInfo::refId);
        f.Unserialised(&LeaderboardInfo::positionChange);
        f("online_status", &LeaderboardInfo::onlineStatus);
        f("match_status", &LeaderboardInfo::matchStatus);
    }
};

struct UserLeaderboardInfo : LeaderboardInfo
{
    std::string guildId;
    std::string guildName;
    std::string guildIcon;
    std::string facebookId;

    template <class F> static void Fields(F& f)
    {
        LeaderboardInfo::Fields(f);
        f("guild_id", &UserLeaderboardInfo::guildId);
        f("guild_name", &UserLeaderboardInfo::guildName);
        f("guild_icon", &UserLeaderboardInfo::guildIcon);
        f("fb_id", &UserLeaderboardInfo::facebookId);
    }
};

struct GuildsLeaderboardInfo : LeaderboardInfo
{
    std::string guildIcon;
    int totalMembers = 0;
    int maxMembers = 0;
    std::string guildName;

    template <class F> static void Fields(F& f)
    {
        LeaderboardInfo::Fields(f);
        f("guild_icon", &GuildsLeaderboardInfo::guildIcon);
        f("tot_users", &GuildsLeaderboardInfo::totalMembers);
        f("max_users", &GuildsLeaderboardInfo::maxMembers);
        f("guild_name", &GuildsLeaderboardInfo::guildName);
    }
};

struct UserLeaderboardResponse
{
    UserLeaderboardInfo user; // the player's own row
    std::vector<UserLeaderboardInfo> topLeaderboardList;

    template <class F> static void Fields(F& f)
    {
        f("user", &UserLeaderboardResponse::user);
        f("top", &UserLeaderboardResponse::topLeaderboardList);
    }
};

struct UserSeasonLeaderboard
{
    UserLeaderboardResponse current;
    UserLeaderboardResponse previous;

    template <class F> static void Fields(F& f)
    {
        f("current", &UserSeasonLeaderboard::current);
        f("previous", &UserSeasonLeaderboard::previous);
    }
};

struct GuildsLeaderboardResponse
{
    std::vector<GuildsLeaderboardInfo> topGuildsLeaderboardList;

    template <class F> static void Fields(F& f)
    {
        f("leaderboard", &GuildsLeaderboardResponse::topGuildsLeaderboardList);
    }
};

struct RainbowRoadScores
{
    int user = 0;
    int guild = 0;

    template <class F> static void Fields(F& f)
    {
        f("user", &RainbowRoadScores::user);
        f("guild", &RainbowRoadScores::guild);
    }
};

struct RainbowRoadLeaderboardPositions
{
    RainbowRoadScores positions;

    template <class F> static void Fields(F& f) { f("positions", &RainbowRoadLeaderboardPositions::positions); }
};

} // namespace Tzor::Client::Model
