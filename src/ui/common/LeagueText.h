#pragma once
// A league as players read it, such as "League 3". Numbers start at 0, which reads "Starter League".

#include <string>
#include <string_view>

namespace Krel {

std::string LeagueText(int number, std::string_view format = "ID_GLOBAL_LEAGUE_FORMAT");

} // namespace Krel
