#pragma once
// What comes out of chests, and the page that tells players the odds. Both use the same table of odds.

#include "model/store/ChestData.h"
#include "server/rules/Rewards.h"

namespace Tzor::Server {

// The cards of a rarity that chests and the card shop offer in a league.
std::vector<std::string> CardsOnOffer(const Client::Gamedata::GamedataWrapper& gamedata, int rarity, int league);

// Gives the player gold and cards as the chest promises. Cards without a promised rarity only have rarities that the
// player's league already offers.
std::vector<Model::ProductDrop> OpenChest(Account& account, const Client::Gamedata::GamedataWrapper& gamedata,
                                          const Model::ChestData& chest, Told told);

// The odds as an HTML page. `textTable` is the game's table of texts in the page's language, as JSON.
std::string MakeOddsPage(const std::string& textTable);

} // namespace Tzor::Server
