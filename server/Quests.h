#pragma once
// The player's daily quests: the rows of the achievements that reset daily. All count at once, from midnight by UTC.

#include "model/player/Achievement.h"
#include "server/Account.h"

namespace Tzor::Client::Gamedata {
struct AchievementData;
}

namespace Tzor::Server {

struct World;

Model::Quest ListDailyQuests(const World& world, const Account& player);

// One more of what a condition names: "wins", "donations", or "cards_played" with a type of card. Pushes what changes.
void CountForQuests(World& world, Account& player, std::string_view condition, std::string_view cardType = {});

// Of any quest: its chest for the player's league, and its items with the perks of his guild.
std::vector<Model::ProductDrop> GiveQuestRewards(World& world, Account& player,
                                                 const Client::Gamedata::AchievementData& row);

// None if this is no daily quest that is completed and still to be claimed.
std::optional<std::vector<Model::ProductDrop>> ClaimDailyQuest(World& world, Account& player, const std::string& id);

} // namespace Tzor::Server
