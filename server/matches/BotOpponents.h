#pragma once
// Chooses the bot's name and cards when a player finds no other opponent.

#include "model/gamedata/GamedataWrapper.h"
#include "model/player/Card.h"

#include <string>
#include <vector>

namespace Tzor::Server {

struct Account;
struct World;

// Picks the sample player whose name the bot takes. Prefers those who haven't fought the player lately, then those from
// other guilds than the last few opponents, then those with about as many trophies. Null without sample players.
const Account* FindRival(const World& world, const Account& player);

// The deck of the player's next lesson, or else any of the ready-made decks of their league. No deck comes again before
// the player has met two thirds of them. Null if there is none.
const Client::Gamedata::PvpDecksData* DrawRivalDeck(const Client::Gamedata::GamedataWrapper& gamedata,
                                                    const Account& player);

// Gives the cards levels that grow with the trophies, as a sample player's do. Chance makes them a little higher or
// lower.
Client::Model::UserCards DealRivalCards(const Client::Gamedata::GamedataWrapper& gamedata,
                                        const std::vector<std::string>& cardIds, int trophies);

} // namespace Tzor::Server
