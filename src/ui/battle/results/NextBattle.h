#pragma once
// Goes from the end of a battle straight to another one, without the menu in between.

#include "model/match/KrelData.h"

namespace Krel::UI {

// Ends the current battle and loads the battle of the record. `picture` is the loading screen's; if it is empty,
// LoadingScreenManager chooses one.
void StartNextBattle(Tzor::Client::Model::KrelData record, std::string picture = {});

// Starts the current replay from its beginning. False if there is none.
bool WatchBattleAgain();

} // namespace Krel::UI
