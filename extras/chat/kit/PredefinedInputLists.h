#pragma once
// For a game whose players pick from the phrases and stickers that the chat's views bring along: what a panel of them
// lists. In this game players pick from the stickers of the game data, and read phrases that others have sent.

#include "chat/kit/input/QuibPredefinedInputData.h"

namespace Quib::UI::PredefinedInputLists {

using Ids = std::vector<std::string>;

std::vector<std::string> GetAllTags(); // each once; those of the phrases first
Ids GetAllPhrases(std::string_view tag);
Ids GetAllStickers(std::string_view tag);
std::optional<QuibPredefinedStickerDataItem> GetSticker(std::string_view id);

// Newest first, remembered on this device. One that is used again keeps its place.
Ids GetRecentPhrases();
void AddPhraseToRecent(std::string_view id);

} // namespace Quib::UI::PredefinedInputLists
