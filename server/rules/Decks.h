#pragma once
// Which decks may be kept and played.

#include "model/gamedata/GamedataWrapper.h"
#include "server/records/Account.h"

namespace Tzor::Server {

inline constexpr int DECKS = 3;                         // of each player
inline constexpr char KING_TOWER[] = "card_tower_king"; // is in every battle, though players don't see its card

// A deck is playable if the player owns its cards, none comes twice, and each is in a slot for its kind. It has 8
// cards, or all of the player's if these are fewer: in a smaller deck, a played card would be back in hand too soon.
bool IsPlayable(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const Model::UserDeck& deck);

// A playable deck of the wanted cards. Those that can't be in it are left out, and others of the player's take the free
// places.
Model::UserDeck MakeDeck(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata,
                         const Model::UserDeck& wanted);

} // namespace Tzor::Server
