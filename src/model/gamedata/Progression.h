#pragma once
// How players advance: experience, features that open, achievements and what logging in pays.

#include "model/gamedata/BaseGameData.h"

#include <map>

namespace Tzor::Client::Gamedata {

struct ExperienceData
{
    int level = 0;
    int xpReq = 0; // points needed to rise from the level below
    int xpTot = 0;

    template <class F> static void Fields(F& f)
    {
        f("level", &ExperienceData::level);
        f("exp_req", &ExperienceData::xpReq);
        f("exp_tot", &ExperienceData::xpTot);
    }
};

struct PlayerExperienceData : ExperienceData
{
    int maxPVEEnergy = 0;
    std::vector<GamedataKeyValueStringInteger> levelUpRewards;
    std::vector<std::string> unlockIDs;

    template <class F> static void Fields(F& f)
    {
        ExperienceData::Fields(f);
        f("e_pve_max", &PlayerExperienceData::maxPVEEnergy);
        f("rewards", &PlayerExperienceData::levelUpRewards);
        f("unlock", &PlayerExperienceData::unlockIDs);
    }
};

// What a player must have reached before a feature opens.
struct FeatureData
{
    std::string id;
    int level = 0;
    std::string descId;
    std::string titleId;
    int league = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &FeatureData::id);
        f("lvl", &FeatureData::level);
        f("desc_id", &FeatureData::descId);
        f("title_id", &FeatureData::titleId);
        f("league", &FeatureData::league);
    }
};

enum class AchievementType
{
    PERSONAL,
    GUILD,
};
JSON_ENUM(AchievementType, PERSONAL, GUILD)

// An achievement, or a quest if it is reset regularly.
struct AchievementData
{
    static constexpr std::string_view DAILY = "DAILY";

    std::string id;
    std::string prereq; // the achievement to complete first, if any
    AchievementType type{};
    std::string category;
    std::string scene;
    std::string title;
    std::string description;
    std::string icon;
    std::string resetFreq; // how often a quest starts again: DAILY or "WEEKLY"; empty for an achievement
    std::map<std::string, Json::Value> conditions; // for the server, whose rules/Quests.cpp knows them
    std::vector<GamedataKeyValueStringInteger> rewards;
    std::string productReward;
    std::string gameCenterRef;
    std::string googlePlayRef;
    int guildXp = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &AchievementData::id);
        f("prereq", &AchievementData::prereq);
        f("q_type", &AchievementData::type);
        f("cat", &AchievementData::category);
        f("scene", &AchievementData::scene);
        f("title", &AchievementData::title);
        f("desc", &AchievementData::description);
        f("icon", &AchievementData::icon);
        f("reset_freq", &AchievementData::resetFreq);
        f("conditions", &AchievementData::conditions);
        f("rewards", &AchievementData::rewards);
        f("product_reward", &AchievementData::productReward);
        f("gamecenter_ref", &AchievementData::gameCenterRef);
        f("googleplay_ref", &AchievementData::googlePlayRef);
        f("guild_xp", &AchievementData::guildXp);
    }
};

struct DailyLoginRewardsData
{
    int day = 0;
    std::vector<GamedataKeyValueStringInteger> rewards;
    std::string chest; // "daily_chest" gives the recipe daily_chest_3 in league 3; empty if the day brings items

    template <class F> static void Fields(F& f)
    {
        f("day", &DailyLoginRewardsData::day);
        f("daily_reward", &DailyLoginRewardsData::rewards);
        f("product", &DailyLoginRewardsData::chest);
    }
};

struct LoginBonusRewardsData
{
    int requiredDays = 0;
    std::vector<GamedataKeyValueStringInteger> rewards;

    template <class F> static void Fields(F& f)
    {
        f("required_days", &LoginBonusRewardsData::requiredDays);
        f("login_bonus", &LoginBonusRewardsData::rewards);
    }
};

} // namespace Tzor::Client::Gamedata
