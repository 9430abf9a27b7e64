#pragma once
// An agent for code outside the simulation: read-only, with its team and positions as the local player sees them
// (LocalFrame.h). A view is cheap to copy and to keep; it finds its agent at each use. When the agent is gone, or there
// was none, the view is false and has the values of a new agent without stats.
//
// There is one method for each register (AIRegisters.def), named like it: PosX(), Health(), TargetID(). Methods that
// return another agent give its AgentIndex: AISystem::GetAgentFromID(view.TargetID()).

#include "simulation/agents/AIRegisters.h"
#include "simulation/match/LocalFrame.h"

#include <string>

namespace Tzor::Simulation {

class Match;
struct AIAgent;

class AgentView
{
public:
    AgentView() = default;
    AgentView(const Match& match, int agentIndex) : match(&match), agentIndex(agentIndex) {}

    explicit operator bool() const;
    bool operator==(const AgentView& other) const = default;

#define REGISTER(kind, member, Name, initial, copies)                                                                  \
    RegisterResult<RegisterKind::kind> Name() const                                                                    \
    {                                                                                                                  \
        return Frame().Turn<RegisterKind::kind>(Registers().member);                                                   \
    }
#include "simulation/agents/AIRegisters.def"
#undef REGISTER

    const AgentData& Data() const;
    // Like Data, for callers that keep the stats. Both give empty stats if the agent is gone.
    AgentDataPtr SharedData() const
    {
        return Registers().data;
    }
    const std::string& AgentID() const;
    const std::string& DataID() const
    {
        return Data().dataID;
    }
    int HordeIndex() const;
    int Team() const;
    int GetProgramSpeed() const; // percent
    int TicksLeft(const StatusEffect& effect) const;
    IntVector2 GetPosition() const;
    IntVector2 GetMoveToPosition() const; // after this tick's step

private:
    const AIAgent& Agent() const;
    const AIRegisters& Registers() const;
    LocalFrame Frame() const;

    const Match* match = nullptr;
    int agentIndex = 0;
};

} // namespace Tzor::Simulation
