#pragma once
// Which decks may be kept and played.

#include "model/gamedata/GamedataWrapper.h"
#include "server/records/Account.h"

namespace Tzor::Server {

inline constexpr char KING_TOWER[] = "card_tower_king"; // is in every battle, though players don't see its card

// A deck is playable if the player owns its cards, none comes twice, and each is in a slot for its kind.
bool IsPlayable(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const Model::UserDeck& deck);

} // namespace Tzor::Server
