#pragma once
// Questions about one agent that this game never asks, for debuggers, tools and older callers. Positions are as the
// local player sees them: their own side is at small y.

#include "simulation/AISystem.h"

#include <string>

namespace Tzor::Simulation {

struct AgentData;
struct AIRegisters;

int GetCurrentShieldHealth(const AgentView& agent); // without a shield, the agent's health
IntVector2 GetVectorSize(const AgentView& agent);   // its size in both directions
int GetAttackWaitTicks(const AgentData& data);      // of a whole attack, before and after the hit

// The data id of the closest agent that this agent's last search for a target found, and the distance to it. An empty
// text and 0 if that agent is gone.
std::string ClosestDataID(const AISystem& match, const AgentView& agent);
int ClosestDistance(const AISystem& match, const AgentView& agent); // between their centres, less 100 units

// Everything that a developer wants to see in one line. Positions are seen from the agent's own side.
std::string LogInfo(const AISystem& match, const AgentView& agent);

// Looks for a target at once, as the instruction TARG does.
void Retarget(Match& match, AIRegisters& unit);

} // namespace Tzor::Simulation
