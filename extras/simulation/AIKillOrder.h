#pragma once
// A unit's death that is due at a tick. For other games of the house, whose tools kill units. No rule of this game
// makes such an order, and a match doesn't store it, so its maker must apply it between ticks.

#include "simulation/agents/AIDamageOrder.h"

namespace Tzor::Simulation {

struct AIKillOrder
{
    int agentId = 0; // AgentIndex
    int slot = 0;
    int tick = 0;
    AIDamageOrder damageOrder; // that caused it
    bool wasExecuted = false;

    // Calls off the agent's attacks and runs its death at once, unless it is dying already.
    void ApplyKill(Match& match);
};

} // namespace Tzor::Simulation
