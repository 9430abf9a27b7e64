#pragma once
// Distances, percentages, times and directions as all rules of the match compute them. Positions are in simulation
// units, 1000 per tile. An agent's size is its diameter in half tiles, a splash's size its diameter in tiles. A range
// of 6 reaches 3 tiles. Results are truncated toward zero, so the order of multiplying and dividing matters.

#include "simulation/match/AIWorld.h"
#include "simulation/maths/FPoint.h"

namespace Tzor::Simulation::AIMath {

inline constexpr int RANGE_BUFFER_RADIUS = 100; // simulation units, taken off every distance between edges
inline constexpr int MILISECONDS_PER_TICK = 33;
inline constexpr int TICKS_PER_SECOND = 30;

constexpr int GetSizeRadius(int size)
{
    return WrapMultiply(size, AIWorld::SIZE_TO_GRID_RADIUS);
}

constexpr FInt GridDistanceSq(int dx, int dy)
{
    return FInt(dx) * dx + FInt(dy) * dy;
}

// The distance between the edges of two round bodies; below 0 when they overlap.
constexpr int GridDistance(int dx, int dy, int sourceSize, int targetSize)
{
    return FPoint::Sqrt2(GridDistanceSq(dx, dy)).IntValue() - GetSizeRadius(sourceSize + targetSize) -
           RANGE_BUFFER_RADIUS;
}
constexpr int GridDistance(int sourceX, int sourceY, int sourceSize, int targetX, int targetY, int targetSize)
{
    return GridDistance(sourceX - targetX, sourceY - targetY, sourceSize, targetSize);
}

// The radius of a range; a quarter tile for 0.
constexpr int RangeToGrid(int diameter)
{
    return diameter == 0 ? 250 : (FInt(diameter) * 1000 / 2).IntValue();
}
constexpr int RangeToGridSquared(int diameter) // the square of that radius, except that 0 gives 0
{
    const FInt length = FInt(diameter) * 1000;
    return (length * length / 4).IntValue();
}

// How many ticks a projectile flies.
constexpr int GetDistanceProjectileDelay(int distance, int speed)
{
    return Divide(distance, speed);
}
constexpr int MilisecondsToTicks(int milliseconds)
{
    return milliseconds / MILISECONDS_PER_TICK;
}

constexpr FInt FIntPercent(int input, int percent)
{
    return FInt(input) * percent / 100;
}
constexpr int IntPercent(int input, int percent)
{
    return FIntPercent(input, percent).IntValue();
}
// `a` as a percentage of `b`. Not a plain quotient, despite the name.
constexpr FInt FIntDivide(int a, int b)
{
    return FInt(a) * 100 / b;
}
constexpr int IntDivide(int a, int b)
{
    return FIntDivide(a, b).IntValue();
}
// IntAddMult adds a percentage of the input to it, IntSubtractMult subtracts it.
constexpr int IntAddMult(int input, int percent)
{
    return (input + FIntPercent(input, percent)).IntValue();
}
constexpr int IntSubtractMult(int input, int percent)
{
    return (input - FIntPercent(input, percent)).IntValue();
}

template <class T> constexpr T Clamp(T value, T min, T max)
{
    return value < min ? min : value > max ? max : value;
}

struct ProjectileTarget
{
    int ticks = 0; // of flight
    int x = 0;
    int y = 0;
};
// Where a projectile that starts in `startTick` ticks hits a target that moves by (moveX, moveY) each tick.
ProjectileTarget PredictProjectileTargetCoordinate(int sourceX, int sourceY, int targetX, int targetY, int moveX,
                                                   int moveY, int startTick, int speed);

// The vector scaled to that length. Since GridDistance is RANGE_BUFFER_RADIUS less than the vector's true length, the
// result is somewhat longer, but at most twice as long. A vector that isn't longer than RANGE_BUFFER_RADIUS becomes
// (0, 0).
IntVector2 WithLength(IntVector2 vector, int length);

// A push of that force from the source toward the target; (0, 0) if both are at the same point.
IntVector2 GetKnockbackComponents(int sourceX, int sourceY, int targetX, int targetY, int force);

// The source's position, moved toward the target by the distance if the target lies nearly along an axis; otherwise the
// source's position itself.
IntVector2 GetPosFromSource(int sourceX, int sourceY, int targetX, int targetY, int distance);
// If the two lie nearly along an axis, the point of the target's rim that faces the source; otherwise the target's
// position itself.
IntVector2 GetProjectileRadiusIntersect(int sourceX, int sourceY, int targetX, int targetY, int diameter);

} // namespace Tzor::Simulation::AIMath
