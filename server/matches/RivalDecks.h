#pragma once
// The cards with which the bot plays against somebody for whom there is no other opponent.

#include "model/gamedata/GamedataWrapper.h"
#include "model/player/Card.h"

#include <string>
#include <vector>

namespace Tzor::Server {

struct Account;

// The deck of the player's next lesson, or else any of the ready-made decks of their league. One comes again only after
// two thirds of them have been met. Null if there is none.
const Client::Gamedata::PvpDecksData* DrawRivalDeck(const Client::Gamedata::GamedataWrapper& gamedata,
                                                    const Account& player);

// The cards at levels that grow with the trophies, as an inhabitant's do. Some rivals are ahead with their cards, and
// others behind.
Client::Model::UserCards DealRivalCards(const Client::Gamedata::GamedataWrapper& gamedata,
                                        const std::vector<std::string>& cardIds, int trophies);

} // namespace Tzor::Server
