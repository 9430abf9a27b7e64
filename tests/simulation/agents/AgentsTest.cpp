/*
 * Checks the container that owns the agents of a match: which position a new agent gets, that
 * agents stay at their address, and which saved registers it accepts. Agents are made with Create
 * and join with Register, which gives them their index; Unregister frees their position for a
 * later one. Copies of the whole container serve as snapshots to return to.
 */
#include "simulation/agents/Agents.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

namespace {

// Iterating goes by position and skips the free ones, so the result shows who took whose place.
std::vector<int> InOrder(const Agents& agents)
{
    std::vector<int> indexes;
    for (const AIAgent& agent : agents)
        indexes.push_back(agent.registers.agentIndex);
    return indexes;
}

} // namespace

TEST(AgentsTest, NewAgentsTakeThePositionsThatWereFreedLast)
{
    Agents agents;
    for (int index = 1; index <= 5; ++index)
        agents.Register(agents.Create(), index);
    // Agents 1 to 5 hold the positions 0 to 4. This frees position 1, then 3, then 0.
    for (int index : {2, 4, 1})
        agents.Unregister(*agents.Find(index));
    EXPECT_EQ(InOrder(agents), (std::vector{3, 5}));
    // An unregistered agent can't be found as a living one any more, but its record stays.
    EXPECT_EQ(agents.Find(4), nullptr);
    EXPECT_NE(agents.FindRecord(4), nullptr);

    const Agents copy = agents;
    agents.Register(agents.Create(), 6);
    agents.Register(agents.Create(), 7);
    // Agent 6 took position 0, which was freed last, and agent 7 took position 3.
    EXPECT_EQ(InOrder(agents), (std::vector{6, 3, 7, 5}));
    agents = copy;
    agents.Register(agents.Create(), 8);
    EXPECT_EQ(InOrder(agents), (std::vector{8, 3, 5})) << "a copy remembers the free positions";
}

TEST(AgentsTest, AgentsKeepTheirAddressWhileTheyLive)
{
    Agents agents;
    AIAgent& first = agents.Create();
    agents.Register(first, 1);
    first.registers.health = 7;
    const Agents snapshot = agents;
    // Enough agents to make a plain array move its elements as it grows.
    for (int index = 2; index < 200; ++index)
        agents.Register(agents.Create(), index);
    EXPECT_EQ(agents.Find(1), &first);

    // Going back writes into the existing agents, so references taken before stay valid.
    agents = snapshot;
    EXPECT_EQ(agents.Find(1), &first);
    EXPECT_EQ(first.registers.health, 7);
    EXPECT_EQ(agents.Find(2), nullptr);
}

TEST(AgentsTest, ARegisterThatCannotBeIsRefused)
{
    // Lists new agents under the given indexes and returns whether the container accepts them with
    // these free positions. The order is checked only after a success.
    const auto restore = [](std::vector<int> indexes, const std::vector<int>& free) {
        Agents agents;
        std::vector<AIAgent*> list;
        for (int index : indexes) {
            list.push_back(&agents.Create());
            list.back()->registers.agentIndex = index;
        }
        const bool possible = agents.RestoreRegister(list, free);
        if (possible) {
            EXPECT_EQ(InOrder(agents), indexes);
        }
        return possible;
    };
    EXPECT_TRUE(restore({3, 9}, {1, 0}));
    // Refused are an index that occurs twice, 0, one that is far too large, a free position out of
    // range and one that is listed twice.
    EXPECT_FALSE(restore({3, 3}, {}));
    EXPECT_FALSE(restore({0}, {}));
    EXPECT_FALSE(restore({2'000'000'000}, {}));
    EXPECT_FALSE(restore({1}, {2}));
    EXPECT_FALSE(restore({1}, {0, 0}));
}

} // namespace Tzor::Simulation
