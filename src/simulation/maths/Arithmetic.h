#pragma once
// Integer arithmetic that has one meaning on every compiler and processor, since both players must compute the same
// match. Sums, differences and products wrap. The simulation is compiled with wrapping integers, so its .cpp files may
// write + - * plainly; headers that others include use the functions here. Never write a variable after a plain / or %:
// use Divide and Remainder.

#include <concepts>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace Tzor::Simulation {

template <std::signed_integral T> constexpr T WrapAdd(T a, T b)
{
    using U = std::make_unsigned_t<T>;
    return static_cast<T>(static_cast<U>(a) + static_cast<U>(b));
}

template <std::signed_integral T> constexpr T WrapSubtract(T a, T b)
{
    using U = std::make_unsigned_t<T>;
    return static_cast<T>(static_cast<U>(a) - static_cast<U>(b));
}

template <std::signed_integral T> constexpr T WrapMultiply(T a, T b)
{
    using U = std::make_unsigned_t<T>;
    return static_cast<T>(static_cast<U>(a) * static_cast<U>(b));
}

// The quotient truncated toward zero; 0 when the divisor is 0; the smallest integer divided by -1 wraps to itself.
template <std::signed_integral T> constexpr T Divide(T dividend, T divisor)
{
    if (divisor == 0 || divisor == -1)
        return WrapMultiply(dividend, divisor);
    return dividend / divisor;
}

// The remainder of the division, with the dividend's sign. When the divisor is 0, the remainder is the dividend.
template <std::signed_integral T> constexpr T Remainder(T dividend, T divisor)
{
    if (divisor == 0 || divisor == -1)
        return divisor == 0 ? dividend : 0;
    return dividend % divisor;
}

// Truncates toward zero. A value outside the type becomes its nearest limit, and NaN becomes 0.
template <std::signed_integral T = int, std::floating_point F> constexpr T ToInteger(F value)
{
    constexpr F UPPER = -static_cast<F>(std::numeric_limits<T>::min()); // the first value that is too large, exactly
    if (value >= UPPER)
        return std::numeric_limits<T>::max();
    if (value < -UPPER)
        return std::numeric_limits<T>::min();
    return value == value ? static_cast<T>(value) : 0;
}

} // namespace Tzor::Simulation
