#pragma once
// Tells which of the 23 opening animations a chest gets, and which chest's art it uses.

#include <string_view>

namespace Krel::UI {

int GetToasterNumber(std::string_view chestId);         // 1 if the id names no known kind
std::string_view GetToasterIdFromNumber(int number);    // for tools; "bronze" if no kind has this number
std::string_view GetChestArt(std::string_view chestId); // the end of its pictures' and its model's names: "amber"

} // namespace Krel::UI
