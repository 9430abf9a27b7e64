/*
 * Picks the achievements, daily quests and login bonuses to show, from the game's tables and the
 * player's records. An achievement without a record counts as not begun, and one with a
 * prerequisite stays hidden until that is completed.
 */
#include "extras/data/Achievements.h"
#include "data/gamedata/Gamedata.h"

#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;
using namespace Tzor::Client::Model;
using testing::ElementsAre;
using testing::Field;

TEST(AchievementsTest, ShowsAchievementsThatAreOpen)
{
    const auto gamedata = LoadGamedata(R"({"achievements": {"pk": "id", "items": [
        {"id": "done"}, {"id": "after_done", "prereq": "done"}, {"id": "later", "prereq": "after_done"},
        {"id": "claimed"}, {"id": "daily", "reset_freq": "DAILY"},
        {"id": "daily_later", "reset_freq": "DAILY", "prereq": "later"}]}})");
    const std::vector<Achievement> records = {{.id = "claimed", .completed = true, .claimed = true},
                                              {.id = "done", .completed = true, .total = 5}};
    const auto is = [](const char* id, int progress, int total) {
        return testing::AllOf(Field(&Achievement::id, id), Field(&Achievement::progress, progress),
                              Field(&Achievement::total, total));
    };
    // "done" is shown as 5 of 5 because it is completed, though its record holds no progress.
    // "after_done" has no record and gets 0 of 1. "later" waits for "after_done", and "claimed" is
    // over.
    EXPECT_THAT(GetDisplayAchievements(*gamedata, records), ElementsAre(is("done", 5, 5), is("after_done", 0, 1)));
    EXPECT_EQ(GetDisplayAchievements(*gamedata, records, true).size(), 3);

    // "unknown" is in no table and "daily_later" still waits for "later", so one quest remains.
    const Quest quest{.achievements = {{.id = "unknown"}, {.id = "daily_later"}, {.id = "daily"}}};
    EXPECT_THAT(GetDisplayDailyQuests(*gamedata, quest, records), ElementsAre(Field(&Achievement::id, "daily")));
}

TEST(AchievementsTest, BonusesComeAfterDaysOfLoggingIn)
{
    const auto gamedata = LoadGamedata(
        R"({"loginbonus": {"items": [{"required_days": 3}, {"required_days": 7}, {"required_days": 14}]}})");
    // The next bonus lies strictly above the count: 7 days lead to 14, and 14 lead to none.
    EXPECT_EQ(GetNextBonusReward(*gamedata, 7)->requiredDays, 14);
    EXPECT_EQ(GetBonusRewardForCount(*gamedata, 7)->requiredDays, 7);
    EXPECT_FALSE(GetNextBonusReward(*gamedata, 14));
}
