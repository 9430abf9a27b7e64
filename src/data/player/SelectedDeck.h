#pragma once
// The deck that the player fights with: its id, and its cards as a request for a match. Needs CardManager.

#include "model/match/MatchFound.h"

namespace Krel {

int SelectedDeckId(); // 0 if the player has no deck
Tzor::Client::Model::MatchRequest MatchRequestForSelectedDeck();

} // namespace Krel
