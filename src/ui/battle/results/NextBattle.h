#pragma once
// From the end of one battle straight into another, past the menu.

#include "model/match/KrelData.h"

namespace Krel::UI {

// Ends the current battle and loads this one. The picture is one of LoadingScreenManager's; empty: it chooses one.
void StartNextBattle(Tzor::Client::Model::KrelData record, std::string picture = {});

// Starts the current replay from its beginning. False if there is none.
bool WatchBattleAgain();

} // namespace Krel::UI
