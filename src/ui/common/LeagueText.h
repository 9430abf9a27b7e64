#pragma once
// A league's name as players read it, such as "League 3". League 0 is the "Starter League".

#include <string>
#include <string_view>

namespace Krel {

std::string LeagueText(int number, std::string_view format = "ID_GLOBAL_LEAGUE_FORMAT");

} // namespace Krel
