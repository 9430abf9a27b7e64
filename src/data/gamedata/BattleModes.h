#pragma once
// The levels of cards in each battle mode, and the bots that players meet.

#include "model/gamedata/GamedataWrapper.h"

namespace Tzor::Client::Gamedata {

// The level that all cards of a rarity have in this mode; 1 if the mode names none.
int GetCardLevelForBattleMode(const GamedataWrapper& gamedata, int rarity, DataBattleMode mode);

inline constexpr int TOWER_RARITY = -1; // the rarity of towers in GetOverrideLevelForRarity

// The level at which a card of `originalLevel` fights in the mode. Without a mode the card keeps its level.
int GetOverrideLevelForRarity(const BattleModesData* mode, int originalLevel, int rarity);

// True for all modes but ranked battles, friendly battles and the tutorial's.
bool IsTournamentMode(DataBattleMode mode);

// The bot for a player with this many wins. The first function finds the bot of their next tutorial battle, the second
// that of battles after the tutorial.
const BotBehaviourData* GetCurrentFteBot(const GamedataWrapper& gamedata, int totalWins);
const BotBehaviourData* GetCurrentBotByWins(const GamedataWrapper& gamedata, int totalWins);

} // namespace Tzor::Client::Gamedata
