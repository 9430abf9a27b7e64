#pragma once
// A point of whole numbers: a position in simulation units (the arena is 18000 by 32000), a grid cell, or an offset.
// Sums and products wrap at 32 bits; quotients truncate toward zero, and division by 0 gives (0, 0).

#include "simulation/maths/Arithmetic.h"

#include <string>

namespace Tzor::Simulation {

struct IntVector2
{
    int x = 0;
    int y = 0;

    constexpr IntVector2() = default;
    constexpr IntVector2(int x, int y) : x(x), y(y) {}

    static constexpr IntVector2 Delta(IntVector2 from, IntVector2 to) { return to - from; }
    static int Dist(IntVector2 a, IntVector2 b) { return Delta(a, b).FLength(); }

    constexpr int FLengthSquared() const { return WrapAdd(WrapMultiply(x, x), WrapMultiply(y, y)); }
    int FLength() const; // by FPoint::Sqrt, truncated

    constexpr int GetHashCode() const { return x ^ y; }
    std::string ToString() const; // "[x, y]"

    friend constexpr bool operator==(IntVector2, IntVector2) = default;
    friend constexpr IntVector2 operator+(IntVector2 a, IntVector2 b) { return {WrapAdd(a.x, b.x), WrapAdd(a.y, b.y)}; }
    friend constexpr IntVector2 operator-(IntVector2 a, IntVector2 b)
    {
        return {WrapSubtract(a.x, b.x), WrapSubtract(a.y, b.y)};
    }
    friend constexpr IntVector2 operator*(IntVector2 a, int n) { return {WrapMultiply(a.x, n), WrapMultiply(a.y, n)}; }
    friend constexpr IntVector2 operator/(IntVector2 a, int n) { return {Divide(a.x, n), Divide(a.y, n)}; }
};

} // namespace Tzor::Simulation
