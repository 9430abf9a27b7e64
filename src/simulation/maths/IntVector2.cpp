#include "simulation/maths/IntVector2.h"

#include "simulation/maths/FPoint.h"

#include <fmt/format.h>

namespace Tzor::Simulation {

int IntVector2::FLength() const
{
    return FPoint::Sqrt(FLengthSquared()).IntValue();
}

int IntVector2::AngleBetween(IntVector2 a, IntVector2 b)
{
    const FInt degrees = (FPoint::Atan2(b.y, b.x) - FPoint::Atan2(a.y, a.x)) * 180 / FPoint::PI;
    return (degrees < 0 ? degrees + 360 : degrees).IntValue();
}

std::string IntVector2::ToString() const
{
    return fmt::format("[{}, {}]", x, y);
}

} // namespace Tzor::Simulation
