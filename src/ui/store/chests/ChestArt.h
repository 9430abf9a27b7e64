#pragma once
// Tells which of the 23 opening animations a chest gets, and which chest's art it uses.

#include <string_view>

namespace Krel::UI {

int GetToasterNumber(std::string_view chestId);         // the number of its opening animation; 1 for an unknown chest
std::string_view GetToasterIdFromNumber(int number);    // for tools; "bronze" if no kind has this number
std::string_view GetChestArt(std::string_view chestId); // such as "amber": its icon is "icon_chest_amber"

} // namespace Krel::UI
