#pragma once
// Quests and achievements, which are rows of one table. Rows that reset daily are daily quests; all that the player can
// do are open at the same time, from midnight by UTC. Rows that never reset are achievements, measured on the player's
// account. One row is the weekly quest of guilds.

#include "model/player/Quest.h"
#include "server/records/Account.h"

namespace Tzor::Client::Gamedata {
struct AchievementData;
}

namespace Tzor::Server {

struct GuildRecord;
struct World;

enum class QuestCondition
{
    WINS,
    GUILD,
    LEAGUE,
    UPGRADES,
    DONATIONS,
    CARDS_PLAYED,
    TOWERS,
};

// False if the server doesn't count what the row asks for, so that no player could ever claim it.
bool CanBeCompleted(const Client::Gamedata::AchievementData& row);

// The player's achievements, with the day's quest log.
Model::AchievementsQuestsResponse ListAchievements(const World& world, const Account& player);

// The ids of the achievements that the player has completed. AnnounceReached brings an earlier list up to date, and
// pushes the new ones.
std::vector<std::string> ListReached(const World& world, const Account& player);
void AnnounceReached(World& world, const Account& player, std::vector<std::string>& known);

void PushQuests(World& world, const Account& player); // the day's quest log

// Adds `amount` to the progress of the daily quests with this condition, and pushes the day's quest log if any of them
// changes. Some quests count only cards of one type.
void CountForQuests(World& world, Account& player, QuestCondition condition, int amount = 1,
                    std::string_view cardType = {});

// FindGuildQuest returns the weekly quest of all guilds, or null if there is none. JudgeGuildQuest returns its state
// for one member, since each claims the reward for themselves.
const Client::Gamedata::AchievementData* FindGuildQuest(const World& world);
Model::Achievement JudgeGuildQuest(const World& world, const GuildRecord& record, const Account& player,
                                   const Client::Gamedata::AchievementData& quest, int64_t week = CurrentWeek());
void CountForGuildQuest(World& world, const Account& player, int towers); // tells all members when the goal is reached

// Notes that so many members have got their rewards for that week's quest. The week's first reward also brings the
// guild the quest's experience.
void CountGuildClaims(World& world, GuildRecord& record, const Client::Gamedata::AchievementData& quest, int64_t week,
                      int claims);

// Gives the rewards of any quest: its chest for the player's league, and its items, raised by the perks of the player's
// guild.
std::vector<Model::ProductDrop> GiveQuestRewards(World& world, Account& player,
                                                 const Client::Gamedata::AchievementData& row);

// Gives the rewards of a daily quest or achievement. Nothing if it isn't completed, or has already been claimed.
std::optional<std::vector<Model::ProductDrop>> ClaimQuest(World& world, Account& player, const std::string& id);

// Mails the rewards of all quests that were completed but not claimed before their day or week was over.
void CatchUpWithQuests(World& world);

} // namespace Tzor::Server
