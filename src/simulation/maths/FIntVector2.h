#pragma once
// A vector of fixed-point numbers. Length uses the coarse FPoint::Sqrt2, which gives whole numbers only, while
// IntVector2::FLength uses FPoint::Sqrt. So the two give different lengths.

#include "simulation/maths/FPoint.h"

namespace Tzor::Simulation {

struct FIntVector2
{
    FInt x;
    FInt y;

    constexpr FIntVector2() = default;
    constexpr FIntVector2(FInt x, FInt y) : x(x), y(y) {}

    static constexpr FIntVector2 Delta(FIntVector2 from, FIntVector2 to) { return to - from; }
    static constexpr FInt Dot(FIntVector2 a, FIntVector2 b) { return a.x * b.x + a.y * b.y; }
    static constexpr FInt Dist(FIntVector2 a, FIntVector2 b) { return Delta(a, b).Length(); }

    constexpr FInt LengthSquared() const { return Dot(*this, *this); }
    constexpr FInt Length() const { return FPoint::Sqrt2(LengthSquared()); }
    // Leaves a vector shorter than 1 as it is, since its Length is 0.
    constexpr void Normalize()
    {
        if (const FInt length = Length(); length != FInt::ZeroF)
            *this = *this / length;
    }

    int GetHashCode() const { return x.GetHashCode() ^ y.GetHashCode(); }
    std::string ToString() const; // "[x, y]", raw values

    friend constexpr bool operator==(FIntVector2, FIntVector2) = default;
    friend constexpr FIntVector2 operator+(FIntVector2 a, FIntVector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr FIntVector2 operator-(FIntVector2 a, FIntVector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr FIntVector2 operator*(FIntVector2 a, FInt factor) { return {a.x * factor, a.y * factor}; }
    friend constexpr FIntVector2 operator/(FIntVector2 a, FInt divisor) { return {a.x / divisor, a.y / divisor}; }
};

} // namespace Tzor::Simulation
