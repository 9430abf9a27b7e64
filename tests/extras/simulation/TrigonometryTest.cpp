/*
 * Compares the fixed-point trigonometry with exact raw results and with the standard library. A
 * raw value is the real one times 4096, for angles in radians as well as for results. The
 * tolerances are wide because the functions are coarse, which makes the exact raw values the
 * stricter check.
 */
#include "extras/simulation/Trigonometry.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Tzor::Simulation {

TEST(Trigonometry, SineFamilyFollowsItsTable)
{
    const auto fixed = [](int64_t raw) { return FInt::Create(raw, false); };
    // 6434 is a quarter turn, 4096 * pi / 2, and its sine stops at 4095, just short of 1. Half a
    // turn, 12868, gives 214 and not 0. Three full turns backwards give exactly 0.
    const std::pair<int, int> sines[] = {{2145, 1922}, {6434, 4095}, {12868, 214}, {0, 0}, {-25736 * 3, 0}};
    for (const auto& [angle, sine] : sines)
        EXPECT_EQ(Trigonometry::Sin(fixed(angle)).rawValue, sine) << angle;

    // Over several turns, the results are close to the real functions.
    for (int raw = -60000; raw < 60000; raw += 7) {
        EXPECT_NEAR(Trigonometry::Sin(fixed(raw)).ToDouble(), std::sin(raw / 4096.0), 0.08) << raw;
        EXPECT_NEAR(Trigonometry::Cos(fixed(raw)).ToDouble(), std::cos(raw / 4096.0), 0.08) << raw;
    }
    // Arc sine is defined from -1 to 1, which is -4096 to 4096 raw.
    for (int raw = -4096; raw <= 4096; raw += 64)
        EXPECT_NEAR(Trigonometry::Asin(fixed(raw)).ToDouble(), std::asin(raw / 4096.0), 0.01) << raw;

    EXPECT_EQ(Trigonometry::Atan2(0, 0), FInt::ZeroF);
    // The first argument is y: straight along negative y gives minus a quarter turn.
    EXPECT_EQ(Trigonometry::Atan2(-3, 0).rawValue, -6434);
    EXPECT_EQ(Trigonometry::PIOver180F.rawValue, 71);
}

// Only angles along the axes can be checked, since all others are too coarse (Trigonometry.h).
TEST(Trigonometry, AnglesAlongTheAxesAreExact)
{
    struct Case
    {
        IntVector2 to;
        int compass; // degrees clockwise from straight up, which gives 360 and not 0; y points down
        // degrees in the same direction but from {5, 0}, so straight right gives 0 and straight up
        // 270
        int fromRight;
    };
    for (const auto& [to, compass, fromRight] :
         {Case{{5, 0}, 90, 0}, {{0, 5}, 180, 90}, {{-5, 0}, 270, 180}, {{0, -5}, 360, 270}}) {
        EXPECT_NEAR(Trigonometry::AngleBetween(0, 0, to.x, to.y).ToDouble(), compass, 1) << to.x << ' ' << to.y;
        // This overload takes two directions, while the one above takes a start and an end point.
        EXPECT_NEAR(Trigonometry::AngleBetween(IntVector2{5, 0}, to), fromRight, 1) << to.x << ' ' << to.y;
    }
}

TEST(Trigonometry, PointsTurnAroundOthers)
{
    // The angles keep away from a quarter turn, where the tangent has no value and a fixed
    // tolerance would mean nothing.
    for (const double angle : {-1.0, -0.5, 0.0, 0.7, 3.0}) {
        const FInt fixed = FInt::Create(std::llround(angle * 4096), false);
        EXPECT_NEAR(Trigonometry::Tan(fixed).ToDouble(), std::tan(angle), 0.15) << angle;
        // The point (4, 1) lies 3 to the right of the centre (1, 1), so the turned point is the
        // centre plus 3 times cosine and sine.
        const FPoint turned = Trigonometry::RotateAround(4, 1, 1, 1, fixed);
        EXPECT_NEAR(turned.x.ToDouble(), 1 + 3 * std::cos(angle), 0.1) << angle;
        EXPECT_NEAR(turned.y.ToDouble(), 1 + 3 * std::sin(angle), 0.1) << angle;
    }
}

} // namespace Tzor::Simulation
