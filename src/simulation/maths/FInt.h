#pragma once
// A signed fixed-point number with 12 fraction bits, in which the match keeps all that isn't whole: floating point
// gives different results on different phones. Products round to nearest, ties upward; quotients and IntValue truncate
// toward zero; dividing by zero gives 0, and its remainder is the dividend. Overflow wraps.
//
// A plain int may stand on either side of an operator. Other types are converted explicitly: FInt(ticks64).

#include "simulation/maths/Arithmetic.h"

#include <compare>
#include <string>

namespace Tzor::Simulation {

struct FInt
{
    static constexpr int SHIFT_AMOUNT = 12;
    static constexpr int64_t One = 4096;
    static constexpr int OneI = 4096;
    static const FInt OneF;
    static const FInt ZeroF;

    int64_t rawValue = 0; // in units of 1/4096

    constexpr FInt() = default;
    template <std::integral T>
    explicit(!std::same_as<T, int>) constexpr FInt(T value) : rawValue(SafeLeftShift(static_cast<int64_t>(value)))
    {
    }

    // With useMultiple, `raw` is a whole number; otherwise it becomes the raw value.
    static constexpr FInt Create(int64_t raw, bool useMultiple)
    {
        FInt result;
        result.rawValue = useMultiple ? SafeLeftShift(raw) : raw;
        return result;
    }
    // Rounds to the nearest raw value, ties to even, and stops at the limits of 32 bits: about -524288 to 524288.
    static constexpr FInt Create(double value);
    // A whole part and thousandths. The thousandths are added even if the whole part is negative.
    static constexpr FInt FromParts(int pre, int post);

    static constexpr int64_t SafeLeftShift(int64_t value) { return WrapMultiply(value, One); }
    static constexpr int64_t SafeRightShift(int64_t value) { return value / One; }

    constexpr int IntValue() const { return static_cast<int>(SafeRightShift(rawValue)); }
    constexpr int ToInt() const { return IntValue(); }
    constexpr double ToDouble() const { return static_cast<double>(rawValue) * (1.0 / 4096); }
    constexpr FInt Inverse() const { return -*this; } // not the reciprocal
    std::string ToString() const;                     // the raw value in decimal
    int GetHashCode() const;

    friend constexpr FInt operator+(FInt a, FInt b) { return Create(WrapAdd(a.rawValue, b.rawValue), false); }
    friend constexpr FInt operator-(FInt a, FInt b) { return Create(WrapSubtract(a.rawValue, b.rawValue), false); }
    friend constexpr FInt operator-(FInt a) { return Create(WrapSubtract(int64_t{0}, a.rawValue), false); }
    friend constexpr FInt operator*(FInt a, FInt b)
    {
        return Create(WrapAdd(WrapMultiply(a.rawValue, b.rawValue), One / 2) >> SHIFT_AMOUNT, false);
    }
    friend constexpr FInt operator/(FInt a, FInt b)
    {
        return Create(Divide(SafeLeftShift(a.rawValue), b.rawValue), false);
    }
    friend constexpr FInt operator%(FInt a, FInt b) { return Create(Remainder(a.rawValue, b.rawValue), false); }
    friend constexpr FInt operator<<(FInt a, int count)
    {
        return Create(static_cast<int64_t>(static_cast<uint64_t>(a.rawValue) << (count & 63)), false);
    }
    // Throws std::domain_error for a negative number.
    friend constexpr FInt operator>>(FInt a, int count)
    {
        if (a.rawValue < 0)
            FailNegativeShift();
        return Create(a.rawValue >> (count & 63), false);
    }

    constexpr FInt& operator+=(FInt other) { return *this = *this + other; }
    constexpr FInt& operator-=(FInt other) { return *this = *this - other; }

    friend constexpr bool operator==(FInt, FInt) = default;
    friend constexpr std::strong_ordering operator<=>(FInt, FInt) = default;
    // Comparisons scale an int in 32 bits, unlike sums and products. They are exact only from -524288 to 524287.
    friend constexpr bool operator==(FInt a, std::same_as<int> auto b) { return a.rawValue == WrapMultiply(b, OneI); }
    friend constexpr std::strong_ordering operator<=>(FInt a, std::same_as<int> auto b)
    {
        return a.rawValue <=> WrapMultiply(b, OneI);
    }

private:
    [[noreturn]] static void FailNegativeShift();
};

inline constexpr FInt FInt::OneF = FInt::Create(One, false);
inline constexpr FInt FInt::ZeroF = FInt::Create(0, false);

constexpr FInt FInt::Create(double value)
{
    const double scaled = value * 4096.0;
    int nearest = ToInteger(scaled);
    const double rest = scaled - nearest; // exact within the range of int; beyond it, nothing is rounded
    const bool odd = nearest % 2 != 0;
    if (nearest != std::numeric_limits<int>::max() && (rest > 0.5 || (rest == 0.5 && odd)))
        ++nearest;
    else if (nearest != std::numeric_limits<int>::min() && (rest < -0.5 || (rest == -0.5 && odd)))
        --nearest;
    return Create(nearest, false);
}

constexpr FInt FInt::FromParts(int pre, int post)
{
    return FInt(pre) + Create(static_cast<double>(post)) / 1000;
}

} // namespace Tzor::Simulation
