/*
 * Joins the rows of the game data with the player's records, by id, to decide which achievements
 * and daily quests to show. Both lists hold copies, so changing an entry leaves the records as
 * they were. The login bonuses are plain searches of their table.
 */
#include "extras/data/Achievements.h"

#include "data/gamedata/Progression.h"
#include "data/gamedata/TableLookup.h"
#include "engine/Log.h"
#include "json/Find.h"

namespace Tzor::Client::Gamedata {

namespace {

const Model::Achievement* FindRecord(const std::vector<Model::Achievement>& records, std::string_view id)
{
    return Json::FindRow(records, id, &Model::Achievement::id);
}

bool IsPrereqMet(const AchievementData& achievement, const std::vector<Model::Achievement>& records)
{
    // A required achievement that has no record counts as not completed.
    const Model::Achievement* prereq = FindRecord(records, achievement.prereq);
    return achievement.prereq.empty() || (prereq && prereq->completed);
}

} // namespace

std::vector<Model::Achievement> GetDisplayAchievements(const GamedataWrapper& gamedata,
                                                       const std::vector<Model::Achievement>& records, bool showAll)
{
    std::vector<Model::Achievement> shown;
    for (const AchievementData* row : GetAchievements(gamedata)) {
        const Model::Achievement* record = FindRecord(records, row->id);
        // Claimed achievements stay hidden even with showAll, which lifts only the requirement.
        if ((!showAll && !IsPrereqMet(*row, records)) || (record && record->claimed))
            continue;
        shown.push_back(record ? *record : Model::Achievement{.id = row->id, .total = 1});
        // A completed achievement shows a full count: 3 of 5 becomes 5 of 5.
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
        // An id that the table lacks can't be checked for its requirement, so the quest is
        // dropped.
        if (!row)
            Engine::LogWarning("No achievement {} in the game data", achievement.id);
        else if (!achievement.claimed && IsPrereqMet(*row, records))
            shown.push_back(achievement);
    }
    return shown;
}

const LoginBonusRewardsData* GetBonusRewardForCount(const GamedataWrapper& gamedata, int days)
{
    return FindFirst(gamedata.loginBonusRewards, [&](const auto& row) { return row.requiredDays == days; });
}

const LoginBonusRewardsData* GetNextBonusReward(const GamedataWrapper& gamedata, int days)
{
    // Takes the first match, so the rows must ascend by requiredDays for it to be the nearest
    // bonus.
    return FindFirst(gamedata.loginBonusRewards, [&](const auto& row) { return row.requiredDays > days; });
}

} // namespace Tzor::Client::Gamedata
