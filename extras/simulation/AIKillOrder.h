#pragma once
// A unit's death that is due at a tick, for tools of our other games that kill units. No rule of this game makes such
// an order, and a match doesn't store it, so the tool must apply it between ticks.

#include "simulation/agents/AIDamageOrder.h"

namespace Tzor::Simulation {

struct AIKillOrder
{
    int agentId = 0; // AgentIndex
    int slot = 0;
    int tick = 0;
    AIDamageOrder damageOrder; // the damage that causes the death
    bool wasExecuted = false;

    // Calls off the agent's attacks and runs its death at once, unless it is already dying.
    void ApplyKill(Match& match);
};

} // namespace Tzor::Simulation
