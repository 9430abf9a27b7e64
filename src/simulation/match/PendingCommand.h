#pragma once
// Commands that the simulation queues for itself, for this tick or a later one. Part of the match's state.

#include "simulation/agents/AIAgentFactory.h"
#include "simulation/data/AIConfig.h"

#include <memory>
#include <optional>
#include <string>
#include <variant>

namespace Tzor::Simulation {

using SharedText = std::shared_ptr<const std::string>;

// An agent enters the match.
struct CreateAgentAISystemCommand
{
    int agent = -1; // this, parent and firstAgent are indices in Agents
    int parent = -1;
    SharedText actionID; // null or empty: the agent is named by its number alone
    // Set for the last agent of a play: the play's first agent, and the request that DEPLOY_SUCCESSFUL carries.
    int firstAgent = -1;
    std::shared_ptr<const AgentSpawnRequest> deployed;
};

struct SpawnUnitsAISystemCommand
{
    AIConfig_Spawn config;
    SharedText actionID; // the spawning agent's id
    std::optional<AIConfig_Agent> agentConfig;
};

// A damage order is accepted, unless its source or target is gone by then.
struct DamageAISystemCommand
{
    int order = -1; // index in MatchState::orders
};

struct PendingCommand
{
    int tick = 0;
    std::variant<DamageAISystemCommand, CreateAgentAISystemCommand, SpawnUnitsAISystemCommand> command;
};

} // namespace Tzor::Simulation
