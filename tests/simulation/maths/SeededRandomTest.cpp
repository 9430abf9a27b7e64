#include "simulation/maths/SeededRandom.h"

#include <gtest/gtest.h>

#include <limits>
#include <vector>

namespace Tzor::Simulation {

// If one player's device drew other numbers than these, its match would differ from the opponent's.
TEST(SeededRandomTest, DrawsTheAgreedSequence)
{
    const auto draw = [](SeededRandom random, int max) {
        std::vector<int> numbers;
        for (int i = 0; i < 5; ++i)
            numbers.push_back(random.Next(max));
        return numbers;
    };
    const int largest = std::numeric_limits<int>::max();
    EXPECT_EQ(draw(SeededRandom(0), largest), (std::vector{1559595546, 1755192844, 1649316166, 1198642031, 442452829}));
    EXPECT_EQ(draw(SeededRandom(42), 100), (std::vector{66, 14, 12, 52, 16}));
    EXPECT_EQ(draw(SeededRandom(-42), 100), draw(SeededRandom(42), 100));
    EXPECT_EQ(draw(SeededRandom(std::numeric_limits<int>::min()), 100), draw(SeededRandom(largest), 100));
}

} // namespace Tzor::Simulation
