#pragma once
// The tutorial's steps and the lines of dialogues, sequence by sequence.

#include "model/gamedata/GamedataWrapper.h"

#include <functional>
#include <string_view>

namespace Tzor::Client::Gamedata {

// The steps or dialogue lines of a sequence, in the order in which they are played; empty for an unknown id.
std::vector<const FTEData*> GetFTESequence(const GamedataWrapper& gamedata, std::string_view id);
std::vector<const DialogueData*> GetDialogueSequence(const GamedataWrapper& gamedata, std::string_view id);

// The ids of the sequences that have this prefix, in the order of the table.
std::vector<std::string> GetIdsFromPrefix(const GamedataWrapper& gamedata, std::string_view prefix);

// The steps of the first sequence in `ids` that isn't completed, but whose prerequisites are. Empty if there is none.
std::vector<FTEData> FindDueSequence(const GamedataWrapper& gamedata, const std::vector<std::string>& ids,
                                     const std::function<bool(std::string_view)>& isCompleted);

} // namespace Tzor::Client::Gamedata
