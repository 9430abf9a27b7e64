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
    int agent = -1; // the agent's place in MatchState::agents; so are parent and firstAgent
    int parent = -1;
    SharedText actionID; // the agent with index 7 gets the id "7_" + actionID, or "7_7" if that is null or empty
    // These two are set only for the last agent of a spawn request. When it enters, DEPLOY_SUCCESSFUL reports them.
    int firstAgent = -1; // the request's first agent
    std::shared_ptr<const AgentSpawnRequest> deployed;
};

struct SpawnUnitsAISystemCommand
{
    AIConfig_Spawn config;
    SharedText actionID; // the spawning agent's id
    std::optional<AIConfig_Agent> agentConfig;
};

// Puts a damage order into effect, unless its source or target is gone or the source will die before the hit.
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
