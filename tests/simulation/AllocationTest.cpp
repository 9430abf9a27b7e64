// Once a match has run for a while, its ticks allocate nothing: after a rollback the client simulates hundreds of them
// within one frame.

#include "TestMatch.h"
#include "support/Allocations.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

TEST(AllocationTest, FiftyFightersNeedNoMemory)
{
    const auto system = MakeBrawl(50);
    ASSERT_EQ(system->Agents().size(), 50U);

    const auto totalHealth = [&] {
        int64_t health = 0;
        for (const AgentView& agent : system->Agents())
            health += agent.Health();
        return health;
    };
    TickTo(*system, 10000); // until all buffers are large enough
    const int64_t healthBefore = totalHealth();
    const int64_t before = AllocationCount();
    TickTo(*system, 11000);
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_LT(totalHealth(), healthBefore - 10000) << "they do fight";
}

} // namespace Tzor::Simulation
