#pragma once
// The hash by which both clients seed a match's random numbers and compare texts: 7, then times 31 plus each UTF-16
// unit, wrapping at 32 bits.

#include <string_view>

namespace Tzor::Simulation {

int AIHashCode(std::string_view utf8);

} // namespace Tzor::Simulation
