/*
 * Switches an agent to its death program and runs that at once; a missing or already dying agent
 * is left alone.
 */
#include "extras/simulation/AIKillOrder.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/match/Match.h"

namespace Tzor::Simulation {

void AIKillOrder::ApplyKill(Match& match)
{
    wasExecuted = true;
    AIAgent* agent = match.GetAgentFromID(agentId);
    if (!agent || agent->registers.programIndex == AIAgent::DEATH)
        return;
    agent->ChangeProgram(match, AIAgent::DEATH);
    agent->Execute(match);
}

} // namespace Tzor::Simulation
