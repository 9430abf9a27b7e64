#pragma once
// Makes the match of a battle's start record: rules, seed, the local side and both decks at the levels of the battle
// mode. Client, server and tools all make their matches here, so that they run the same match.

#include "model/gamedata/GamedataWrapper.h"
#include "model/match/KrelData.h"
#include "simulation/AISystem.h"

#include <memory>
#include <string>

namespace Tzor::Client::Gamedata {

// Makes a match without towers and commands. `version` is that of the game data; the record's own is ignored. Check the
// match's SetUpError, since the record may name cards that the game data doesn't have.
std::unique_ptr<Simulation::AISystem> CreateMatch(const GamedataWrapper& gamedata, const std::string& version,
                                                  const Model::KrelData& record, int localSlot, int totalWins = 0);

// The level at which a side's towers fight against another player: that of its first tower card, or 0 if it has fewer
// than two, under the rules of the mode.
int GetTowerLevel(const BattleModesData* mode, const Model::UserCards& towers);

// Adds the king tower and the side towers of one side: its tower cards, or the plain towers if it has none.
void AddTowers(Simulation::AISystem& match, int slot, const Model::UserCards& towers, int level);

// Makes the match as it was recorded, with copies of its commands.
std::unique_ptr<Simulation::AISystem> CreateReplay(const GamedataWrapper& gamedata, const std::string& version,
                                                   Model::KrelData record);

// Runs one tick of a match that nobody watches. Returns false without a tick if the match is over or longer than any
// mode allows.
bool RunTick(Simulation::AISystem& match);

} // namespace Tzor::Client::Gamedata
