#pragma once
// The player's level, currencies, trophies and guild, as the server last sent them. Several members start at 1: if the
// server leaves them out, the player is a beginner.

#include "json/Fields.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

enum class GuildUserStatus
{
    NONE = 0,
    LEADER = 1,
    CO_LEADER = 2,
    ELDER = 3,
    MEMBER = 4,
};
JSON_ENUM(GuildUserStatus, LEADER, CO_LEADER, ELDER, MEMBER)

struct TournamentStats
{
    int wins = -1; // -1: not known
    int entries = -1;

    template <class F> static void Fields(F& f)
    {
        f("wins", &TournamentStats::wins);
        f("entries", &TournamentStats::entries);
    }
};

// One of the two kinds of energy in UserStat, PvP and PvE. Energy refills with time.
struct EnergyInfo
{
    double recoveryTime = 0; // UTC seconds at which the energy is full
    int maximum = 0;
    int extra = 0; // points on top of those that refill
};

struct UserStat
{
    int level = 0;
    int xp = 0;
    int softCurrency = 0;
    int premiumCurrency = 0; // only what was earned; what was bought is in iapCurrency
    int iapCurrency = 0;
    int prismCurrency = 0;
    int vipPoints = 0;
    double pvpEnergyRecoveryTime = 0; // when the energy is full, in UTC seconds
    int pvpEnergyMax = 0;
    double pveEnergyRecoveryTime = 0; // when the energy is full, in UTC seconds
    int pveEnergyMax = 0;
    std::string guildId; // empty: no guild
    std::string guildName;
    std::string guildIcon;
    GuildUserStatus guildUserStatus = GuildUserStatus::NONE;
    int guildJoinAtSeconds = 0;
    int guildLevel = 1;
    int totalWins = 0;
    int totalThreeStarWins = 0;
    int trophies = 1;
    int guildSeasonTrophies = 1;
    int donations = 1;
    int league = 1;
    int highestLeague = 0;
    int pveExtraEnergy = 0;
    int lastIap = 0;
    int pvpStreak = 0; // negative while losing
    int pvpSeason = 0;
    std::optional<TournamentStats> tournamentStats;
    std::vector<std::string> unlockedStickers;

    template <class F> static void Fields(F& f)
    {
        f("level", &UserStat::level);
        f("xp", &UserStat::xp);
        f("soft", &UserStat::softCurrency);
        f("premium", &UserStat::premiumCurrency);
        f("iap", &UserStat::iapCurrency);
        f("prism", &UserStat::prismCurrency);
        f("v_pts", &UserStat::vipPoints);
        f("energy_pvp_recover", &UserStat::pvpEnergyRecoveryTime);
        f("energy_pvp_max", &UserStat::pvpEnergyMax);
        f("energy_pve_recover", &UserStat::pveEnergyRecoveryTime);
        f("energy_pve_max", &UserStat::pveEnergyMax);
        f("guild_id", &UserStat::guildId);
        f("guild_name", &UserStat::guildName);
        f("guild_icon", &UserStat::guildIcon);
        f("guild_status", &UserStat::guildUserStatus);
        f("guild_join", &UserStat::guildJoinAtSeconds);
        f("guild_level", &UserStat::guildLevel);
        f("total_wins", &UserStat::totalWins);
        f("total_three_stars_wins", &UserStat::totalThreeStarWins);
        f("trophies", &UserStat::trophies);
        f("guild_seasonal_trophies", &UserStat::guildSeasonTrophies);
        f("donations", &UserStat::donations);
        f("league", &UserStat::league);
        f("highest_league", &UserStat::highestLeague);
        f("pve_energy_extra", &UserStat::pveExtraEnergy);
        f("last_iap", &UserStat::lastIap);
        f("pvp_streak", &UserStat::pvpStreak);
        f("pvp_season", &UserStat::pvpSeason);
        f("tournament_stats", &UserStat::tournamentStats);
        f("unlocked_stickers", &UserStat::unlockedStickers);
    }
};

} // namespace Tzor::Client::Model
