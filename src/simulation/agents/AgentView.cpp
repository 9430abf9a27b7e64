/*
 * Getters look the agent up anew at each call through Agent(). If nothing is found, they read a
 * shared placeholder, so they need no null check of the agent. Values that depend on the side go
 * through a LocalFrame built from the match's local priority, or from 0 without a match.
 */
#include "simulation/agents/AgentView.h"

#include "simulation/agents/StatusEffects.h"
#include "simulation/match/Match.h"

namespace Tzor::Simulation {

namespace {

// The agent that a view reads when its own is gone.
const AIAgent& Nobody()
{
    static const AIAgent nobody = [] {
        AIAgent agent;
        // Data() and AgentID() dereference these pointers unchecked, so neither may stay null.
        agent.registers.data = std::make_shared<const AgentData>();
        agent.registers.agentID = std::make_shared<const std::string>();
        return agent;
    }();
    return nobody;
}

} // namespace

AgentView::operator bool() const
{
    // Stricter than Agent(), which uses FindRecord: between Unregister and Release the view is
    // false but still reads the agent's own values.
    return match && match->state.agents.Find(agentIndex);
}

const AIAgent& AgentView::Agent() const
{
    const AIAgent* agent = match ? match->state.agents.FindRecord(agentIndex) : nullptr;
    return agent ? *agent : Nobody();
}

const AIRegisters& AgentView::Registers() const
{
    return Agent().registers;
}
LocalFrame AgentView::Frame() const
{
    return LocalFrame(match ? match->localPriority : 0);
}
const AgentData& AgentView::Data() const
{
    return *Registers().data;
}
const std::string& AgentView::AgentID() const
{
    return *Registers().agentID;
}
int AgentView::HordeIndex() const
{
    return Agent().hordeIndex;
}
int AgentView::Team() const
{
    return Frame().SlotToTeam(Slot());
}
int AgentView::GetProgramSpeed() const
{
    return match ? Registers().GetProgramSpeed(*match) : 0;
}
int AgentView::TicksLeft(const StatusEffect& effect) const
{
    return Registers().*effect.ticksLeft;
}
IntVector2 AgentView::GetPosition() const
{
    return {PosX(), PosY()};
}
IntVector2 AgentView::GetMoveToPosition() const
{
    return {PosX() + MoveX(), PosY() + MoveY()};
}

} // namespace Tzor::Simulation
