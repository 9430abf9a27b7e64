/*
 * Holds records of ranked seasons, whose Fields templates pair each member with its JSON name for
 * the visitor that is passed in. UserPVP keeps a player's results across seasons, while
 * PVPSeasonInfo has the times and ranks of one season and comes inside GetPVPSeasonInfoResponse.
 */
#pragma once
// Seasons of ranked play.

#include "json/Fields.h"

#include <cstdint>
#include <optional>

namespace Tzor::Client::Model {

// A player's record over all seasons.
struct UserPVP
{
    int highestTrophies = 0;
    int totalWins = 0;
    int lastSeasonTrophies = 0;
    int lastSeasonRank = 0;
    int bestSeasonTrophies = 0;
    int bestSeasonRank = 0;
    int currentSeasonHighestTrophies = 0;

    template <class F> static void Fields(F& f)
    {
        // These strings are the JSON keys, so they must stay as they are even if a member is
        // renamed: "c_s_h_trophies" belongs to currentSeasonHighestTrophies.
        f("h_trophies", &UserPVP::highestTrophies);
        f("t_wins", &UserPVP::totalWins);
        f("l_s_trophies", &UserPVP::lastSeasonTrophies);
        f("l_s_rank", &UserPVP::lastSeasonRank);
        f("b_s_trophies", &UserPVP::bestSeasonTrophies);
        f("b_s_rank", &UserPVP::bestSeasonRank);
        f("c_s_h_trophies", &UserPVP::currentSeasonHighestTrophies);
    }
};

// The running season.
struct PVPSeasonInfo
{
    int currentSeason = 0;
    int64_t startTime = 0; // UTC seconds
    int64_t endTime = 0;
    int userRank = 0;
    int guildRank = 0;

    template <class F> static void Fields(F& f)
    {
        f("currentSeason", &PVPSeasonInfo::currentSeason);
        f("start_time", &PVPSeasonInfo::startTime);
        f("end_time", &PVPSeasonInfo::endTime);
        f("user_rank", &PVPSeasonInfo::userRank);
        f("guild_rank", &PVPSeasonInfo::guildRank);
    }
};

struct GetPVPSeasonInfoResponse
{
    // Test this before reading it: the response object can exist and still hold no season.
    std::optional<PVPSeasonInfo> seasonInfo;

    template <class F> static void Fields(F& f) { f("pvp_info_result", &GetPVPSeasonInfoResponse::seasonInfo); }
};

} // namespace Tzor::Client::Model
