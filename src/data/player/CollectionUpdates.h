#pragma once
// Reads the records of cards and decks, and takes over updates from replies. Updates change the held objects in place,
// since screens show them.

#include "data/gamedata/Gamedata.h"
#include "model/player/Card.h"
#include "model/player/Deck.h"

#include <map>
#include <string>
#include <string_view>

namespace Tzor::Client::Model {

std::shared_ptr<UserCard> AtLevel(const UserCard& card, int level); // a copy of the card that shows this level

std::shared_ptr<UserCard> FindCard(const Card& collection, std::string_view id); // null if there is none

// Takes over an update of the collection: cards that the update lacks are dropped, new ones get a badge.
void CopyCard(Card& held, const Card& update);
// Adds won duplicates; cards that the player didn't own are added at level 1 with a badge.
void UpdateCardAmounts(Card& held, const std::map<std::string, int>& amounts);

void CopyDeck(Deck& held, const Deck& update);

} // namespace Tzor::Client::Model
