#pragma once
// All that changes about one agent: a unit, building, spell or tower. Behaviour programs work on it, searches and
// damage read it. Other agents refer to it by its AgentIndex and look it up each time (Match::GetAgentRegFromID), since
// it may be gone.
//
// Positions are simulation units in the frame of slot 0, times are ticks unless they say milliseconds. Code outside the
// simulation reads an AgentView, whose positions are as the local player sees them.

#include "simulation/agents/AgentIndexList.h"
#include "simulation/data/AgentData.h"
#include "simulation/match/AIEvent.h"
#include "simulation/maths/AIMath.h"
#include "simulation/maths/IntVector2.h"

#include <limits>
#include <memory>
#include <string>

namespace Tzor::Simulation {

class Match;
struct AIConfig_Damage;
struct AIConfig_Knockback;
struct StatusEffect;

enum class RegisterKind
{
    NUMBER,
    FLAG,
    AGENT,  // an AgentIndex; 0: none
    AGENTS, // a list of AgentIndex
    X,      // a coordinate
    Y,
    X_OR_NONE, // a coordinate, or 0 for none
    Y_OR_NONE,
    STEP, // a difference of coordinates
};

template <RegisterKind kind> struct RegisterType
{
    using Type = int;
};
template <> struct RegisterType<RegisterKind::FLAG>
{
    using Type = bool;
};
template <> struct RegisterType<RegisterKind::AGENTS>
{
    using Type = AgentIndexList;
};

struct AIRegisters
{
    static constexpr int NO_DISTANCE = std::numeric_limits<int>::max();
    static constexpr int KILL_FRAME_BUFFER = 60; // an expected death that is this many ticks late is forgotten
    static constexpr int TAILWIND_LIMIT = 3;

    enum AttackTypes
    {
        NONE,
        MELEE,
        RANGED
    };

#define REGISTER(kind, member, Name, initial, copies) RegisterType<RegisterKind::kind>::Type member = initial;
#include "simulation/agents/AIRegisters.def"
#undef REGISTER

    AgentDataPtr data;                                    // never null once the agent is made
    std::shared_ptr<const std::string> agentID;           // the agent's name in stored states and in logs
    std::shared_ptr<const AIRegisters> originalRegisters; // saved at a transformation, null otherwise

    // -- Construction and resetting: AIRegisters.cpp

    // Resets the program and its counters when the unit turns into another or back. Health, position and status effects
    // stay.
    void Reset();
    // Gives the agent these stats and full health, at that position. Leaves spawnX and spawnY alone.
    void ApplyData(int slot, int x, int y, const AgentDataPtr& data);
    void ClearTarget();
    // Clone makes the record that a transformation saves, and Copy restores it. AIRegisters.def says which values they
    // copy.
    static AIRegisters Clone(const AIRegisters& registers);
    void Copy(const AIRegisters& registers);

    // -- Events, waits and the timing of attacks: AIRegisters.cpp

    // Posts an event about this agent, unless the agent is outside the match. Some events aren't posted twice in a row.
    // Without an argument, the event's `arg` is this agent.
    void SendEvent(Match& match, AIEventTypes type, const AIEventArg& argument = {});
    void SetAIState(Match& match, int state);
    void ResetAttacks(Match& match);
    void ResetCharge(Match& match);
    void ResetStealth(Match& match);

    void AddInterrupt(int ticks); // the program waits for that many ticks
    void Hold();                  // the program runs the same instruction again in the next tick
    void CountInterrupt(const Match& match);

    IntVector2 GetPosition() const
    {
        return {posX, posY};
    }
    int GetRadius() const
    {
        return AIMath::GetSizeRadius(data->size);
    }
    int GetEffectiveDamageRange() const; // a diameter in tiles, for the current program state
    // The ticks of an attack before and after its hit. All code that times attacks must use these.
    int GetAttackStartWait() const
    {
        return data->GetAttackStartWaitTicks();
    }
    int GetAttackEndWait() const
    {
        return data->GetAttackEndWaitTicks();
    }
    // Ticks until an attack that starts now reaches the target.
    int GetFullAttackTicks(const Match& match, const AIRegisters& target) const;

    // -- Damage and death: AIRegistersHealth.cpp. Sources are agent indexes.

    // Registers damage that will land in that tick. True if it will kill the agent.
    bool RegisterDamage(Match& match, int sourceID, int damage, int tick, bool immune);
    // Lets damage land. True if it killed the agent; the death program has then run its first tick.
    bool ApplyDamage(Match& match, int sourceID, int damage, bool immune);
    void RegisterKill(Match& match, int killerID, int tick);
    void CancelKill()
    {
        killFrame = killAgentID = 0;
    }
    void CancelAttack(Match& match);
    void ApplyKill(Match& match, bool force);
    void BeginDeath(Match& match); // frees a building's cell, and cancels attacks except for projectiles in flight

    // -- Status effects: StatusEffects.cpp; SetKnockback and MoveByKnockback: AIRegistersKnockback.cpp

    // The time is in ticks. A shorter effect never replaces a longer one.
    void StartEffect(Match& match, const StatusEffect& effect, int ticks);
    // Starts those effects of the hit that last at least a tick and can reach the unit.
    void TakeEffects(Match& match, const AIConfig_Damage& hit);
    // Counts all effects down, in their order. False if a freeze or stun still runs, which ends the agent's tick.
    bool CountEffects(Match& match);
    void ClearCounts(Match& match); // ends the status effects that don't outlast a transformation
    // Called when the program state changes. Ends the program's waits, and status effects that don't outlast a state.
    void ClearDelays(Match& match);
    int GetProgramSpeed(const Match& match) const; // percent; 0 while stunned or frozen

    // Starts a knockback, unless a longer one is running. With distanceYOnly, also sets the origin of the push in
    // `config`.
    void SetKnockback(AIConfig_Knockback& config);
    void MoveByKnockback();

    // -- Passives and transformation: AIRegistersPassives.cpp

    void ExecutePassives(Match& match); // once per tick in the program state ACT, after the program
    void ApplyTransformation(Match& match, const AgentDataPtr& data, int ticks);
    void RevertTransformation(Match& match, bool reapply);
};

} // namespace Tzor::Simulation
