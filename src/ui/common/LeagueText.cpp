/*
 * Builds a league's name from localized texts; for number 0 the given format is ignored.
 */
#include "ui/common/LeagueText.h"

#include "foundation/text/Text.h"

namespace Krel {

std::string LeagueText(int number, std::string_view format)
{
    return number == 0 ? Tzor::Trevane::Localize("ID_GLOBAL_LEAGUE_FIRST")
                       : Tzor::Trevane::Localize(format, {std::to_string(number)});
}

} // namespace Krel
