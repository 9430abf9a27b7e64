/*
 * Prints both coordinates as raw values, so (1, 2) gives "[4096, 8192]".
 */
#include "simulation/maths/FIntVector2.h"

#include <fmt/format.h>

namespace Tzor::Simulation {

std::string FIntVector2::ToString() const
{
    return fmt::format("[{}, {}]", x.rawValue, y.rawValue);
}

} // namespace Tzor::Simulation
