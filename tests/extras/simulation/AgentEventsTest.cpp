/*
 * Posts events through one manager and records which listeners hear them, and in what order.
 * AgentEvents sits on top of the manager and passes an event on to the listeners registered for
 * its agent.
 */
#include "extras/simulation/AgentEvents.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

TEST(AgentEvents, ReachTheListenersOfTheirAgentAfterThoseOfAll)
{
    struct Ear : IAIEventListener
    {
        Ear(std::string& heard, char name) : heard(heard), name(name) {}
        void OnAIEvent(const AIEvent&) override
        {
            heard += name;
            if (react)
                react();
        }
        // The ears share this string, so it shows the order of delivery across them.
        std::string& heard;
        char name;
        std::function<void()> react;
    };
    AIEventManager events;
    std::string heard;
    Ear ofAll(heard, 'a'), ofSeven(heard, '7'), ofEight(heard, '8');
    events.RegisterForAllEvents(ofAll);
    AgentEvents ofAgents(events);
    ofAgents.RegisterAgentEvents(7, ofSeven);
    ofAgents.RegisterAgentEvents(8, ofEight);
    for (const int agent : {7, 0, 8})
        events.Post({agent, AIEventTypes::MOVE, 1});
    // Agent 0 has no listener of its own, so its event adds just the middle "a". The exchange
    // empties the string for the second part.
    EXPECT_EQ(std::exchange(heard, ""), "a7aa8");

    ofAll.react = [&] { ofAgents.UnregisterAgentEvents(7, ofSeven); };
    events.Post({7, AIEventTypes::MOVE, 1});
    EXPECT_EQ(heard, "a") << "it left during the delivery";
}

} // namespace Tzor::Simulation
