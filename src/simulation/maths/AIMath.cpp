/*
 * Works out where projectiles hit and how far pushes and moves reach, using integer vectors and
 * fixed-point numbers, so where a result is cut to an integer shapes the outcome.
 */
#include "simulation/maths/AIMath.h"

#include <algorithm>

namespace Tzor::Simulation::AIMath {

ProjectileTarget PredictProjectileTargetCoordinate(int sourceX, int sourceY, int targetX, int targetY, int moveX,
                                                   int moveY, int startTick, int speed)
{
    const IntVector2 move = {moveX, moveY};
    IntVector2 hit = IntVector2{targetX, targetY} + move * startTick;
    int ticks = 0;
    // The flight time is measured to where the target is at the start and isn't corrected for its
    // movement during the flight. A target at (100, 0) that moves by (5, 0), with startTick 2 and
    // a flight of 10 ticks, is hit at (160, 0). Without a positive speed there is no division, and
    // the hit is at (110, 0).
    if (speed > 0) {
        ticks = GetDistanceProjectileDelay(IntVector2::Dist({sourceX, sourceY}, hit), speed);
        hit = hit + move * ticks;
    }
    return {ticks, hit.x, hit.y};
}

IntVector2 WithLength(IntVector2 vector, int length)
{
    const int distance = GridDistance(vector.x, vector.y, 0, 0);
    if (distance <= 0)
        return {};
    // The lower bound keeps short vectors from growing too far: for (150, 0) and length 1000, the
    // distance is 50, but dividing by 100 gives (1500, 0) instead of (3000, 0).
    const FInt scale = FInt(length) / std::max(distance, RANGE_BUFFER_RADIUS);
    const auto scaled = [&](int part) { return (scale * FInt::Create(static_cast<double>(part))).IntValue(); };
    return {scaled(vector.x), scaled(vector.y)};
}

IntVector2 GetKnockbackComponents(int sourceX, int sourceY, int targetX, int targetY, int force)
{
    const FInt dx = targetX - sourceX;
    const FInt dy = targetY - sourceY;
    const FInt length = FPoint::Sqrt2(dx * dx + dy * dy);
    return {(dx * force / length).IntValue(), (dy * force / length).IntValue()};
}

IntVector2 GetPosFromSource(int sourceX, int sourceY, int targetX, int targetY, int distance)
{
    const IntVector2 source = {sourceX, sourceY};
    const IntVector2 delta = IntVector2{targetX, targetY} - source;
    const int length = FPoint::Sqrt2(FPoint::Abs(delta.FLengthSquared())).IntValue();
    // The integer quotients leave only -1, 0 or 1 per axis in the usual case: (1000, 10) has
    // length 1000 and gives (1, 0), while (600, 800) gives (0, 0), so the source stays where it
    // is.
    return source + IntVector2{Divide(delta.x, length), Divide(delta.y, length)} * distance;
}

IntVector2 GetProjectileRadiusIntersect(int sourceX, int sourceY, int targetX, int targetY, int diameter)
{
    // The two points are swapped on purpose: the walk starts at the target and goes one radius
    // toward the source.
    return GetPosFromSource(targetX, targetY, sourceX, sourceY, GetSizeRadius(diameter));
}

} // namespace Tzor::Simulation::AIMath
