#pragma once
// The picture of a battle's kind, in its intro and wherever a past one is listed.

#include "canvas/Image.h"
#include "model/gamedata/Leagues.h"

namespace Krel::UI {

// The tournament may be null; only its picture has a background. Either image may be missing.
void ShowBattleTypeIcon(const Tzor::Client::Gamedata::TournamentData* tournament, bool isFriendly,
                        const Engine::Handle<Engine::Image>& icon, const Engine::Handle<Engine::Image>& background);

} // namespace Krel::UI
