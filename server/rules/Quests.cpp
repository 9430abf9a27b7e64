#include "server/rules/Quests.h"

#include "data/gamedata/TableLookup.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/Guilds.h"
#include "server/rules/Mailbox.h"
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

// Whether the player completed the quest on an earlier day without claiming its rewards.
bool IsLeftBehind(const Account& player, const std::string& id, const QuestGoal& goal)
{
    const auto progress = Json::ValueOr(player.questProgress, id);
    return progress.day != CurrentDay() && progress.count >= goal.count &&
           Json::ValueOr(player.questClaims, id).day != progress.day;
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

// The chest and the items that any quest brings to this player, as the contents of a letter.
Model::Gift RewardsOf(const World& world, const Account& player, const AchievementData& row)
{
    Model::Gift rewards{.productId = fmt::format("{}_{}", row.productReward, player.stat->league)};
    for (const auto& item : row.rewards)
        rewards.items.push_back({item.key, RaiseQuestReward(world, player, item.key, GetValue(item))});
    return rewards;
}

void MailRewards(World& world, Account& player, const AchievementData& row, int64_t endOfQuest)
{
    Model::Gift letter = RewardsOf(world, player, row);
    letter.id = row.id;
    letter.subject = "ID_QUEST_GIFT_SUBJECT";
    letter.from = "ID_GIFT_FROM";
    letter.message = row.type == AchievementType::GUILD ? "ID_QUEST_GIFT_GUILD" : "ID_QUEST_GIFT";
    letter.timeStamp = endOfQuest;
    SendMail(world, player, std::move(letter));
}

// If the player left the quest behind, mails its rewards. To be called before anything is counted for a new day.
void SettleDailyQuest(World& world, const Account& known, const AchievementData& row, const QuestGoal& goal)
{
    if (!IsLeftBehind(known, row.id, goal))
        return;
    Account& player = *world.accounts.Change(known.id);
    const int64_t day = player.questProgress[row.id].day;
    player.questClaims[row.id] = {day, 1};
    MailRewards(world, player, row, (day + 1) * SECONDS_IN_DAY);
}

// Mails the rewards of a week's quest to all members who could have claimed them, which are those who have played in
// that week.
void EndGuildQuest(World& world, GuildRecord& record, const AchievementData& quest, int64_t week)
{
    const auto isLeftBehind = [&](const Account& player, const GuildMember& member) {
        const auto state = JudgeGuildQuest(world, record, player, quest, week);
        const bool hasPlayed = player.user->lastLogin >= StartOfWeek(week) || member.questScore.In(week) > 0;
        return state.completed && !state.claimed && hasPlayed && player.sampleWinsPerWeek == 0;
    };
    int letters = 0;
    for (const auto& [id, member] : record.members)
        if (isLeftBehind(*world.accounts.Find(id), member)) {
            Account& player = *world.accounts.Change(id);
            player.guildQuestClaims = {week, 1};
            MailRewards(world, player, quest, StartOfWeek(week + 1));
            ++letters;
        }
    if (letters > 0)
        CountGuildClaims(world, record, quest, week, letters);
}

// Ends the guild's latest quest if its week is over. To be called before anything is counted for a new week.
void SettleGuildQuest(World& world, const GuildRecord& known, const AchievementData& quest)
{
    if (known.questWeek == CurrentWeek())
        return;
    GuildRecord& record = *world.guilds.Change(*known.guild.id);
    // In an older record, whose week isn't known, the claims may already be those of the current quest.
    if (const int64_t week = std::exchange(record.questWeek, CurrentWeek()); week > 0)
        EndGuildQuest(world, record, quest, week);
}

} // namespace

void PushQuests(World& world, const Account& player)
{
    world.sockets.PushLatest(player.id, "achievementUpdate", [&world, id = player.id] {
        return Model::AchievementsQuestsResponse{.quests = {ListQuests(world, *world.accounts.Find(id))}};
    });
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
    world.sockets.Push(player.id, "achievementReceived", reached, Receipt::WANTED);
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
        SettleDailyQuest(world, player, row, *goal);
        player.questProgress[row.id].Add(amount);
        if (JudgeDailyQuest(player, row.id, *goal).completed)
            world.sockets.Push(player.id, "achievementReceived", Client::AchievementsWrapper{{{row.id}}},
                               Receipt::WANTED);
        PushQuests(world, player); // tells the client which quests can be claimed
    }
}

const AchievementData* FindGuildQuest(const World& world)
{
    return FindFirst(world.content.Gamedata().achievements,
                     [](const auto& row) { return GuildGoalOf(row).has_value(); });
}

Model::Achievement JudgeGuildQuest(const World& world, const GuildRecord& record, const Account& player,
                                   const AchievementData& quest, int64_t week)
{
    const int total = GuildGoalOf(quest)->count;
    int progress = record.questScoreOfLeavers.In(week);
    for (const auto& [id, member] : record.members)
        progress += DeedsInWeek(world, id, member, week).towers;
    return {.id = quest.id,
            .completed = progress >= total,
            .progress = std::min(progress, total),
            .total = total,
            .claimed = player.guildQuestClaims.In(week) > 0};
}

void CountForGuildQuest(World& world, const Account& player, int towers)
{
    GuildRecord* record = FindGuild(world, player);
    const AchievementData* quest = FindGuildQuest(world);
    if (!record || !quest)
        return;
    SettleGuildQuest(world, *record, *quest);
    const bool wasCompleted = JudgeGuildQuest(world, *record, player, *quest).completed;
    record->members[player.id].questScore.Add(towers);
    if (!wasCompleted && JudgeGuildQuest(world, *record, player, *quest).completed)
        TellMembers(world, *record, "achievementReceived", Json::Write(Client::AchievementsWrapper{{{quest->id}}}));
}

void CountGuildClaims(World& world, GuildRecord& record, const AchievementData& quest, int64_t week, int claims)
{
    if (record.questClaims.In(week) == 0)
        GainGuildExperience(world, record, quest.guildXp);
    record.questClaims = {week, record.questClaims.In(week) + claims};
}

std::vector<Model::ProductDrop> GiveQuestRewards(World& world, Account& player, const AchievementData& row)
{
    const Model::Gift rewards = RewardsOf(world, player, row);
    auto drops = GiveProduct(player, world.content, rewards.productId);
    for (const Model::GiftItem& item : rewards.items)
        drops.push_back(Give(player, world.content.Gamedata(), item.key, item.quantity));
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

void CatchUpWithQuests(World& world)
{
    for (const AchievementData& row : world.content.Gamedata().achievements.items)
        if (const auto goal = DailyGoalOf(row))
            for (const auto& [id, player] : world.accounts.All())
                SettleDailyQuest(world, player, row, *goal);
    if (const AchievementData* quest = FindGuildQuest(world))
        for (const auto& [id, record] : world.guilds.All())
            SettleGuildQuest(world, record, *quest);
}

} // namespace Tzor::Server
