#include "net/services/AchievementService.h"

#include "../match/MatchTest.h"
#include "TestBadges.h"
#include "net/neighbours/IAchievements.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IQuests.h"

using namespace Tzor::Client;
using Tzor::Events::NotificationType;

namespace {

struct TestAchievements : IAchievements
{
    // Any id but these two gets NONE, which is why "unknown" appears in no badge below.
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

// The claim test adds "answer " to the same string from its callback, which shows whether the
// cards were updated before or after the caller was told.
struct TestCards : ICards
{
    void StorePreviousCardIds() override { calls += "remember "; }
    void UpdateCardAmounts(const std::map<std::string, int>& amounts) override
    {
        for (const auto& [id, amount] : amounts)
            calls += fmt::format("{} {} ", amount, id);
    }
    std::string calls;
};

struct TestQuests : IQuests
{
    void UpdateActiveQuest(const Model::Quest& quest, bool isGuild) override
    {
        // The expiry identifies the quest: e_at 6 in a guild's log becomes "guild 6 ".
        active += fmt::format("{}{} ", isGuild ? "guild " : "", quest.expiresAt);
    }
    std::string active;
};

} // namespace

TEST_F(ClientFixture, ClaimsBringTheirDropsAndTheNextQuest)
{
    LogIn();
    client.Session().stat->guildId = "mine";
    Registered<ICards, TestCards> cards;
    Registered<IQuests, TestQuests> quests;
    const auto claim = [&](bool isGuild) {
        bool answered = false;
        client.Get<AchievementService>().ClaimAchievement("a", isGuild, [&](const auto&, const auto&) {
            cards.calls += "answer ";
            answered = true;
        });
        EXPECT_TRUE(Await([&] { return answered; }));
        // The quests come last in this text whenever they were updated, so it proves an order only
        // between the card calls and the answer.
        return std::exchange(cards.calls, {}) + std::exchange(quests.active, {});
    };
    Answer("/achievements/claim", R"({"result":{"achievements":{"quests":[{"e_at":5}]}}})");
    EXPECT_EQ(claim(false), "remember answer 5 ");
    Answer("/achievements/guild", R"({"result":{"quests":[{"e_at":6}]}})");
    // The three claims get these replies in turn. The error leads to no fetch. The empty quest
    // list and the empty document don't name a next quest, so the client fetches the guild's log
    // and finds quest 6.
    Answer("/achievements/guild-claim", ErrorReply(400), {R"({"result":{"achievements":{"quests":[]}}})", "{}"});
    for (const char* fetched : {"", "guild 6 ", "guild 6 "}) // the log, if the claim succeeds without bringing it
        EXPECT_EQ(claim(true), fmt::format("remember answer {}", fetched));
    // The two knight drops are added up, 2 + 3 = 5, and the drop without a key doesn't reach the
    // cards. Of the two quests only the first, 7, becomes active, and it comes from the claim
    // instead of the log.
    Answer("/achievements/guild-claim", R"({"result":{
        "rewards":{"drops":[{"type":24,"key":"knight","value":2},{"type":6,"value":9},{"type":24,"key":"knight","value":3}]},
        "achievements":{"quests":[{"e_at":7},{"e_at":8}]}}})");
    EXPECT_EQ(claim(true), "remember 5 knight answer guild 7 ");
    EXPECT_EQ(LastRequest("/achievements/guild-claim").body(), R"({"a_id":"a"})");

    bool answered = false;
    client.Get<AchievementService>().GetAchievements(true, [&](const auto&, const auto&) { answered = true; });
    ASSERT_TRUE(Await([&] { return answered; }));
    EXPECT_EQ(LastRequest("/achievements/guild").target(), "/achievements/guild?guildId=mine");
}

TEST_F(MatchTest, AchievementsHaveBadgesUntilTheyAreClaimed)
{
    Registered<IBadges, TestBadges> badges;
    Registered<IAchievements, TestAchievements> achievements;
    Push("achievementReceived", "{ items: [{ id: 'daily' }, { id: 'story' }, { id: 'unknown' }] }");
    EXPECT_EQ(badges.Of(NotificationType::QUESTS), "dailystory");
    EXPECT_EQ(badges.Of(NotificationType::DAILY_QUESTS), "daily");
    EXPECT_EQ(badges.Of(NotificationType::STORY_QUESTS), "story");
    // Searches for a part only, so what else is reported stays open.
    EXPECT_NE(achievements.reported.find("daily 100 story 100 "), std::string::npos);

    // After an update, only the first quest that isn't claimed has a badge.
    const auto update = [&](bool isClaimed) {
        // The bool is formatted as true or false, which the peer reads as a literal. While daily
        // is unclaimed, story loses the badge it got above; once daily is claimed, the badge
        // passes to story.
        Push("achievementUpdate", fmt::format("{{ quests: [{{ items: [{{ id: 'daily', completed: true, claimed: {} }}, "
                                              "{{ id: 'story', completed: true }}] }}] }}",
                                              isClaimed));
        return badges.Of(NotificationType::QUESTS);
    };
    EXPECT_EQ(update(false), "daily");
    EXPECT_EQ(update(true), "story");
    EXPECT_EQ(badges.Of(NotificationType::DAILY_QUESTS), "");
}
