/*
 * Turns spawn requests into agents and queues the commands that bring them into play.
 * CreateAgentsAndCommand cuts the request to the room left, builds each agent through
 * CreateAgentFor and CreateAgent, and gives each command the agent's place rather than a
 * reference. CreateAgents takes a shorter path that queues nothing and clamps no positions. Stats
 * go in first, and per-agent values such as delays and scaled health are written over them.
 */
#include "simulation/agents/AIAgentFactory.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/match/AIWorld.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <fmt/format.h>

namespace Tzor::Simulation::AIAgentFactory {

namespace {

IntVector2 LayoutPoint(std::span<const IntVector2> layouts, size_t index, IntVector2 origin)
{
    if (layouts.empty())
        return origin;
    return index < layouts.size() ? layouts[index] : layouts.front();
}

AIAgent& CreateAgentFor(Match& match, const AgentSpawnRequest& request, size_t index)
{
    const AgentDataPtr& data = request.agentDatas[index];
    IntVector2 position = LayoutPoint(request.layouts, index, request.origin);
    // Spells may land off the bridges, so this clamp is for the rest. It comes first, which leaves
    // ClampInBounds the last word on the position.
    if (!data->IsSpellOrSpecial())
        AIWorld::ClampToBridges(position.x, position.y, request.origin.y);
    AIWorld::ClampInBounds(position.x, position.y);
    AIAgent& agent = CreateAgent(match, position, request.slot, data, 0, request.spawned);
    agent.registers.spawnX = position.x;
    agent.registers.spawnY = position.y;
    agent.hordeIndex = static_cast<int>(index);
    // With actDelay 10 and actInterval 3, the agent at index 2 gets 10 + 2 * 3 = 16 ticks.
    agent.actDelay = request.actDelay + agent.hordeIndex * request.actInterval;
    // Must follow CreateAgent, whose ApplyData sets full health. Both values change together, as
    // no damage is registered yet.
    if (request.agentConfig)
        agent.registers.health = agent.registers.registeredHealth =
            AIMath::IntPercent(data->health, request.agentConfig->healthPercent);
    return agent;
}

} // namespace

AIAgent& CreateAgent(Match& match, IntVector2 position, int slot, const AgentDataPtr& data, int objective, bool spawned)
{
    AIAgent& agent = match.state.agents.Create();
    agent.registers.ApplyData(slot, position.x, position.y, data);
    agent.registers.objective = objective;
    agent.ChangeProgram(match, spawned ? AIAgent::SPAWN : AIAgent::DEPLOY);
    return agent;
}

std::vector<int> CreateAgents(Match& match, int slot, std::span<const AgentDataPtr> agentDatas,
                              std::span<const IntVector2> layouts, int objective, bool spawned)
{
    std::vector<int> places;
    for (size_t i = 0; i < agentDatas.size(); ++i) {
        const IntVector2 position = LayoutPoint(layouts, i, {});
        AIAgent& agent = CreateAgent(match, position, slot, agentDatas[i], objective, spawned);
        agent.hordeIndex = static_cast<int>(i);
        places.push_back(agent.place);
    }
    return places;
}

void CreateAgentsAndCommand(Match& match, AgentSpawnRequest request, const std::shared_ptr<const std::string>& actionID,
                            int parent)
{
    // With room for 2 and a request for 5, the first 2 are made and the rest dropped. The max
    // keeps a negative difference from turning into a huge size_t.
    const size_t room = std::max(0, MOST_AGENTS - match.state.agents.Count());
    request.agentDatas.resize(std::min(request.agentDatas.size(), room));
    if (request.agentDatas.empty())
        return;
    request.deployTime = request.agentDatas.front()->deployTime;
    const auto useCardID =
        std::make_shared<const std::string>(fmt::format("{}_{}", request.agentDatas.front()->cardID, request.tick));

    std::vector<int> places;
    for (size_t i = 0; i < request.agentDatas.size(); ++i) {
        AIAgent& agent = CreateAgentFor(match, request, i);
        agent.useCardID = useCardID;
        places.push_back(agent.place);
    }

    if (!request.spawned) {
        const AIRegisters& first = match.state.agents.At(places.front()).registers;
        match.Post(AIEventTypes::PRESPAWN, nullptr,
                   SpawnedAgentData{first.data.get(), first.slot, first.spawnX, first.spawnY});
    }
    const auto deployed = std::make_shared<const AgentSpawnRequest>(std::move(request));
    for (size_t i = 0; i < places.size(); ++i) {
        CreateAgentAISystemCommand command;
        command.agent = places[i];
        command.parent = deployed->linkAgents ? parent : -1;
        command.actionID = actionID;
        // The request and the first agent's place travel once, with the final agent. From tick 100
        // with an interval of 4, three agents enter at 100, 104 and 108, and the last command
        // carries both.
        if (i + 1 == places.size()) {
            command.firstAgent = places.front();
            command.deployed = deployed;
        }
        match.AddAISystemCommand(deployed->tick + static_cast<int>(i) * deployed->spawnInterval, std::move(command));
    }
}

} // namespace Tzor::Simulation::AIAgentFactory
