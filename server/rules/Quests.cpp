#include "server/rules/Quests.h"

#include "data/gamedata/TableLookup.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/Guilds.h"
#include "server/rules/Rewards.h"

namespace Tzor::Server {

using Client::Gamedata::AchievementData;
using Client::Gamedata::AchievementType;

namespace {

int CountUpgrades(const Account& player)
{
    int upgrades = 0;
    for (const auto& card : player.cards->userCards)
        upgrades += card->level - 1;
    return upgrades;
}

// What quests and achievements can ask for, with its name in the game data.
struct ConditionRow
{
    QuestCondition condition;
    std::string_view name;
    int (*measure)(const Account& player); // the count for achievements; null if accounts keep no such count
    bool isCountedDaily;                   // whether daily quests can ask for it
};
constexpr ConditionRow CONDITIONS[] = {
    {QuestCondition::WINS, "wins", [](const Account& player) { return player.stat->totalWins; }, true},
    {QuestCondition::GUILD, "guild", [](const Account& player) { return int(!player.stat->guildId.empty()); }, false},
    {QuestCondition::LEAGUE, "league", [](const Account& player) { return player.stat->highestLeague; }, false},
    {QuestCondition::UPGRADES, "upgrades", CountUpgrades, false},
    {QuestCondition::DONATIONS, "donations", nullptr, true},
    {QuestCondition::CARDS_PLAYED, "cards_played", nullptr, true},
    {QuestCondition::TOWERS, "towers", nullptr, false}, // only guild quests ask for it
};

struct QuestGoal
{
    const ConditionRow* condition = nullptr;
    std::string cardType;
    int count = 0;

    template <class F> static void Fields(F& f)
    {
        f("type", &QuestGoal::cardType);
        f("count", &QuestGoal::count);
    }
};

// What a quest or achievement asks for; none if the server can't count it.
std::optional<QuestGoal> GoalOf(const AchievementData& row)
{
    if (row.conditions.size() != 1)
        return {};
    const auto& [name, wanted] = *row.conditions.begin();
    const auto known = std::ranges::find(CONDITIONS, name, &ConditionRow::name);
    if (known == std::end(CONDITIONS))
        return {};
    QuestGoal goal = wanted.is_object() ? Json::Read<QuestGoal>(wanted) : QuestGoal{.count = Json::Read<int>(wanted)};
    goal.condition = known;
    return goal;
}

std::optional<QuestGoal> DailyGoalOf(const AchievementData& row)
{
    const auto goal = row.resetFreq == AchievementData::DAILY ? GoalOf(row) : std::nullopt;
    return goal && goal->condition->isCountedDaily ? goal : std::nullopt;
}

std::optional<QuestGoal> GuildGoalOf(const AchievementData& row)
{
    const auto goal = row.type == AchievementType::GUILD ? GoalOf(row) : std::nullopt;
    return goal && goal->condition->condition == QuestCondition::TOWERS ? goal : std::nullopt;
}

Model::Achievement JudgeDailyQuest(const Account& player, const std::string& id, const QuestGoal& goal)
{
    const auto today = [&](const std::map<std::string, DailyCount>& counts) {
        return counts.contains(id) ? counts.at(id).Today() : 0;
    };
    const int progress = today(player.questProgress);
    return {id, progress >= goal.count, std::min(progress, goal.count), goal.count, today(player.questClaims) > 0};
}

// The player's progress in an achievement; none if the row is a quest that is reset regularly, or can't be measured.
std::optional<Model::Achievement> JudgeAchievement(const Account& player, const AchievementData& row)
{
    const auto goal = row.resetFreq.empty() ? GoalOf(row) : std::nullopt;
    if (!goal || !goal->condition->measure)
        return {};
    const int progress = goal->condition->measure(player);
    return Model::Achievement{.id = row.id,
                              .completed = progress >= goal->count,
                              .progress = std::min(progress, goal->count),
                              .total = goal->count,
                              .claimed = std::ranges::find(player.claimedAchievements, row.id) !=
                                         player.claimedAchievements.end()};
}

// Whether the player can do what the quest asks for. Cards can be given only to other members of the same guild.
bool IsPossible(const World& world, const Account& player, const QuestGoal& goal)
{
    const GuildRecord* guild = world.guilds.Find(player.stat->guildId);
    return goal.condition->condition != QuestCondition::DONATIONS || (guild && guild->members.size() > 1);
}

// The log that the player's quest widget shows: first the achievements that they have reached, then the day's quests.
// Claimed ones stay in the log, since that tells the client to remove their badges.
Model::Quest ListQuests(const World& world, const Account& player)
{
    Model::Quest log{.expiresAt = EndOfToday()};
    const auto& rows = world.content.Gamedata().achievements.items;
    for (const AchievementData& row : rows)
        if (const auto achievement = JudgeAchievement(player, row); achievement && achievement->completed)
            log.achievements.push_back(*achievement);
    for (const AchievementData& row : rows)
        if (const auto goal = DailyGoalOf(row)) {
            const auto quest = JudgeDailyQuest(player, row.id, *goal);
            if (quest.completed || IsPossible(world, player, *goal))
                log.achievements.push_back(quest);
        }
    return log;
}

} // namespace

void PushQuests(World& world, const Account& player)
{
    world.sockets.Push(player.id, "achievementUpdate",
                       Model::AchievementsQuestsResponse{.quests = {ListQuests(world, player)}});
}

Model::AchievementsQuestsResponse ListAchievements(const World& world, const Account& player)
{
    Model::AchievementsQuestsResponse response{.quests = {ListQuests(world, player)}};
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

void AnnounceReached(World& world, const Account& player, std::vector<std::string>& known)
{
    const auto before = std::exchange(known, ListReached(world, player));
    Client::AchievementsWrapper reached;
    for (const std::string& id : known)
        if (std::ranges::find(before, id) == before.end())
            reached.items.push_back({id});
    if (reached.items.empty())
        return;
    world.sockets.Push(player.id, "achievementReceived", reached);
    PushQuests(world, player);
}

bool CanBeCompleted(const AchievementData& row)
{
    const auto goal = GoalOf(row);
    const bool isMeasured = row.resetFreq.empty() && goal && goal->condition->measure;
    return isMeasured || DailyGoalOf(row) || GuildGoalOf(row);
}

void CountForQuests(World& world, Account& player, QuestCondition condition, int amount, std::string_view cardType)
{
    for (const AchievementData& row : world.content.Gamedata().achievements.items) {
        const auto goal = DailyGoalOf(row);
        if (!goal || goal->condition->condition != condition ||
            (!goal->cardType.empty() && goal->cardType != cardType) || JudgeDailyQuest(player, row.id, *goal).completed)
            continue;
        player.questProgress[row.id].Add(amount);
        if (JudgeDailyQuest(player, row.id, *goal).completed)
            world.sockets.Push(player.id, "achievementReceived", Client::AchievementsWrapper{{{row.id}}});
        PushQuests(world, player); // tells the client which quests can be claimed
    }
}

const AchievementData* FindGuildQuest(const World& world)
{
    return FindFirst(world.content.Gamedata().achievements,
                     [](const auto& row) { return GuildGoalOf(row).has_value(); });
}

Model::Achievement JudgeGuildQuest(const World& world, const GuildRecord& record, const Account& player,
                                   const AchievementData& quest)
{
    const int total = GuildGoalOf(quest)->count;
    int progress = record.questScoreOfLeavers.ThisWeek();
    for (const auto& [id, member] : record.members)
        progress += DeedsThisWeek(world, id, member).towers;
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
    const bool wasCompleted = JudgeGuildQuest(world, *record, player, *quest).completed;
    record->members[player.id].questScore.Add(towers);
    if (!wasCompleted && JudgeGuildQuest(world, *record, player, *quest).completed)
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
    const auto daily = DailyGoalOf(*row);
    const auto state = daily ? JudgeDailyQuest(player, id, *daily) : JudgeAchievement(player, *row);
    if (!state || !state->completed || state->claimed) {
        PushQuests(world, player); // the client may still show yesterday's quests
        return {};
    }
    if (daily)
        player.questClaims[id].Add();
    else
        player.claimedAchievements.push_back(id);
    return GiveQuestRewards(world, player, *row);
}

} // namespace Tzor::Server
