#pragma once
// The hash of a text. Both clients seed a match's random numbers with that of the match's id. It begins as 7; for each
// UTF-16 unit of the text, it is multiplied by 31 and the unit is added, wrapping at 32 bits.

#include <string_view>

namespace Tzor::Simulation {

int AIHashCode(std::string_view utf8);

} // namespace Tzor::Simulation
