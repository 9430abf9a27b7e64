#pragma once
// "League 3". The first league has the number 0, but players count from one: it reads "Starter League".

#include <string>
#include <string_view>

namespace Krel {

std::string LeagueText(int number, std::string_view format = "ID_GLOBAL_LEAGUE_FORMAT");

} // namespace Krel
