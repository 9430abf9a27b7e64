#pragma once
// Gives players what they have won, bought or been sent, and takes what they pay.

#include "model/gamedata/GamedataWrapper.h"
#include "model/store/ProductDrop.h"
#include "server/ContentNetwork.h"
#include "server/records/Account.h"

#include <string>
#include <vector>

namespace Tzor::Server {

// How new cards and recipes get into the client's copy of the player's records.
enum class Told
{
    BY_CLIENT, // the client adds the drops that the reply names
    BY_SERVER, // the server sends the changed records
};

// Gives an item or a card by its key; an unknown key or an amount below 1 gives nothing. Returns the drop.
Model::ProductDrop Give(Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const std::string& key,
                        int quantity, Told told = Told::BY_CLIENT);

// Takes the price from the player. False, and nothing is taken, if they can't afford it.
bool Pay(Account& account, Client::Consumables::Types currency, int price);
bool Take(Account& account, std::string_view item, int quantity);

// Whether the player has at least this many of the gem, recipe or potion.
bool Owns(const Account& account, std::string_view item, int quantity);
void AddGem(Account& account, const std::string& gem, int quantity);

// The inventory's timers are called tokens. Setting one replaces the token with the same id.
void SetToken(Account& account, const Model::InventoryToken& token);
void RemoveToken(Account& account, const std::string& id);

// Gives what a product holds: its items, or what is drawn from it if it is a chest. An unknown product holds nothing.
std::vector<Model::ProductDrop> GiveProduct(Account& account, const ContentNetwork& content, const std::string& id,
                                            Told told = Told::BY_CLIENT);

// Adds experience, and gives the rewards of each level that the player reaches.
void GainExperience(Account& account, const Client::Gamedata::GamedataWrapper& gamedata, int xp);

// Victories bring gold until the day's limit, which the game data sets. NextBattleReward returns what the next
// victory brings, BattleRewardsLeft how many more victories will bring gold.
int NextBattleReward(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata);
int BattleRewardsLeft(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata);

// Gives the towers and abilities of all leagues that the player has ever reached. Other cards come from chests.
void GiveLeagueCards(Account& account, const Client::Gamedata::GamedataWrapper& gamedata);

// How many more copies of a card the player can keep (data/gamedata/CardLevels.h). Copies beyond that are given as
// gold.
int RoomForCopies(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const std::string& cardId);

// Null if the player doesn't own the card.
Model::UserCard* FindCard(const Account& account, std::string_view id);

} // namespace Tzor::Server
