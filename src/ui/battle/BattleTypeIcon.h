#pragma once
// Shows the picture of a battle's kind, in its intro and in lists of past battles.

#include "canvas/Image.h"
#include "model/gamedata/Leagues.h"

namespace Krel::UI {

// The tournament may be null, and so may either image. Only a tournament's picture has a background.
void ShowBattleTypeIcon(const Tzor::Client::Gamedata::TournamentData* tournament, bool isFriendly,
                        const Engine::Handle<Engine::Image>& icon, const Engine::Handle<Engine::Image>& background);

} // namespace Krel::UI
