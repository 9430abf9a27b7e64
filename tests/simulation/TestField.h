#pragma once
// A match without towers, for tests that put agents on it and work on their registers. The agents have the stats that
// the test gives them but no programs, so they do nothing by themselves. The types of all events are recorded.

#include "simulation/match/Match.h"

#include "TestGameData.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

struct TestField : testing::Test
{
    std::shared_ptr<TestGameData> gameData = std::make_shared<TestGameData>();
    Match match{gameData, {.matchID = "a field", .isSandbox = true}};
    std::vector<AIEventTypes> events;

    TestField()
    {
        match.onEvent = [this](const AIEvent& event) {
            if (event.eventType != AIEventTypes::TICK && event.eventType != AIEventTypes::ENERGY_GENERATION)
                events.push_back(event.eventType);
        };
    }

    // Adds an agent to the match, in the state ACT.
    AIRegisters& Add(const AgentData& data, int slot = 0, IntVector2 position = {9000, 9000})
    {
        AIAgent& agent = match.state.agents.Create();
        match.state.agents.Register(agent, match.state.agentIndex++);
        AIRegisters& unit = agent.registers;
        unit.ApplyData(slot, position.x, position.y, std::make_shared<const AgentData>(data));
        unit.agentID = std::make_shared<const std::string>(std::to_string(unit.agentIndex));
        unit.programIndex = AIAgent::ACT;
        unit.ready = true;
        return unit;
    }

    // Queues the order, runs a tick, and returns the order as the match has accepted it.
    AIDamageOrder& Accept(const AIDamageOrder& order)
    {
        match.QueueDamageOrder(order);
        match.Tick();
        return match.state.orders[match.state.damageOrders.back()];
    }

    void TickTo(int tick)
    {
        while (match.TotalTicks() < tick)
            match.Tick();
    }

    std::vector<AIEventTypes> TakeEvents() { return std::exchange(events, {}); }
};

} // namespace Tzor::Simulation
