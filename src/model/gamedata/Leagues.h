#pragma once
// Leagues, the season's tiers above them, tournaments and live events, with their rewards.

#include "model/gamedata/BaseGameData.h"

namespace Tzor::Client::Gamedata {

// Rows are sorted by trophies, lowest first.
struct PvpLeagueData
{
    std::string id;
    std::string locId;
    std::string levelId; // the arena
    int number = 0;      // 0 is the league of the tutorial
    int trophiesForPromo = 0;
    int trophiesForDemo = 0;
    std::vector<std::string> unlocks; // not read: GetCardUnlocks finds a league's cards in the cards table
    std::vector<int> battleRewardsAmounts;
    int guildMaxDailyDonationsAmount = 0;
    std::vector<int> guildDonateAmounts;  // the most cards to give to one request, by rarity
    std::vector<int> guildRequestAmounts; // how many cards a request asks for, by rarity
    int guildRequestHours = 0;
    int guildRequestHoursEpic = 0;
    int winCurrencyReward = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &PvpLeagueData::id);
        f("loc_id", &PvpLeagueData::locId);
        f("lid", &PvpLeagueData::levelId);
        f("num", &PvpLeagueData::number);
        f("req", &PvpLeagueData::trophiesForPromo);
        f("dem", &PvpLeagueData::trophiesForDemo);
        f("unl", &PvpLeagueData::unlocks);
        f("b_re", &PvpLeagueData::battleRewardsAmounts);
        f("don_max", &PvpLeagueData::guildMaxDailyDonationsAmount);
        f("g_don", &PvpLeagueData::guildDonateAmounts);
        f("g_req", &PvpLeagueData::guildRequestAmounts);
        f("g_h", &PvpLeagueData::guildRequestHours);
        f("g_e_h", &PvpLeagueData::guildRequestHoursEpic);
        f("c_reward", &PvpLeagueData::winCurrencyReward);
    }
};

// Rows are sorted by trophies, lowest first.
struct SeasonTiersData
{
    std::string id;
    std::string locId;
    int trophiesForPromo = 0;
    int trophiesResetValue = 0; // the player's trophies after the end of the season
    std::string reward;         // a product
    std::string icon;
    int resetValueLevel8 = 0; // trophiesResetValue for players of level 8, and so on
    int resetValueLevel9 = 0;
    int resetValueLevel10 = 0;
    int resetValueLevel11 = 0;
    int resetValueLevel12 = 0;
    int resetValueLevel13 = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &SeasonTiersData::id);
        f("loc_id", &SeasonTiersData::locId);
        f("req", &SeasonTiersData::trophiesForPromo);
        f("reset_value", &SeasonTiersData::trophiesResetValue);
        f("product_reward", &SeasonTiersData::reward);
        f("icon", &SeasonTiersData::icon);
        f("reset_value_l8", &SeasonTiersData::resetValueLevel8);
        f("reset_value_l9", &SeasonTiersData::resetValueLevel9);
        f("reset_value_l10", &SeasonTiersData::resetValueLevel10);
        f("reset_value_l11", &SeasonTiersData::resetValueLevel11);
        f("reset_value_l12", &SeasonTiersData::resetValueLevel12);
        f("reset_value_l13", &SeasonTiersData::resetValueLevel13);
    }
};

struct PVPSeasonRewardsData
{
    int level = 0;
    int levelTo = 0;
    std::vector<GamedataKeyValueStringInteger> soloRewards;
    std::vector<GamedataKeyValueStringInteger> guildRewards;

    template <class F> static void Fields(F& f)
    {
        f("level", &PVPSeasonRewardsData::level);
        f("level_to", &PVPSeasonRewardsData::levelTo);
        f("solo_rewards", &PVPSeasonRewardsData::soloRewards);
        f("guild_rewards", &PVPSeasonRewardsData::guildRewards);
    }
};

struct RainbowRoadRewardsData
{
    int level = 0;
    int levelTo = 0;
    int soloReward = 0;
    int guildReward = 0;

    template <class F> static void Fields(F& f)
    {
        f("level", &RainbowRoadRewardsData::level);
        f("level_to", &RainbowRoadRewardsData::levelTo);
        f("solo_prism_reward", &RainbowRoadRewardsData::soloReward);
        f("guild_prism_reward", &RainbowRoadRewardsData::guildReward);
    }
};

// The texts, rules and rewards of a tournament. Running tournaments come from the server and name their row here.
struct TournamentData
{
    std::string id;
    std::string nameLocId;
    std::string descLocId;
    std::string extendedDescLocId;
    std::string icon;
    std::string backgroundIcon;
    std::string entryProduct;
    int maxWins = 0; // a run ends after this many wins, or after maxLosses defeats
    int maxLosses = 0;
    std::string minRewardProduct;
    std::string maxRewardProduct;
    std::string productReward;
    std::string topReward;
    std::vector<int> oneTimeRewardsAtWins;
    std::vector<std::string> oneTimeRewardsProduct; // for the wins at the same index of oneTimeRewardsAtWins

    template <class F> static void Fields(F& f)
    {
        f("id", &TournamentData::id);
        f("loc_name", &TournamentData::nameLocId);
        f("loc_desc", &TournamentData::descLocId);
        f("loc_extdesc", &TournamentData::extendedDescLocId);
        f("icon", &TournamentData::icon);
        f("bg_icon", &TournamentData::backgroundIcon);
        f("entry_product", &TournamentData::entryProduct);
        f("max_wins", &TournamentData::maxWins);
        f("max_losses", &TournamentData::maxLosses);
        f("min_reward", &TournamentData::minRewardProduct);
        f("max_reward", &TournamentData::maxRewardProduct);
        f("product_reward", &TournamentData::productReward);
        f("top_reward", &TournamentData::topReward);
        f("one_time_rewards_wins", &TournamentData::oneTimeRewardsAtWins);
        f("one_time_rewards_product", &TournamentData::oneTimeRewardsProduct);
    }
};

struct LiveOpsEventData
{
    static constexpr std::string_view GUILD = "GUILD";

    std::string id;
    std::string userType; // GUILD if guilds gather the points, any other word if players do
    std::string nameLocId;
    std::string descLocId;
    std::string icon;
    std::vector<GamedataKeyValueStringInteger> topRewardList;
    std::vector<std::string> rewardList;

    template <class F> static void Fields(F& f)
    {
        f("id", &LiveOpsEventData::id);
        f("user_type", &LiveOpsEventData::userType);
        f("loc_name", &LiveOpsEventData::nameLocId);
        f("loc_desc", &LiveOpsEventData::descLocId);
        f("icon", &LiveOpsEventData::icon);
        f("top_rewards", &LiveOpsEventData::topRewardList);
        f("rewards", &LiveOpsEventData::rewardList);
    }
};

// The rewards for the ranks `from` to `to` of a live event. The id is the event's.
struct LiveOpsEventRewardData
{
    std::string id;
    int from = 0;
    int to = 0;
    std::vector<GamedataKeyValueStringInteger> rewardItemList;
    std::string rewardProduct;

    template <class F> static void Fields(F& f)
    {
        f("id", &LiveOpsEventRewardData::id);
        f("from", &LiveOpsEventRewardData::from);
        f("to", &LiveOpsEventRewardData::to);
        f("reward_items", &LiveOpsEventRewardData::rewardItemList);
        f("reward_product", &LiveOpsEventRewardData::rewardProduct);
    }
};

// One page of an event's explanation. The ids of an event's pages share a prefix, by which GetEventInfo finds them.
struct EventInfoData
{
    std::string id;
    std::string description; // a text id
    std::string imagePath;
    std::string headerId;

    template <class F> static void Fields(F& f)
    {
        f("id", &EventInfoData::id);
        f("locid", &EventInfoData::description);
        f("imgpath", &EventInfoData::imagePath);
        f("header_id", &EventInfoData::headerId);
    }
};

} // namespace Tzor::Client::Gamedata
