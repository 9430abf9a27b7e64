#pragma once
// Angles in fixed-point numbers, the same on every device: for matches whose rules need angles, which this game's rules
// don't. Angles are in radians unless a comment says otherwise.

#include "simulation/maths/FPoint.h"

namespace Tzor::Simulation::Trigonometry {

inline constexpr FInt TwoPIF = FPoint::PI * 2;
inline constexpr FInt PIOver180F = FPoint::PI / 180;

FInt Sin(FInt angle);
FInt Cos(FInt angle);
FInt Tan(FInt angle);
FInt Asin(FInt f);
// Up to 45 degrees off, since FPoint::Sqrt2 gives only whole numbers. Exact for 0 and for very large numbers. Atan2 and
// AngleBetween are as coarse.
FInt Atan(FInt f);
FInt Atan2(FInt y, FInt x);
FInt AngleBetween(FInt fromX, FInt fromY, FInt toX, FInt toY); // degrees
int AngleBetween(IntVector2 a, IntVector2 b);                  // whole degrees, as seen from (0, 0)
// Where y points up: below 0 if b is to the left of a, above 0 if it is to its right. Uses floating point, so a match's
// rules must not use it.
constexpr float AngleDir(float ax, float ay, float bx, float by)
{
    return ay * bx - ax * by;
}
// Clockwise where y points down.
constexpr IntVector2 PerpendicularClockwise(IntVector2 v)
{
    return {-v.y, v.x};
}
constexpr IntVector2 PerpendicularCounterClockwise(IntVector2 v)
{
    return {v.y, -v.x};
}
FPoint RotateAround(FInt x, FInt y, FInt centreX, FInt centreY, FInt angle);

} // namespace Tzor::Simulation::Trigonometry
