#include "extras/simulation/Trigonometry.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Tzor::Simulation {

TEST(Trigonometry, SineFamilyFollowsItsTable)
{
    const auto fixed = [](int64_t raw) { return FInt::Create(raw, false); };
    const std::pair<int, int> sines[] = {{2145, 1922}, {6434, 4095}, {12868, 214}, {0, 0}, {-25736 * 3, 0}};
    for (const auto& [angle, sine] : sines)
        EXPECT_EQ(Trigonometry::Sin(fixed(angle)).rawValue, sine) << angle;

    // Close to the real functions over several turns, the last degrees of each included.
    for (int raw = -60000; raw < 60000; raw += 7) {
        EXPECT_NEAR(Trigonometry::Sin(fixed(raw)).ToDouble(), std::sin(raw / 4096.0), 0.08) << raw;
        EXPECT_NEAR(Trigonometry::Cos(fixed(raw)).ToDouble(), std::cos(raw / 4096.0), 0.08) << raw;
    }
    for (int raw = -4096; raw <= 4096; raw += 64)
        EXPECT_NEAR(Trigonometry::Asin(fixed(raw)).ToDouble(), std::asin(raw / 4096.0), 0.01) << raw;

    EXPECT_EQ(Trigonometry::Atan2(0, 0), FInt::ZeroF);
    EXPECT_EQ(Trigonometry::Atan2(-3, 0).rawValue, -6434);
    EXPECT_EQ(Trigonometry::PIOver180F.rawValue, 71);
}

} // namespace Tzor::Simulation
