#pragma once
// With which levels of cards and against which bots battles are played.

#include "model/gamedata/GamedataWrapper.h"

namespace Tzor::Client::Gamedata {

// The level that all cards of a rarity have in this mode; 1 if the mode names none.
int GetCardLevelForBattleMode(const GamedataWrapper& gamedata, int rarity, DataBattleMode mode);

// True for all modes but ranked battles, friendly battles and the tutorial's.
bool IsTournamentMode(DataBattleMode mode);

// The bot that plays against somebody with so many wins: the first finds that of their next tutorial battle, the second
// the one for practice.
const BotBehaviourData* GetCurrentFteBot(const GamedataWrapper& gamedata, int totalWins);
const BotBehaviourData* GetCurrentBotByWins(const GamedataWrapper& gamedata, int totalWins);

} // namespace Tzor::Client::Gamedata
