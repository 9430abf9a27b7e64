/*
 * Keeps an agent's stats, saved copies, events and waits consistent for the behaviour programs.
 * Health and registeredHealth start out equal, while interrupt and interruptOverflow count waits
 * in hundredths of a tick. Clone and Copy are both generated from the list in AIRegisters.def.
 * SendEvent remembers the last event in lastEvent and uses it to drop some repeats.
 */
#include "simulation/agents/AIRegisters.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

namespace Tzor::Simulation {

namespace {

using GameplayCommon::MovementTypes;

// RESTORED values are copied by Clone and by Copy, ONLY_SAVED ones by Clone alone, NOT_SAVED ones
// by neither.
enum Copies
{
    RESTORED,
    ONLY_SAVED,
    NOT_SAVED
};

} // namespace

void AIRegisters::Reset()
{
    result = killFrame = moveX = moveY = interrupt = 0;
    pc = subroutine = charge = combo = 0;
}

void AIRegisters::ApplyData(int newSlot, int x, int y, const AgentDataPtr& newData)
{
    data = newData;
    attackType = data->range <= 2 ? MELEE : RANGED;
    health = registeredHealth = data->health;
    shield = registeredShield = data->shield;
    currentGridSpeed = data->gridSpeed;
    posX = x;
    posY = y;
    slot = newSlot;
    interactable = data->GetMoveType() < MovementTypes::SPELL;
    // Without a recharge time in the new stats, rechargeTime keeps its former value.
    if (data->shieldRechargeTime > 0)
        rechargeTime = data->shieldRechargeTime;
}

void AIRegisters::ClearTarget()
{
    targetDistance = NO_DISTANCE;
    targetID = lastTargetID = 0;
}

AIRegisters AIRegisters::Clone(const AIRegisters& registers)
{
    AIRegisters copy;
#define REGISTER(kind, member, Name, initial, copies)                                                                  \
    if constexpr (copies != NOT_SAVED)                                                                                 \
        copy.member = registers.member;
#include "simulation/agents/AIRegisters.def"
#undef REGISTER
    // These are declared outside the list, so they are copied by hand. originalRegisters stays
    // null in the record, and Copy brings none of the three back.
    copy.data = registers.data;
    copy.agentID = registers.agentID;
    return copy;
}

void AIRegisters::Copy(const AIRegisters& registers)
{
#define REGISTER(kind, member, Name, initial, copies)                                                                  \
    if constexpr (copies == RESTORED)                                                                                  \
        member = registers.member;
#include "simulation/agents/AIRegisters.def"
#undef REGISTER
}

void AIRegisters::SendEvent(Match& match, AIEventTypes type, const AIEventArg& argument)
{
    if (!match.GetAgentFromID(agentIndex))
        return;
    const auto last = static_cast<AIEventTypes>(lastEvent);
    switch (type) {
    case AIEventTypes::MOVE:
    case AIEventTypes::DEATH:
    case AIEventTypes::DEATH_DAMAGE:
        if (last == type)
            return;
        break;
    case AIEventTypes::HEALTH_UPDATED:
        if (data->GetMoveType() == MovementTypes::SPELL)
            return;
        break;
    case AIEventTypes::IDLE:
        // Posted directly, which leaves lastEvent untouched. An agent that goes idle after ATTACK
        // thus announces ATTACK_COMPLETE and then IDLE.
        if (last == AIEventTypes::ATTACK_END || last == AIEventTypes::ATTACK)
            match.Post(AIEventTypes::ATTACK_COMPLETE, this, AgentArg{agentIndex});
        if (last == type)
            return;
        break;
    default:
        break;
    }
    // Dropped events have returned by now, so they leave lastEvent and attacking alone. An event
    // other than ATTACK that gets here clears attacking.
    lastEvent = static_cast<int>(type);
    attacking = type == AIEventTypes::ATTACK;
    if (type == AIEventTypes::SPAWN_SPECIAL)
        match.Post(type, this, data->specialIdentifier);
    else if (std::holds_alternative<std::monostate>(argument))
        match.Post(type, this, AgentArg{agentIndex});
    else
        match.Post(type, this, argument);
}

void AIRegisters::SetAIState(Match& match, int state)
{
    if (state > 0 && aiState == 0)
        SendEvent(match, AIEventTypes::AWAKE);
    aiState = state;
}

void AIRegisters::ResetAttacks(Match& match)
{
    combo = 0;
    SendEvent(match, AIEventTypes::ATTACK_COMPLETE);
}

void AIRegisters::ResetCharge(Match& match)
{
    charge = 0;
    SendEvent(match, AIEventTypes::CHARGE_END);
}

void AIRegisters::ResetStealth(Match& match)
{
    stealth = 0;
    SendEvent(match, AIEventTypes::STEALTH_END);
}

void AIRegisters::AddInterrupt(int ticks)
{
    // Pays back time lost to rounding: at speed 130, a wait of 5 ticks goes 500, 370, 240, 110,
    // -20 and leaves 20 in interruptOverflow. Five such waits make 100, and the next wait is a
    // tick shorter.
    if (interruptOverflow > 99) {
        interruptOverflow -= 100;
        --ticks;
    }
    interrupt += ticks * 100;
}

void AIRegisters::Hold()
{
    AddInterrupt(1);
    // Steps back to the current instruction, so pc must already be past it.
    --pc;
}

void AIRegisters::CountInterrupt(const Match& match)
{
    if (interrupt == 0)
        return;
    // At speed 0, while stunned or frozen, the wait stands still.
    interrupt -= GetProgramSpeed(match);
    if (interrupt < 0) {
        interruptOverflow -= interrupt;
        interrupt = 0;
    }
}

int AIRegisters::GetEffectiveDamageRange() const
{
    // The program state comes before the agent type: a spell in SPAWN uses its spawn diameter, not
    // its splash.
    if (programIndex == AIAgent::SPAWN)
        return data->spawnDamageDiameter;
    if (programIndex == AIAgent::DEATH)
        return data->deathDamageDiameter;
    return data->agentType == AgentData::SPELL ? data->splashDiameter : data->range;
}

int AIRegisters::GetFullAttackTicks(const Match& match, const AIRegisters& target) const
{
    const int startWait = GetAttackStartWait();
    // The prediction takes in the target's movement and the wait before launch, since a moving
    // target changes the distance that the projectile has to cover.
    const int flight = AIMath::PredictProjectileTargetCoordinate(posX, posY, target.posX, target.posY, target.moveX,
                                                                 target.moveY, startWait, data->projectileSpeed)
                           .ticks;
    return flight + AIMath::IntPercent(startWait, GetProgramSpeed(match));
}

} // namespace Tzor::Simulation
