#include "server/rules/Quests.h"

#include "data/gamedata/Tables.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/Guilds.h"
#include "server/rules/Rewards.h"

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
    QuestGoal goal = wanted.is_object() ? Json::Read<QuestGoal>(wanted) : QuestGoal{.count = Json::Read<int>(wanted)};
    goal.condition = condition;
    return goal;
}

Model::Achievement JudgeDailyQuest(const Account& player, const std::string& id, const QuestGoal& goal)
{
    const auto today = [&](const std::map<std::string, DailyCount>& counts) {
        return counts.contains(id) ? counts.at(id).Today() : 0;
    };
    const int progress = today(player.questProgress);
    return {id, progress >= goal.count, std::min(progress, goal.count), goal.count, today(player.questClaims) > 0};
}

Model::Quest ListDailyQuests(const World& world, const Account& player)
{
    Model::Quest log{.expiresAt = EndOfToday()};
    for (const AchievementData& row : world.content.Gamedata().achievements.items)
        if (const auto goal = GoalOf(row))
            log.achievements.push_back(JudgeDailyQuest(player, row.id, *goal));
    return log;
}

void PushDailyQuests(World& world, const Account& player)
{
    world.sockets.Push(player.id, "achievementUpdate",
                       Model::AchievementsQuestsResponse{.quests = {ListDailyQuests(world, player)}});
}

// How far the player is with what the condition asks for; none if nobody counts it.
std::optional<int> Measure(const Account& player, std::string_view condition)
{
    if (condition == "wins")
        return player.stat->totalWins;
    if (condition == "guild")
        return !player.stat->guildId.empty();
    if (condition == "league")
        return player.stat->highestLeague;
    if (condition != "upgrades")
        return {};
    int upgrades = 0;
    for (const auto& card : player.cards->userCards)
        upgrades += card->level - 1;
    return upgrades;
}

// The player's progress in an achievement. None for one that is reset regularly, or whose condition isn't counted.
std::optional<Model::Achievement> JudgeAchievement(const Account& player, const AchievementData& row)
{
    if (!row.resetFreq.empty() || row.conditions.size() != 1 || !row.conditions.begin()->second.is_number())
        return {};
    const auto& [condition, wanted] = *row.conditions.begin();
    const auto progress = Measure(player, condition);
    if (!progress)
        return {};
    const int total = wanted.to_number<int>();
    return Model::Achievement{.id = row.id,
                              .completed = *progress >= total,
                              .progress = std::min(*progress, total),
                              .total = total,
                              .claimed = std::ranges::find(player.claimedAchievements, row.id) !=
                                         player.claimedAchievements.end()};
}

} // namespace

Model::AchievementsQuestsResponse ListAchievements(const World& world, const Account& player)
{
    Model::AchievementsQuestsResponse response{.quests = {ListDailyQuests(world, player)}};
    for (const AchievementData& row : world.content.Gamedata().achievements.items)
        if (const auto achievement = JudgeAchievement(player, row))
            response.achievements.push_back(*achievement);
    return response;
}

std::vector<std::string> ListReached(const World& world, const Account& player)
{
    std::vector<std::string> ids;
    for (const AchievementData& row : world.content.Gamedata().achievements.items)
        if (const auto achievement = JudgeAchievement(player, row); achievement && achievement->completed)
            ids.push_back(row.id);
    return ids;
}

void AnnounceReached(World& world, const Account& player, const std::vector<std::string>& before)
{
    Client::AchievementsWrapper reached;
    for (const std::string& id : ListReached(world, player))
        if (std::ranges::find(before, id) == before.end())
            reached.items.push_back({id});
    if (!reached.items.empty())
        world.sockets.Push(player.id, "achievementReceived", reached);
}

void CountForQuests(World& world, Account& player, std::string_view condition, std::string_view cardType)
{
    for (const AchievementData& row : world.content.Gamedata().achievements.items) {
        const auto goal = GoalOf(row);
        if (!goal || goal->condition != condition || (!goal->cardType.empty() && goal->cardType != cardType) ||
            JudgeDailyQuest(player, row.id, *goal).completed)
            continue;
        player.questProgress[row.id].Add();
        PushDailyQuests(world, player);
        if (JudgeDailyQuest(player, row.id, *goal).completed)
            world.sockets.Push(player.id, "achievementReceived", Client::AchievementsWrapper{{{row.id}}});
    }
}

const AchievementData* FindGuildQuest(const World& world)
{
    for (const auto& row : world.content.Gamedata().achievements.items)
        if (const auto towers = row.conditions.find("towers"); row.type == Client::Gamedata::AchievementType::GUILD &&
                                                               towers != row.conditions.end() &&
                                                               towers->second.is_number())
            return &row;
    return nullptr;
}

Model::Achievement JudgeGuildQuest(const GuildRecord& record, const Account& player, const AchievementData& quest)
{
    const int total = quest.conditions.at("towers").to_number<int>();
    int progress = 0;
    for (const auto& [id, member] : record.members)
        progress += member.questScore.ThisWeek();
    return {.id = quest.id,
            .completed = progress >= total,
            .progress = std::min(progress, total),
            .total = total,
            .claimed = player.guildQuestClaims.ThisWeek() > 0};
}

void CountForGuildQuest(World& world, const Account& player, int towers)
{
    GuildRecord* record = FindGuild(world, player);
    const AchievementData* quest = FindGuildQuest(world);
    if (!record || !quest)
        return;
    const bool wasCompleted = JudgeGuildQuest(*record, player, *quest).completed;
    record->members[player.id].questScore.Add(towers);
    if (!wasCompleted && JudgeGuildQuest(*record, player, *quest).completed)
        TellMembers(world, *record, "achievementReceived", Json::Write(Client::AchievementsWrapper{{{quest->id}}}));
}

std::vector<Model::ProductDrop> GiveQuestRewards(World& world, Account& player, const AchievementData& row)
{
    auto drops = GiveProduct(player, world.content, fmt::format("{}_{}", row.productReward, player.stat->league));
    for (const auto& reward : row.rewards)
        drops.push_back(Give(player, world.content.Gamedata(), reward.key,
                             RaiseQuestReward(world, player, reward.key, GetValue(reward))));
    return drops;
}

std::optional<std::vector<Model::ProductDrop>> ClaimQuest(World& world, Account& player, const std::string& id)
{
    const AchievementData* row = FindByPK(world.content.Gamedata().achievements, id);
    if (!row)
        return {};
    const auto daily = GoalOf(*row);
    const auto state = daily ? JudgeDailyQuest(player, id, *daily) : JudgeAchievement(player, *row);
    if (!state || !state->completed || state->claimed) {
        PushDailyQuests(world, player); // he may still be looking at yesterday's
        return {};
    }
    daily ? player.questClaims[id].Add() : player.claimedAchievements.push_back(id);
    return GiveQuestRewards(world, player, *row);
}

} // namespace Tzor::Server
