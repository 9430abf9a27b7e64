/*
 * Works out the daily quests afresh from the rows of the achievements; the player stores just two
 * counters for a row, progress and claims, under the row's id. CountForQuests raises the progress
 * and pushes the outcome, while ClaimDailyQuest raises the claims and hands out the rewards. Both
 * use GoalOf to pick the daily rows and JudgeDailyQuest to compare counter and goal, so that list,
 * pushes and claims agree.
 */
#include "server/Quests.h"

#include "data/gamedata/Tables.h"
#include "server/Guilds.h"
#include "server/Rewards.h"
#include "server/World.h"

namespace Tzor::Server {

using Client::Gamedata::AchievementData;

namespace {

struct QuestGoal
{
    std::string condition;
    std::string cardType;
    int count = 0;

    template <class F> static void Fields(F& f)
    {
        f("type", &QuestGoal::cardType);
        f("count", &QuestGoal::count);
    }
};

// None for what is no daily quest.
std::optional<QuestGoal> GoalOf(const AchievementData& row)
{
    if (row.resetFreq != "daily" || row.conditions.size() != 1)
        return {};
    const auto& [condition, wanted] = *row.conditions.begin();
    // The wanted value is either a plain number, such as 3, or an object with a type of card and a
    // count. With a number cardType stays empty, which matches all types.
    QuestGoal goal = wanted.is_object() ? Json::Read<QuestGoal>(wanted) : QuestGoal{.count = Json::Read<int>(wanted)};
    goal.condition = condition;
    return goal;
}

Model::Achievement JudgeDailyQuest(const Account& player, const std::string& id, const QuestGoal& goal)
{
    const auto today = [&](const std::map<std::string, DailyCount>& counts) {
        return counts.contains(id) ? counts.at(id).Today() : 0;
    };
    // The progress is capped for display: 7 of 5 is shown as 5 of 5.
    const int progress = today(player.questProgress);
    return {id, progress >= goal.count, std::min(progress, goal.count), goal.count, today(player.questClaims) > 0};
}

} // namespace

Model::Quest ListDailyQuests(const World& world, const Account& player)
{
    constexpr int64_t SECONDS_A_DAY = 86400;
    // The next midnight by UTC. At 90000 seconds the division gives day 1, so the quests expire at
    // 2 * 86400 = 172800.
    Model::Quest log{.expiresAt = (static_cast<int64_t>(Engine::Clock::Instance().UtcTime()) / SECONDS_A_DAY + 1) *
                                  SECONDS_A_DAY};
    for (const AchievementData& row : world.content.Gamedata().achievements.items)
        if (const auto goal = GoalOf(row))
            log.achievements.push_back(JudgeDailyQuest(player, row.id, *goal));
    return log;
}

void CountForQuests(World& world, Account& player, std::string_view condition, std::string_view cardType)
{
    for (const AchievementData& row : world.content.Gamedata().achievements.items) {
        const auto goal = GoalOf(row);
        // A completed quest is skipped, so its counter stops at the goal.
        if (!goal || goal->condition != condition || (!goal->cardType.empty() && goal->cardType != cardType) ||
            JudgeDailyQuest(player, row.id, *goal).completed)
            continue;
        player.questProgress[row.id].Add();
        world.sockets.Push(player.id, "achievementUpdate",
                           Model::AchievementsQuestsResponse{.quests = {ListDailyQuests(world, player)}});
        // Judged again after the count. As completed quests were skipped above, this is true just
        // for the step that reaches the goal, and the player is told once.
        if (JudgeDailyQuest(player, row.id, *goal).completed)
            world.sockets.Push(player.id, "achievementReceived", Client::AchievementsWrapper{{{row.id}}});
    }
}

std::vector<Model::ProductDrop> GiveQuestRewards(World& world, Account& player, const AchievementData& row)
{
    auto drops = GiveProduct(player, world.content, fmt::format("{}_{}", row.productReward, player.stat->league));
    for (const auto& reward : row.rewards)
        drops.push_back(Give(player, world.content.Gamedata(), reward.key,
                             RaiseQuestReward(world, player, reward.key, GetValue(reward))));
    return drops;
}

std::optional<std::vector<Model::ProductDrop>> ClaimDailyQuest(World& world, Account& player, const std::string& id)
{
    const AchievementData* row = FindByPK(world.content.Gamedata().achievements, id);
    const auto goal = row ? GoalOf(*row) : std::nullopt;
    if (!goal)
        return {};
    if (const auto state = JudgeDailyQuest(player, id, *goal); !state.completed || state.claimed)
        return {};
    // The claim is on record before anything is given; a second request today then finds the quest
    // claimed and gets none.
    player.questClaims[id].Add();
    return GiveQuestRewards(world, player, *row);
}

} // namespace Tzor::Server
