#pragma once
// What a side can play. Hands are drawn by the match's seed, so the server knows them without asking: a card that was
// played comes back after those that were waiting. A play that its player couldn't pay when its tick came hasn't taken
// place, and its card is still in hand; that also happens to honest players, who may drop a card before its mana is
// there.

#include "server/ContentNetwork.h"
#include "server/matches/Match.h"

namespace Tzor::Server {

// Whether the side can hold the card, or its ability can have charged, when this play would run. Plays may arrive in
// another order than that of their ticks, so those that are known to run later must stay possible as well. In doubt
// true: no honest player may lose a play.
bool IsInHand(const ContentNetwork& content, const Match& match, const MatchSide& side,
              const Simulation::UseCardAISystemCommand& play);

} // namespace Tzor::Server
