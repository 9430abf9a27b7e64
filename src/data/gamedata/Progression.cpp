/*
 * Works out what experience, level and league give the player, from rows of the game data. Level
 * rewards and daily logins both become ProductDrops through MakeDrop, which looks up the type that
 * a reward's key stands for. IsLocked combines the two unlock look-ups with the player's current
 * level and league.
 */
#include "data/gamedata/Progression.h"

#include "data/gamedata/Consumables.h"

#include <fmt/format.h>

namespace Tzor::Client::Gamedata {

namespace {

std::optional<Model::ProductDrop> MakeDrop(const GamedataWrapper& gamedata, const GamedataKeyValueStringInteger& reward)
{
    // The table row has just a key and an amount, so the type comes from this look-up. An unknown
    // key gives no drop.
    const auto consumable = Consumables::FindItemByKey(gamedata, reward.key);
    if (!consumable)
        return std::nullopt;
    return Model::ProductDrop{.type = consumable->type, .key = reward.key, .quantity = GetValue(reward)};
}

} // namespace

int GetRequiredXpForLevel(const GamedataWrapper& gamedata, int nextLevel)
{
    const PlayerExperienceData* row = FindByPK(gamedata.playerExperience, nextLevel);
    // 0 stands for a level without a row, such as the one after the last.
    return row ? row->xpReq : 0;
}

std::vector<Model::ProductDrop> GetLevelDrops(const GamedataWrapper& gamedata, const PlayerExperienceData& level)
{
    std::vector<Model::ProductDrop> drops;
    for (const GamedataKeyValueStringInteger& reward : level.levelUpRewards)
        if (auto drop = MakeDrop(gamedata, reward))
            drops.push_back(std::move(*drop));
    return drops;
}

bool IsLocked(const GamedataWrapper& gamedata, std::string_view feature, const Model::UserStat& player,
              bool tutorialEnabled)
{
    // Both conditions must be met: a feature with level 5 and league 2 stays locked for a player
    // of level 6 in league 1.
    return tutorialEnabled &&
           (player.level < GetUnlockLevel(gamedata, feature) || player.league < GetUnlockLeague(gamedata, feature));
}

int GetUnlockLevel(const GamedataWrapper& gamedata, std::string_view feature)
{
    const FeatureData* row = FindByPK(gamedata.featureUnlock, feature);
    // With 0 as the threshold, IsLocked finds no positive level too low.
    return row ? row->level : 0;
}

int GetUnlockLeague(const GamedataWrapper& gamedata, std::string_view feature)
{
    const FeatureData* row = FindByPK(gamedata.featureUnlock, feature);
    return row ? row->league : 0;
}

std::vector<const AchievementData*> GetAchievements(const GamedataWrapper& gamedata)
{
    std::vector<const AchievementData*> achievements;
    // An empty resetFreq marks a row that doesn't repeat; this is what separates achievements from
    // quests here.
    for (const AchievementData& row : gamedata.achievements.items)
        if (row.resetFreq.empty())
            achievements.push_back(&row);
    return achievements;
}

std::optional<Model::ProductDrop> GetRewardDrop(const GamedataWrapper& gamedata, const DailyLoginRewardsData& day,
                                                int league)
{
    // A chest takes precedence over the day's rewards. The chest gold in league 3 gives the key
    // gold_3.
    if (!day.chest.empty())
        return Model::ProductDrop{
            .type = Consumables::Types::RECIPE, .key = fmt::format("{}_{}", day.chest, league), .quantity = 1};
    // Just the first reward counts, and front() needs the test for an empty list before it.
    return day.rewards.empty() ? std::nullopt : MakeDrop(gamedata, day.rewards.front());
}

} // namespace Tzor::Client::Gamedata
