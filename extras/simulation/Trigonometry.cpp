/*
 * Computes angles in whole-number arithmetic on raw values, where 4096 stands for 1. Sin reduces
 * the angle to one turn and reads a table for a quarter of it; Cos and Tan build on Sin. The
 * inverse functions all lead to Asin: Atan turns a tangent into a sine, and Atan2 picks the half
 * of the plane. Since devices must agree, a change in the order of roundings changes results.
 */
#include "extras/simulation/Trigonometry.h"

#include <algorithm>
#include <array>

namespace Tzor::Simulation::Trigonometry {

namespace {

// The sine of each whole degree in units of 1/4096. Not all values are rounded by the same rule, but they must stay as
// they are, since every client has them.
constexpr std::array<int, 91> SIN_TABLE = {0,    71,   142,  214,  285,  357,  428,  499,  570,  641,  //
                                           711,  781,  851,  921,  990,  1060, 1128, 1197, 1265, 1333, //
                                           1400, 1468, 1534, 1600, 1665, 1730, 1795, 1859, 1922, 1985, //
                                           2048, 2109, 2170, 2230, 2290, 2349, 2407, 2464, 2521, 2577, //
                                           2632, 2686, 2740, 2793, 2845, 2896, 2946, 2995, 3043, 3091, //
                                           3137, 3183, 3227, 3271, 3313, 3355, 3395, 3434, 3473, 3510, //
                                           3547, 3582, 3616, 3649, 3681, 3712, 3741, 3770, 3797, 3823, //
                                           3849, 3872, 3895, 3917, 3937, 3956, 3974, 3991, 4006, 4020, //
                                           4033, 4045, 4056, 4065, 4073, 4080, 4086, 4090, 4093, 4095, 4096};

FInt SinLookup(int64_t degrees, int64_t tenths)
{
    // In the last two degrees of a full turn, `degrees` comes out as -1.
    const size_t index = degrees < 0 ? 0 : static_cast<size_t>(degrees);
    const FInt sine = FInt::Create(SIN_TABLE[index], false);
    // Outside 1 to 9 there is nothing to interpolate, and index 90 has no next entry to read.
    if (tenths < 1 || tenths > 9 || index > 89)
        return sine;
    // The difference is a whole number and the tenths are a raw value, so the product is raw
    // again: 71 / 10 * 5 adds about 35.
    const FInt step = FInt(SIN_TABLE[index + 1] - SIN_TABLE[index]) / 10;
    return sine + step * FInt::Create(tenths, false);
}

} // namespace

FInt Sin(FInt angle)
{
    const int64_t turn = TwoPIF.rawValue;
    int64_t theta = angle.rawValue;
    if (theta < 0 || theta > turn)
        theta %= turn;
    // In C++ the remainder of a negative number is negative or 0, so one turn is added.
    if (theta < 0)
        theta += turn;

    constexpr int64_t DEGREE = 714; // ten times the raw value of one degree, rounded down
    const auto scaled = [](int64_t factor, int64_t value) { return (factor * value + 2048) >> 12; };
    // For example, the raw angle 2048 is scaled to 5, and 5 * 4096 / 714 gives 28 degrees.
    const int64_t degrees = scaled(10, theta) * 4096 / DEGREE;
    const bool atQuarter = theta % 6434 == 0;
    const int64_t tenths = atQuarter ? 0 : scaled(100, theta) * 4096 / DEGREE - scaled(10, degrees);

    if (degrees <= 90)
        return SinLookup(degrees, tenths);
    // The other quarters mirror the first: 200 degrees reads the entry for 20 and negates it,
    // giving -1400.
    if (degrees <= 180)
        return SinLookup(180 - degrees, tenths);
    if (degrees <= 270)
        return -SinLookup(degrees - 180, tenths);
    return -SinLookup(360 - degrees, tenths);
}

FInt Cos(FInt angle)
{
    return Sin(angle + FInt::Create(6435, false));
}

FInt Tan(FInt angle)
{
    return Sin(angle) / Cos(angle);
}

FInt Asin(FInt f)
{
    // Limited to 1, so that the root below never gets a negative number.
    const FInt x = std::min(FPoint::Abs(f), FInt::OneF);
    FInt polynomial = FInt::ZeroF;
    // Coefficients as raw values, highest power first, each step multiplying by x.
    for (const int coefficient : {35, -146, 346, -877, 6433})
        polynomial = polynomial * x + FInt::Create(coefficient, false);
    const FInt result = FPoint::PI / 2 - polynomial * FPoint::Sqrt(FInt::OneF - x);
    return f.rawValue < 0 ? -result : result;
}

FInt Atan(FInt f)
{
    return Asin(f / FPoint::Sqrt2(FInt::OneF + f * f));
}

FInt Atan2(FInt y, FInt x)
{
    // Handled first, since the quotient below would divide by zero.
    if (x.rawValue == 0)
        return y.rawValue == 0 ? FInt::ZeroF : FPoint::PI / 2 * FPoint::Sign(y);
    const FInt quotient = y / x;
    if (x.rawValue > 0)
        return Atan(quotient);
    const FInt result = FPoint::PI - Atan(FPoint::Abs(quotient));
    return y.rawValue < 0 ? -result : result;
}

FInt AngleBetween(FInt fromX, FInt fromY, FInt toX, FInt toY)
{
    // Measured from the direction of falling y, towards rising x. Points with equal x take the
    // second return, so a target straight ahead gives 360, not 0.
    if (fromX < toX)
        return Atan2(toX - fromX, fromY - toY) * 180 / FPoint::PI;
    return 360 - Atan2(fromX - toX, fromY - toY) * 180 / FPoint::PI;
}

FPoint RotateAround(FInt x, FInt y, FInt centreX, FInt centreY, FInt angle)
{
    const FInt sine = Sin(angle);
    const FInt cosine = Cos(angle);
    const FInt dx = x - centreX;
    const FInt dy = y - centreY;
    return {centreX + cosine * dx - sine * dy, centreY + sine * dx + cosine * dy};
}

int AngleBetween(IntVector2 a, IntVector2 b)
{
    const FInt degrees = (Atan2(b.y, b.x) - Atan2(a.y, a.x)) * 180 / FPoint::PI;
    // A negative difference gets a full turn: from (0, 1) to (1, 0), -90 becomes 270.
    return (degrees < 0 ? degrees + 360 : degrees).IntValue();
}

} // namespace Tzor::Simulation::Trigonometry
