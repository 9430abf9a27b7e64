#pragma once
// The two ways into a match right after the login, for the client with a screen and the one without.

#include "model/match/KrelData.h"
#include "net/match/MatchSearch.h"

namespace Krel {

// Calls back with the record for rejoining the player's running match, or with none if there is no such match, the game
// data doesn't allow it, or the request fails.
void FindRunningMatch(std::function<void(const std::optional<Tzor::Client::Model::KrelData>&)> callback);

// Searches for a match, to be fought with the selected deck.
void RequestMatch(Tzor::Client::MatchSearch::MatchAnswer callback);

} // namespace Krel
