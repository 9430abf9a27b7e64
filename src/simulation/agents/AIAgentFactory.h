#pragma once
// Creates agents. Each gets its place in the match's Agents at once, but enters the match only when its
// CreateAgentAISystemCommand runs, which numbers and announces it.

#include "simulation/data/AIConfig.h"
#include "simulation/data/AgentData.h"
#include "simulation/maths/IntVector2.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Tzor::Simulation {

class Match;
struct AIAgent;

// The agents to make for one play or spawn. Also the argument of the event DEPLOY_SUCCESSFUL.
struct AgentSpawnRequest
{
    int tick = 0; // when the first agent enters
    int slot = 0;
    std::vector<AgentDataPtr> agentDatas; // one per agent
    IntVector2 origin;
    std::vector<IntVector2> layouts; // one position per agent; agents beyond the list take the first. Never empty.
    bool showTimer = false;
    bool spawned = false;  // the agents start in SPAWN, not in DEPLOY
    int spawnInterval = 0; // ticks from agent to agent
    int actInterval = 0;   // ticks by which actDelay grows from agent to agent
    int deployTime = 0;    // of the first agent, in milliseconds
    int actDelay = 0;      // of the first agent, in ticks
    bool linkAgents = false;
    std::optional<AIConfig_Agent> agentConfig;
};

namespace AIAgentFactory {

AIAgent& CreateAgent(Match& match, IntVector2 position, int slot, const AgentDataPtr& data, int objective,
                     bool spawned);

// Makes towers: one agent for each entry, at the layout point of the same index. Returns their places in Agents.
std::vector<int> CreateAgents(Match& match, int slot, std::span<const AgentDataPtr> agentDatas,
                              std::span<const IntVector2> layouts, int objective, bool spawned);

// Creates the agents and queues the commands by which they enter. `parent` is the spawning agent's place in Agents, or
// -1. The new agents are named after the action id.
void CreateAgentsAndCommand(Match& match, AgentSpawnRequest request, const std::shared_ptr<const std::string>& actionID,
                            int parent);

} // namespace AIAgentFactory

} // namespace Tzor::Simulation
