#include "net/services/AchievementService.h"

#include "../match/MatchTest.h"
#include "TestBadges.h"
#include "net/neighbours/IAchievements.h"

using namespace Tzor::Client;
using Tzor::Events::NotificationType;

namespace {

struct TestAchievements : IAchievements
{
    NotificationType BadgeOf(const std::string& id) const override
    {
        return id == "daily"   ? NotificationType::DAILY_QUESTS
               : id == "story" ? NotificationType::STORY_QUESTS
                               : NotificationType::NONE;
    }
    void UpdateAchievement(const std::string& id, double percent) override
    {
        reported += fmt::format("{} {} ", id, percent);
    }
    std::string reported;
};

} // namespace

TEST_F(MatchTest, AchievementsArriveWithBadges)
{
    Registered<IBadges, TestBadges> badges;
    Registered<IAchievements, TestAchievements> achievements;
    Push("achievementReceived", "{ items: [{ id: 'daily' }, { id: 'story' }, { id: 'unknown' }] }");
    EXPECT_EQ(badges.Of(NotificationType::QUESTS), "dailystory");
    EXPECT_EQ(badges.Of(NotificationType::DAILY_QUESTS), "daily");
    EXPECT_EQ(badges.Of(NotificationType::STORY_QUESTS), "story");
    EXPECT_NE(achievements.reported.find("daily 100 story 100 "), std::string::npos);
}
