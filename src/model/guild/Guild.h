#pragma once
// Guilds and their members. Replies change the player's Guild in place, for the screens that hold it.

#include "model/events/Leaderboard.h"
#include "model/player/UserStat.h"
#include "json/Fields.h"

#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

// The value of dailyDonations if a reply doesn't contain the player's donations of the day.
inline constexpr int NO_DAILY_DONATIONS = std::numeric_limits<int>::min();

enum class GuildTypes
{
    OPEN,
    ASK_TO_JOIN,
};
JSON_ENUM(GuildTypes) // no names, so that requests contain the number

struct Guild
{
    std::optional<std::string> id; // absent for a guild that isn't created yet
    std::string name;
    std::optional<std::string> trophies;
    std::optional<std::string> leaderNickname;
    GuildTypes guildType{};
    int maxUsers = 0;
    int totalUsers = 0;
    std::string message;
    std::string icon;
    std::string region; // an id in GamedataWrapper::guildLocations
    int minPoints = 0;
    int onlineUsers = 0;
    int globalPosition = 0;
    int xp = 0;
    int level = 0;
    int weeklyDonations = 0;

    template <class F> static void Fields(F& f)
    {
        f("_id", &Guild::id);
        f("name", &Guild::name);
        f("trophies", &Guild::trophies);
        f("leader", &Guild::leaderNickname);
        f("g_type", &Guild::guildType);
        f("max_users", &Guild::maxUsers);
        f("tot_users", &Guild::totalUsers);
        f("message", &Guild::message);
        f("icon", &Guild::icon);
        f("region", &Guild::region);
        f("min_points", &Guild::minPoints);
        f("online_users", &Guild::onlineUsers);
        f("global_pos", &Guild::globalPosition);
        f("xp", &Guild::xp);
        f("level", &Guild::level);
        f("w_don", &Guild::weeklyDonations);
    }
};

struct GuildInfoResponse
{
    std::shared_ptr<Guild> guild;
    int globalPosition = 0;
    int onlineCount = 0;
    int dailyDonations = NO_DAILY_DONATIONS;

    template <class F> static void Fields(F& f)
    {
        f("guild", &GuildInfoResponse::guild);
        f("pos", &GuildInfoResponse::globalPosition);
        f("online", &GuildInfoResponse::onlineCount);
        f("daily_donations", &GuildInfoResponse::dailyDonations);
    }
};

// A search for guilds. An absent text matches every guild.
struct SearchGuildQuery
{
    std::optional<std::string> name;
    std::optional<std::string> region;
    int minMembers = 0;
    int maxMembers = 0;
    int minPoints = 0;
    bool canJoin = true;
    int level = 0;
    std::optional<std::string> guildType;

    template <class F> static void Fields(F& f)
    {
        f("name", &SearchGuildQuery::name);
        f("region", &SearchGuildQuery::region);
        f("min_members", &SearchGuildQuery::minMembers);
        f("max_members", &SearchGuildQuery::maxMembers);
        f("min_points", &SearchGuildQuery::minPoints);
        f("can_join", &SearchGuildQuery::canJoin);
        f("level", &SearchGuildQuery::level);
        f("g_type", &SearchGuildQuery::guildType);
    }
};

struct GuildSearchResponse
{
    std::vector<std::shared_ptr<Guild>> guilds;

    template <class F> static void Fields(F& f) { f("guilds", &GuildSearchResponse::guilds); }
};

// A member of a guild.
struct GuildLeaderboard : LeaderboardInfo
{
    GuildUserStatus guildStatus{};
    int donations = 0;
    int score = 0;
    int guildTrophies = 0;
    int weeklyDonations = 0; // not in the reply; screens fill it in from weeklyLeaderboard

    template <class F> static void Fields(F& f)
    {
        LeaderboardInfo::Fields(f);
        f("status", &GuildLeaderboard::guildStatus);
        f("donations", &GuildLeaderboard::donations);
        f("score", &GuildLeaderboard::score);
        f("guild_seasonal_trophies", &GuildLeaderboard::guildTrophies);
        f.Unserialised(&GuildLeaderboard::weeklyDonations);
    }
};

struct WeeklyLeaderboardItem
{
    std::string refId; // LeaderboardInfo::refId of the member
    int score = 0;

    template <class F> static void Fields(F& f)
    {
        f("ref_id", &WeeklyLeaderboardItem::refId);
        f("score", &WeeklyLeaderboardItem::score);
    }
};

struct WeeklyLeaderboard
{
    std::string type; // "w_don" for donations
    std::vector<WeeklyLeaderboardItem> items;

    template <class F> static void Fields(F& f)
    {
        f("l_type", &WeeklyLeaderboard::type);
        f("items", &WeeklyLeaderboard::items);
    }
};

struct GuildLeaderboardResponse
{
    std::vector<GuildLeaderboard> leaderboard; // all members
    std::vector<WeeklyLeaderboard> weeklyLeaderboard;

    template <class F> static void Fields(F& f)
    {
        f("leaderboard", &GuildLeaderboardResponse::leaderboard);
        f("weekly", &GuildLeaderboardResponse::weeklyLeaderboard);
    }
};

// The push "/guild/member-match-status".
struct GuildMemberMatchStatus
{
    std::string memberNickname;
    int matchStatus = 0; // above 0: in a match

    template <class F> static void Fields(F& f)
    {
        f("nickname", &GuildMemberMatchStatus::memberNickname);
        f("status", &GuildMemberMatchStatus::matchStatus);
    }
};

} // namespace Tzor::Client::Model
