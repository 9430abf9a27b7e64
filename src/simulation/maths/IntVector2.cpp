#include "simulation/maths/IntVector2.h"

#include "simulation/maths/FPoint.h"

#include <fmt/format.h>

namespace Tzor::Simulation {

int IntVector2::FLength() const
{
    // The squares are summed in 32 bits: (40000, 40000) wraps below zero and gives length 0.
    return FPoint::Sqrt(FLengthSquared()).IntValue();
}

std::string IntVector2::ToString() const
{
    return fmt::format("[{}, {}]", x, y);
}

} // namespace Tzor::Simulation
