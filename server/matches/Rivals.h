#pragma once
// Whose name the bot bears against somebody for whom there is no other opponent, and which cards it plays.

#include "model/gamedata/GamedataWrapper.h"
#include "model/player/Card.h"

#include <string>
#include <vector>

namespace Tzor::Server {

struct Account;
struct World;

// The sample player as whom the bot plays against this player: somebody with about as many trophies, whom they haven't
// fought lately, and of another guild than their last few rivals. Null in a world without sample players.
const Account* FindRival(const World& world, const Account& player);

// The deck of the player's next lesson, or else any of the ready-made decks of their league. A deck comes again only
// after two thirds of them have been met. Null if there is none.
const Client::Gamedata::PvpDecksData* DrawRivalDeck(const Client::Gamedata::GamedataWrapper& gamedata,
                                                    const Account& player);

// Gives the cards levels that grow with the trophies, as a sample player's do. Chance makes them a little higher or
// lower.
Client::Model::UserCards DealRivalCards(const Client::Gamedata::GamedataWrapper& gamedata,
                                        const std::vector<std::string>& cardIds, int trophies);

} // namespace Tzor::Server
