#pragma once
// The tutorial's steps and the lines of dialogues, sequence by sequence.

#include "model/gamedata/GamedataWrapper.h"

#include <string_view>

namespace Tzor::Client::Gamedata {

// In the order in which they are played; empty for an unknown id.
std::vector<const FTEData*> GetFTESequence(const GamedataWrapper& gamedata, std::string_view id);
std::vector<const DialogueData*> GetDialogueSequence(const GamedataWrapper& gamedata, std::string_view id);

// The ids of the sequences that have this prefix, in the order of the table.
std::vector<std::string> GetIdsFromPrefix(const GamedataWrapper& gamedata, std::string_view prefix);

} // namespace Tzor::Client::Gamedata
