/*
 * Answers questions from an agent's view and keeps no state of its own. Where another agent is
 * involved, the match is needed too, since the view holds just that agent's id and GetAgentFromID
 * finds the agent. Retarget differs: it runs an instruction on the unit's registers.
 */
#include "extras/simulation/AgentQueries.h"

#include "simulation/programs/Instructions.h"

#include <fmt/format.h>

namespace Tzor::Simulation {

int GetCurrentShieldHealth(const AgentView& agent)
{
    // One of the two, not their sum: a shield of 200 over a health of 500 gives 200.
    return agent.Shield() > 0 ? agent.Shield() : agent.Health();
}

IntVector2 GetVectorSize(const AgentView& agent)
{
    return {agent.Data().size, agent.Data().size};
}

int GetAttackWaitTicks(const AgentData& data)
{
    // The division drops the remainder, so less than one tick gives 0.
    return data.hitSpeed / AIMath::MILISECONDS_PER_TICK;
}

std::string ClosestDataID(const AISystem& match, const AgentView& agent)
{
    return match.GetAgentFromID(agent.ClosestID()).DataID();
}

int ClosestDistance(const AISystem& match, const AgentView& agent)
{
    const AgentView closest = match.GetAgentFromID(agent.ClosestID());
    const IntVector2 way = closest.GetPosition() - agent.GetPosition();
    // The view is tested only here, so the distance computed from an agent that is gone is never
    // returned.
    return closest ? AIMath::GridDistance(way.x, way.y, 0, 0) : 0;
}

std::string LogInfo(const AISystem& match, const AgentView& agent)
{
    const LocalFrame own(agent.Team());
    const IntVector2 position = own.Turn(agent.GetPosition());
    return fmt::format("{}({}) [P:{},{},M:{},{},R:{},H:{},T:{},D:{}]", agent.DataID(), agent.AgentID(), position.x,
                       position.y, own.Turn<RegisterKind::STEP>(agent.MoveX()),
                       own.Turn<RegisterKind::STEP>(agent.MoveY()), agent.RegisteredHealth(), agent.Health(),
                       match.GetAgentFromID(agent.TargetID()).AgentID(), agent.TargetDistance());
}

void Retarget(Match& match, AIRegisters& unit)
{
    AICommand_Target(match, unit, 0);
}

} // namespace Tzor::Simulation
