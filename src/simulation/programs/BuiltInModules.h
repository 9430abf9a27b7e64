#pragma once
// Makes the programs of units for which the library has no module, from the units' stats.

#include "simulation/programs/AIProgram.h"

namespace Tzor::Simulation {

struct AgentData;

// Empty for a state other than DEPLOY, SPAWN, ACT and DEATH.
AIProgram BuildBuiltInProgram(const AgentData& data, int state);

// Whether a hit of the unit in that state would do anything.
bool CanCreateDamageOrder(const AgentData& data, int state);

} // namespace Tzor::Simulation
