#include "data/gamedata/Progression.h"

#include "data/gamedata/Consumables.h"
#include "engine/Log.h"
#include "json/Find.h"

namespace Tzor::Client::Gamedata {

namespace {

std::optional<Model::ProductDrop> MakeDrop(const GamedataWrapper& gamedata, const GamedataKeyValueStringInteger& reward)
{
    const auto consumable = Consumables::FindItemByKey(gamedata, reward.key);
    if (!consumable)
        return std::nullopt;
    return Model::ProductDrop{.type = consumable->type, .key = reward.key, .quantity = GetValue(reward)};
}

const Model::Achievement* FindRecord(const std::vector<Model::Achievement>& records, std::string_view id)
{
    return Json::FindRow(records, id, &Model::Achievement::id);
}

bool IsPrereqMet(const AchievementData& achievement, const std::vector<Model::Achievement>& records)
{
    const Model::Achievement* prereq = FindRecord(records, achievement.prereq);
    return achievement.prereq.empty() || (prereq && prereq->completed);
}

} // namespace

int GetRequiredXpForLevel(const GamedataWrapper& gamedata, int nextLevel)
{
    const PlayerExperienceData* row = FindByPK(gamedata.playerExperience, nextLevel);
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
    const FeatureData* row = FindByPK(gamedata.featureUnlock, feature);
    return tutorialEnabled && row && (player.level < row->level || player.league < row->league);
}

int GetUnlockLevel(const GamedataWrapper& gamedata, std::string_view feature)
{
    const FeatureData* row = FindByPK(gamedata.featureUnlock, feature);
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
    for (const AchievementData& row : gamedata.achievements.items)
        if (row.resetFreq == ResetFrequency::NEVER)
            achievements.push_back(&row);
    return achievements;
}

std::vector<Model::Achievement> GetDisplayAchievements(const GamedataWrapper& gamedata,
                                                       const std::vector<Model::Achievement>& records, bool showAll)
{
    std::vector<Model::Achievement> shown;
    for (const AchievementData* row : GetAchievements(gamedata)) {
        const Model::Achievement* record = FindRecord(records, row->id);
        if ((!showAll && !IsPrereqMet(*row, records)) || (record && record->claimed))
            continue;
        shown.push_back(record ? *record : Model::Achievement{.id = row->id, .total = 1});
        if (shown.back().completed)
            shown.back().progress = shown.back().total;
    }
    return shown;
}

std::vector<Model::Achievement> GetDisplayDailyQuests(const GamedataWrapper& gamedata, const Model::Quest& quest,
                                                      const std::vector<Model::Achievement>& records)
{
    std::vector<Model::Achievement> shown;
    for (const Model::Achievement& achievement : quest.achievements) {
        const AchievementData* row = FindByPK(gamedata.achievements, achievement.id);
        if (!row)
            Engine::LogWarning("No achievement {} in the game data", achievement.id);
        else if (!achievement.claimed && IsPrereqMet(*row, records))
            shown.push_back(achievement);
    }
    return shown;
}

std::optional<Model::ProductDrop> GetRewardDrop(const GamedataWrapper& gamedata, const DailyLoginRewardsData& day,
                                                int league)
{
    if (!day.chest.empty())
        return Model::ProductDrop{
            .type = Consumables::Types::RECIPE, .key = fmt::format("{}_{}", day.chest, league), .quantity = 1};
    return day.rewards.empty() ? std::nullopt : MakeDrop(gamedata, day.rewards.front());
}

const LoginBonusRewardsData* GetBonusRewardForCount(const GamedataWrapper& gamedata, int days)
{
    return FindFirst(gamedata.loginBonusRewards, [&](const auto& row) { return row.requiredDays == days; });
}

const LoginBonusRewardsData* GetNextBonusReward(const GamedataWrapper& gamedata, int days)
{
    return FindFirst(gamedata.loginBonusRewards, [&](const auto& row) { return row.requiredDays > days; });
}

} // namespace Tzor::Client::Gamedata
