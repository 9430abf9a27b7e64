#pragma once
// The player's daily quests: the rows of the achievements that reset daily. All count at once, from midnight by UTC.
// Their achievements: the rows that never reset, which are measured on their account. And their guild's quest.

#include "model/player/Achievement.h"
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

// Includes the day's quest log.
Model::AchievementsQuestsResponse ListAchievements(const World& world, const Account& player);

// The ids of the achievements that they have completed. The second takes an earlier list, brings it up to date, and
// pushes those that have come since.
std::vector<std::string> ListReached(const World& world, const Account& player);
void AnnounceReached(World& world, const Account& player, std::vector<std::string>& known);

void PushQuests(World& world, const Account& player); // the day's log

// Adds to all daily quests with this condition; for plays, the card's type counts too. Pushes changed quests.
void CountForQuests(World& world, Account& player, QuestCondition condition, int amount = 1,
                    std::string_view cardType = {});

// The guild's weekly quest: null if the game has none; and its state for one member, since each claims on their own.
const Client::Gamedata::AchievementData* FindGuildQuest(const World& world);
Model::Achievement JudgeGuildQuest(const World& world, const GuildRecord& record, const Account& player,
                                   const Client::Gamedata::AchievementData& quest);
void CountForGuildQuest(World& world, const Account& player, int towers); // tells all members once it is completed

// Gives the rewards of any quest: its chest for the player's league, and its items with the perks of their guild.
std::vector<Model::ProductDrop> GiveQuestRewards(World& world, Account& player,
                                                 const Client::Gamedata::AchievementData& row);

// Gives the rewards of a daily quest or achievement. Nothing if it isn't completed, or has been claimed already.
std::optional<std::vector<Model::ProductDrop>> ClaimQuest(World& world, Account& player, const std::string& id);

} // namespace Tzor::Server
