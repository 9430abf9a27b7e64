// A tick allocates nothing once it is warm: after a rollback the client makes up for hundreds of them within a frame.

#include "TestMatch.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

namespace {

int64_t allocations = 0;

} // namespace

void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    ++allocations;
    return std::malloc(size);
}
void* operator new(std::size_t size)
{
    if (void* memory = operator new(size, std::nothrow))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}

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
    TickTo(*system, 10000); // warm
    const int64_t healthBefore = totalHealth();
    const int64_t before = allocations;
    TickTo(*system, 11000);
    EXPECT_EQ(allocations, before);
    EXPECT_LT(totalHealth(), healthBefore - 10000) << "they do fight";
}

} // namespace Tzor::Simulation
