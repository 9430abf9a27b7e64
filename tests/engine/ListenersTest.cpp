/*
 * Checks how Listeners adds, compares, calls and drops its entries, above all when a listener
 * changes the list in the middle of a call. Ear appends what it hears to a shared string and then
 * runs a hook of the test, so the string shows who was called and in what order. Owners that die
 * are dropped without an explicit Remove.
 */
#include "engine/events/Listeners.h"

#include "support/Allocations.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

using namespace Engine;

namespace {

struct Ear : Tracked
{
    std::string& heard;
    std::function<void()> then = [] {};
    char name;

    Ear(std::string& heard, char name) : heard(heard), name(name) {}
    void OnCall(int number)
    {
        heard += name + std::to_string(number) + " ";
        then();
    }
    void OnOther(int) { heard += "other "; }
};

TEST(Listeners, AreComparedByObjectAndMethod)
{
    std::string heard;
    Ear a(heard, 'a'), b(heard, 'b');
    Listeners<int> listeners;
    // The same method of two objects, or two methods of one object, are different listeners. Only
    // the exact pair counts as a duplicate, which Add refuses by returning false.
    EXPECT_TRUE(listeners.Add({&a, &Ear::OnCall}));
    EXPECT_TRUE(listeners.Add({&b, &Ear::OnCall}));
    EXPECT_TRUE(listeners.Add({&a, &Ear::OnOther}));
    EXPECT_FALSE(listeners.Add({&a, &Ear::OnCall}));
    listeners.Call(1);
    EXPECT_TRUE(listeners.Remove({&a, &Ear::OnCall}));
    EXPECT_FALSE(listeners.Remove({&a, &Ear::OnCall}));
    listeners.Call(2);
    EXPECT_EQ(heard, "a1 b1 other b2 other ");
}

TEST(Listeners, FunctionsLastAsLongAsTheirOwners)
{
    std::string heard;
    Ear staying(heard, 'a'), removed(heard, 'b');
    auto dying = std::make_unique<Ear>(heard, 'c');
    Listeners<int> listeners;
    int sum = 0;
    // Functions can't be compared, so the two of the same owner both stay.
    for (Ear* owner : {&staying, &staying, &removed, dying.get()})
        listeners.Add({owner, [&sum](int number) { sum += number; }});
    listeners.RemoveAllOf(&removed);
    dying.reset();
    listeners.Call(1);
    // Counted after a first call, so it is the repeated call that must do without allocating.
    const int64_t allocations = AllocationCount();
    listeners.Call(10);
    EXPECT_EQ(AllocationCount(), allocations);
    // Two functions are left: 2 * 1 + 2 * 10 = 22.
    EXPECT_EQ(sum, 22);
}

TEST(Listeners, SurviveWhatListenersDo)
{
    std::string heard;
    // On the heap, so that a listener can destroy it during its own call.
    auto list = std::make_unique<Listeners<int>>();
    Ear first(heard, '1'), removed(heard, '2'), thrower(heard, '3'), late(heard, '5');
    auto dying = std::make_unique<Ear>(heard, '4');
    Ear last(heard, '6');
    for (Ear* ear : {&first, &removed, &thrower, dying.get(), &last})
        list->Add({ear, &Ear::OnCall});

    // Changes the list in each way while it is being walked: removes itself and a later entry,
    // adds one, and frees an object whose turn is still to come.
    first.then = [&] {
        list->Remove({&first, &Ear::OnCall});
        list->Remove({&removed, &Ear::OnCall});
        list->Add({&late, &Ear::OnCall});
        dying.reset();
    };
    thrower.then = [] { throw std::runtime_error("no"); };
    std::string log;
    const LogSink sink = SetLogSink([&](LogLevel, std::string_view text) { log = text; });
    list->Call(1);
    // The sink refers to the local log, so it has to go before the test ends.
    SetLogSink(sink);
    EXPECT_EQ(heard, "11 21 31 61 ") << "the removed one still hears this call, the dead and the new one don't";
    EXPECT_EQ(log, "a listener failed: no");

    heard.clear();
    thrower.then = [&] { list.reset(); };
    list->Call(2);
    EXPECT_EQ(heard, "32 62 52 ") << "a list that is destroyed meanwhile still finishes its call";
}

} // namespace
