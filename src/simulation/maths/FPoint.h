#pragma once
// A point of fixed-point numbers, and the numeric routines of the simulation. There are two square roots with different
// results, so each rule must stay with the one that it uses. No match needs angles; extras/simulation/Trigonometry.h
// has them.

#include "simulation/maths/FInt.h"
#include "simulation/maths/IntVector2.h"

#include <array>
#include <bit>

namespace Tzor::Simulation {

struct FPoint
{
    static constexpr FInt PI = FInt::Create(12868, false);

    FInt x;
    FInt y;

    static constexpr FPoint Create(FInt x, FInt y) { return {x, y}; }
    static constexpr FPoint FromPoint(IntVector2 point) { return {point.x, point.y}; }
    static constexpr IntVector2 ToPoint(FPoint point) { return {point.x.IntValue(), point.y.IntValue()}; }
    static constexpr FPoint VectorAdd(FPoint a, FPoint b) { return {a.x + b.x, a.y + b.y}; }
    static constexpr FPoint VectorSubtract(FPoint a, FPoint b) { return {a.x - b.x, a.y - b.y}; }
    static constexpr FPoint VectorDivide(FPoint a, int n) { return {a.x / n, a.y / n}; }

    // A quick square root from two tables. It ignores the fraction of f, and returns a whole number that is often a
    // little too small (999 for 1000000).
    static constexpr FInt Sqrt2(FInt f)
    {
        const int n = f.IntValue();
        if (n <= 0)
            return FInt::ZeroF;
        const int bits = std::bit_width(static_cast<unsigned>(n));
        const int mantissa = (bits > 6 ? n >> (bits - 6) : n << (6 - bits)) & 31; // the five bits after the leading one
        return (ftbl[bits] * ftbl2[mantissa]) >> 15;
    }
    // The square root by Newton's method; 0 if f is 0 or less. Throws if f is beyond 2^39, where a step overflows.
    static FInt Sqrt(FInt f);
    static FInt Sqrt(FInt f, int numberOfIterations);

    static constexpr FInt Abs(FInt f) { return f.rawValue < 0 ? -f : f; }
    static constexpr FInt Sign(FInt f) { return (f.rawValue > 0) - (f.rawValue < 0); }
    static constexpr FInt mul(FInt a, FInt b) { return a * b; }

    friend constexpr bool operator==(FPoint, FPoint) = default;

private:
    // ftbl[n] is the root of 2^(n-1), ftbl2[k] the root of 1 + k/32 in units of 1/32768; both rounded down.
    static constexpr std::array<int, 33> ftbl = {0,    1,    1,    2,    2,    4,    5,     8,     11,    16,    22,
                                                 32,   45,   64,   90,   128,  181,  256,   362,   512,   724,   1024,
                                                 1448, 2048, 2896, 4096, 5792, 8192, 11585, 16384, 23170, 32768, 46340};
    static constexpr std::array<int, 32> ftbl2 = {
        32768, 33276, 33776, 34269, 34755, 35235, 35708, 36174, 36635, 37090, 37540, 37984, 38423, 38858, 39287, 39712,
        40132, 40548, 40960, 41367, 41771, 42170, 42566, 42959, 43347, 43733, 44115, 44493, 44869, 45241, 45611, 45977};
};

} // namespace Tzor::Simulation
