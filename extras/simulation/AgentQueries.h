#pragma once
// Questions about one agent that this game never asks, for debuggers, tools and older callers.

#include "simulation/AISystem.h"

#include <string>

namespace Tzor::Simulation {

struct AgentData;
struct AIRegisters;

int GetCurrentShieldHealth(const AgentView& agent); // without a shield, the agent's health
IntVector2 GetVectorSize(const AgentView& agent);   // the agent's size as x and as y
int GetAttackWaitTicks(const AgentData& data);      // from one hit to the next

// The data id of the closest agent that this agent's last search for a target found, and the distance to it. An empty
// text and 0 if that agent is gone.
std::string ClosestDataID(const AISystem& match, const AgentView& agent);
int ClosestDistance(const AISystem& match, const AgentView& agent); // between the centres, less RANGE_BUFFER_RADIUS

// The agent's state in one line, for logs. Positions and moves are as the agent's own player sees them.
std::string LogInfo(const AISystem& match, const AgentView& agent);

// Looks for a target at once, as the instruction TARG does.
void Retarget(Match& match, AIRegisters& unit);

} // namespace Tzor::Simulation
