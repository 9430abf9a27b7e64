/*
 * Checks the order in which posted events reach their listeners, including when a listener posts,
 * registers or unregisters from within a delivery. Post delivers before it returns, so the
 * listeners can write to one shared string that records who heard which number, and in what order.
 */
#include "simulation/match/AIEventManager.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>

namespace Tzor::Simulation {

namespace {

struct Listener : IAIEventListener
{
    Listener(std::string& heard, char name) : heard(heard), name(name) {}
    void OnAIEvent(const AIEvent& event) override
    {
        heard += name;
        heard += std::to_string(event.Number());
        // Runs after the entry is written, so an event posted from here shows up behind the one
        // that caused it.
        if (react)
            react(event);
    }
    std::string& heard;
    char name;
    std::function<void(const AIEvent&)> react;
};

} // namespace

TEST(AIEventManagerTest, DeliversInTheOrderOfRegistration)
{
    AIEventManager events;
    std::string heard;
    Listener a(heard, 'a'), b(heard, 'b');
    events.RegisterForAllEvents(a);
    events.RegisterForAllEvents(b);
    events.RegisterForAllEvents(a); // moves `a` behind `b`
    const auto post = [&](int agent, int number) {
        events.Post({agent, AIEventTypes::MOVE, number});
        // Returns the log and clears it for the next post.
        return std::exchange(heard, "");
    };
    EXPECT_EQ(post(7, 1), "b1a1");

    // `b` answers event 1 by posting event 2. Both listeners hear 2 before `a` hears 1.
    b.react = [&](const AIEvent& event) {
        if (event.Number() == 1)
            events.Post({8, AIEventTypes::MOVE, 2});
    };
    EXPECT_EQ(post(7, 1), "b1b2a2a1");
}

TEST(AIEventManagerTest, ListenersMayComeAndGoDuringADelivery)
{
    AIEventManager events;
    std::string heard;
    Listener first(heard, 'a'), leaving(heard, 'b'), coming(heard, 'c');
    events.RegisterForAllEvents(first);
    events.RegisterForAllEvents(leaving);
    first.react = [&](const AIEvent&) {
        events.UnRegisterForAllEvents(leaving);
        events.RegisterForAllEvents(coming);
    };
    events.Post({1, AIEventTypes::MOVE, 1});
    // The leaving listener misses even the event under way, and the new one starts with the next
    // event.
    EXPECT_EQ(heard, "a1");
    events.Post({1, AIEventTypes::MOVE, 2});
    // The reaction ran again: unregistering an absent listener did no harm, and registering c
    // twice did not make it hear the event twice.
    EXPECT_EQ(heard, "a1a2c2");
}

} // namespace Tzor::Simulation
