#pragma once
// Which of the 23 openings a chest gets, and which of the chests of the art stands for it.

#include <string_view>

namespace Krel::UI {

int GetToasterNumber(std::string_view chestId);         // 1 for an id that names no kind
std::string_view GetToasterIdFromNumber(int number);    // for tools; "bronze" for one that doesn't exist
std::string_view GetChestArt(std::string_view chestId); // ends the names of its pictures and its model: "amber"

} // namespace Krel::UI
