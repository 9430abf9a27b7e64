#pragma once
// Tells which of the 23 opening animations a chest gets, and which chest's art it uses.

#include <string_view>

namespace Krel::UI {

int GetToasterNumber(std::string_view chestId);         // the opening animation, from 1; 1 also for an unknown kind
std::string_view GetToasterIdFromNumber(int number);    // for tools; "bronze" if no kind has this number
std::string_view GetChestArt(std::string_view chestId); // such as "amber": its icon is "icon_chest_amber"

} // namespace Krel::UI
