/*
 * Feeds one smoother five values in turn, so each result builds on the one before.
 */
#include "ui/battle/hand/ManaSmoother.h"

#include <gtest/gtest.h>

TEST(ManaSmoother, EasesJumpsUpAndShowsSmallStepsAndFallsAtOnce)
{
    Krel::UI::ManaSmoother smoother;
    // A jump up goes a quarter of the way: 0 + 5 / 4 = 1.25, then 1.25 + 3.75 / 4 = 2.1875.
    for (const auto& [mana, shown] : {std::pair(5.f, 1.25f), {5, 2.1875f}, {2, 2}, {2.09f, 2.09f}, {2.49f, 2.19f}})
        EXPECT_NEAR(smoother.Follow(mana), shown, 1e-5) << mana;
}
