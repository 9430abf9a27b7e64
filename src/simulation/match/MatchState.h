#pragma once
// All that a tick of a match can change. A snapshot is a copy of this record, taken and restored between ticks. Copies
// share only data that never changes. Positions are always as the player in slot 0 sees them; LocalFrame turns them for
// a player in slot 1.
//
// Not part of it: the input log (a rollback must not forget what players did), mana reserved for unanswered plays, and
// lists that each tick rebuilds.

#include "simulation/agents/AIDamageOrder.h"
#include "simulation/agents/Agents.h"
#include "simulation/match/AISystemState.h"
#include "simulation/match/AIWorld.h"
#include "simulation/match/PendingCommand.h"
#include "simulation/maths/Pool.h"
#include "simulation/maths/SeededRandom.h"

#include <array>
#include <vector>

namespace Tzor::Simulation {

struct MatchState
{
    int totalTicks = 0;  // completed so far
    int agentIndex = 1;  // of the next agent
    int orderNumber = 1; // of the next damage order
    bool manaChanged = false;
    bool isOverTime = false;
    bool matchOver = false;

    AISystemState standing;
    SeededRandom random;
    AIWorld world;

    Agents agents;
    std::array<std::vector<int>, 2> towers; // by slot: indices in `agents`
    std::vector<SharedText> agentNames;     // of all agents that have been in the match, by AgentIndex

    Pool<AIDamageOrder> orders;
    std::vector<int> damageOrders; // accepted orders, by arrival: indices in `orders`
    std::vector<AIConfig_Transform> transforms;
    std::vector<PendingCommand> commands; // in the order in which they were queued
};

} // namespace Tzor::Simulation
