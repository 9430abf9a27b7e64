#pragma once
// The deck that the player fights with, as requests name it. Needs CardManager.

#include "model/match/MatchFound.h"

namespace Krel {

int SelectedDeckId(); // 0 if the player has no deck
Tzor::Client::Model::MatchRequest MatchRequestForSelectedDeck();

} // namespace Krel
