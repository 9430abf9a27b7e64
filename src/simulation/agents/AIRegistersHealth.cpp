// Damage and death of an agent. Damage is registered when an attack is committed, so that others don't choose a target
// that is as good as dead, and applied when the attack lands.

#include "simulation/agents/AIAgent.h"
#include "simulation/agents/AIRegisters.h"
#include "simulation/match/Match.h"

#include <algorithm>

namespace Tzor::Simulation {

namespace {

// Leaves 1 point of health to an agent that mustn't die.
void Spare(AIRegisters& unit)
{
    unit.CancelKill();
    unit.health = unit.registeredHealth = 1;
}

int LimitHealth(int health, int maximum, bool immune)
{
    return health < 1 && immune ? 1 : std::min(health, maximum);
}

} // namespace

bool AIRegisters::RegisterDamage(Match& match, int sourceID, int damage, int tick, bool immune)
{
    // Damage beyond what is left of the shield is lost.
    if (registeredShield < 1)
        registeredHealth = LimitHealth(registeredHealth - damage, data->health, immune);
    else
        registeredShield = std::min(std::max(registeredShield - damage, 0), data->shield);
    if (registeredHealth > 0 || sourceID == agentIndex)
        return false;
    RegisterKill(match, sourceID, tick);
    return true;
}

bool AIRegisters::ApplyDamage(Match& match, int sourceID, int damage, bool immune)
{
    lastDamagerID = sourceID;
    if (shield < 1) {
        health -= damage;
        if (damage < 0)
            SendEvent(match, AIEventTypes::HEAL, 0);
        health = LimitHealth(health, data->health, immune);
        if (damage < 0 && health > 0)
            killFrame = 0;
    } else {
        shield -= damage;
        if (shield < 0) {
            shield = 0;
            SendEvent(match, AIEventTypes::SHIELD_DEPLETED, 0);
        }
        shield = std::min(shield, data->shield);
    }
    if (data->shieldRechargeTime > 0)
        rechargeTime = 0;
    if (health > 0)
        return false;
    ApplyKill(match, false);
    return true;
}

void AIRegisters::RegisterKill(Match& match, int killerID, int tick)
{
    if (immuneCount >= 1) {
        Spare(*this);
        return;
    }
    if (killFrame != 0 && tick >= killFrame)
        return;
    // The attack that was to kill this agent later would now hit a dead target, so it is called off.
    if (match.IsValidAgentID(killAgentID))
        match.GetAgentRegFromID(killAgentID)->CancelAttack(match);
    killAgentID = killerID;
    killFrame = tick;
}

void AIRegisters::CancelAttack(Match& match)
{
    SendEvent(match, AIEventTypes::CANCEL_ATTACK);
    match.RemoveDamagerOrdersBy(agentIndex);
}

void AIRegisters::ApplyKill(Match& match, bool force)
{
    if (immuneCount >= 1 && !force) {
        Spare(*this);
        return;
    }
    AIAgent* agent = match.GetAgentFromID(agentIndex);
    if (!agent || programIndex == AIAgent::DEATH || !agent->CountDeath(match.TotalTicks()))
        return;
    agent->ChangeProgram(match, AIAgent::DEATH);
    agent->Execute(match);
}

void AIRegisters::BeginDeath(Match& match)
{
    if (data->GetMoveType() == GameplayCommon::MovementTypes::BUILDING)
        match.state.world.RemoveBuildingFromOccupied(AIWorld::GridToSnap(GetPosition()));
    killFrame = match.TotalTicks();
    match.RemoveDamagerOrdersBy(agentIndex);
}

} // namespace Tzor::Simulation
