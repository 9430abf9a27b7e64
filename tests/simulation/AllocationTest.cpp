// A tick allocates nothing once it is warm: after a rollback the client makes up for hundreds of them within a frame.

#include "TestMatch.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

namespace {

int64_t allocations = 0;

} // namespace

void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size))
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
    const auto data = std::make_shared<TestGameData>();
    data->manaInterval = 1;
    data->AddUnit("sword", R"({"bmv":1,"btg":1,"hhp":100000000,"dbd":80,"hhs":1000,"hrn":2,"hsi":11,"ssz":2,"sms":1})");
    data->AddUnit("bow", R"({"bmv":2,"btg":2,"hhp":100000000,"dbd":50,"hhs":800,"hrn":10,"hsi":12,"ssz":1,"sms":2,
                             "hps":400,"hsd":8,"dtc":0,"zsl":500,"zkf":200,"zkd":100})");
    data->AddCard({.id = "sword", .unit = {"sword"}});
    data->AddCard({.id = "bow", .unit = {"bow"}});
    AISystem system(data, false, false, "a match", true);
    for (int i = 0; i < 50; ++i)
        system.AddAISystemCommand(MakePlay(
            system, {1 + i / 10, i % 2, i / 2 % 2 == 0 ? "sword" : "bow", 3000 + i * 1237 % 4000, 13000}, i + 1));
    TickTo(system, 2000);
    ASSERT_EQ(system.Agents().size(), 50U);
    ASSERT_FALSE(system.DamageOrders().empty());

    const int64_t before = allocations;
    TickTo(system, 2300);
    EXPECT_EQ(allocations, before);
}

} // namespace Tzor::Simulation
