// What an acting agent does besides its program, and what a transformation does to it.

#include "simulation/agents/AIAgent.h"
#include "simulation/agents/AIRegisters.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

namespace Tzor::Simulation {

namespace {

constexpr int PASSIVE_DAMAGE_LIMIT = 30; // ticks without damage between two pulses
constexpr int TAILWIND_DURATION = 132;   // milliseconds

// If an agent was expected to die but is still alive after a while, lets others target it again.
void ForgetMissedDeath(const Match& match, AIRegisters& unit)
{
    if (unit.registeredHealth < 1 && unit.health > 0 && unit.killFrame == 0)
        unit.killFrame = match.TotalTicks();
    if (unit.killFrame > 0 && unit.killFrame + AIRegisters::KILL_FRAME_BUFFER < match.TotalTicks()) {
        unit.killFrame = 0;
        unit.registeredHealth = unit.health;
    }
}

// Ages the agent by a tick, and returns whether that ends its life. Spells end when their lifetime is over; all others
// lose health every second, so that no health is left at the end of their lifetime.
bool IsWorn(Match& match, AIRegisters& unit)
{
    const AgentDataPtr data = unit.data;
    if (data->agentType == AgentData::SPELL)
        return ++unit.lifetimeCount >= AIMath::MilisecondsToTicks(data->lifetime);
    if (unit.lifetimeCount <= 0)
        unit.lifetimeCount += 3000;
    unit.lifetimeCount -= 100;
    if (unit.lifetimeCount > 0)
        return false;
    const int damage = (FInt(data->health) / (FInt(data->lifetime) / 1000)).IntValue();
    unit.RegisterDamage(match, unit.agentIndex, damage, match.TotalTicks(), false);
    unit.ApplyDamage(match, unit.agentIndex, damage, false);
    return unit.health < 1;
}

void RechargeShield(Match& match, AIRegisters& unit)
{
    unit.rechargeTime += AIMath::MILISECONDS_PER_TICK;
    if (unit.rechargeTime < unit.data->shieldRechargeTime)
        return;
    unit.shield = unit.registeredShield = unit.data->shield;
    unit.SendEvent(match, AIEventTypes::HEALTH_UPDATED, unit.health);
    unit.SendEvent(match, AIEventTypes::SHIELD_RECHARGE, unit.shield);
}

void SendPulse(Match& match, AIRegisters& unit, const AIDamageOrder& order, AIEventTypes event)
{
    unit.SendEvent(match, AIEventTypes::DAMAGE_ORDER, &order);
    match.QueueDamageOrder(order);
    unit.SendEvent(match, event);
}

void PulseTailwind(Match& match, AIRegisters& unit)
{
    AIConfig_Damage config(match, unit, unit, -1);
    config.tailwindDuration = TAILWIND_DURATION;
    config.sizeDiameter = unit.data->tailwindDiameter;
    AIDamageOrder order(match, unit, unit, config, 1, 0, false, 0);
    order.sourceConfig.targetFriendly = 1;
    SendPulse(match, unit, order, AIEventTypes::TAILWIND_HIT);
}

void PulseDamage(Match& match, AIRegisters& unit)
{
    AIConfig_Damage config(match, unit, unit, -1);
    config.sizeDiameter = unit.data->passiveDamageDiameter;
    config.damage = unit.data->passiveDamage;
    AIDamageOrder order(match, unit, unit, config, 1, 0, false, 0);
    order.sourceConfig.targetType = unit.data->passiveDamageTargetType;
    order.sourceConfig.knockbackConfig.reset();
    order.showSplash = false;
    SendPulse(match, unit, order, AIEventTypes::PASSIVE_DAMAGE_HIT);
}

} // namespace

void AIRegisters::ExecutePassives(Match& match)
{
    ForgetMissedDeath(match, *this);
    if (data->lifetime > 0 && IsWorn(match, *this)) {
        ApplyKill(match, false);
        return;
    }
    if (data->instantLifetime >= 1 && ++instantLifetimeCount >= AIMath::MilisecondsToTicks(data->instantLifetime)) {
        ApplyKill(match, false);
        return;
    }
    if (data->shieldRechargeTime > 0 && rechargeTime < data->shieldRechargeTime)
        RechargeShield(match, *this);
    if (data->tailwindDiameter > 0) {
        if (tailwindTime == 0)
            PulseTailwind(match, *this);
        tailwindTime = tailwindTime < TAILWIND_LIMIT ? tailwindTime + 1 : 0;
    }
    if (data->passiveDamage >= 1) {
        if (passiveDamageTime == 0)
            PulseDamage(match, *this);
        passiveDamageTime = passiveDamageTime < PASSIVE_DAMAGE_LIMIT ? passiveDamageTime + 1 : 0;
    }
}

void AIRegisters::ApplyTransformation(Match& match, const AgentDataPtr& newData, int ticks)
{
    if (ticks < transformCount || programIndex == AIAgent::DEATH) // it may have died while other agents had their turn
        return;
    if (transformCount > 0)
        RevertTransformation(match, true);
    ClearCounts(match);
    staticTargetX = staticTargetY = 0; // before the copy, so that they are also 0 after the unit turns back
    originalRegisters = std::make_shared<const AIRegisters>(Clone(*this));
    spawnX = spawnY = 0;
    Reset();
    ApplyData(slot, posX, posY, newData);
    transformCount = ticks;
    if (AIAgent* agent = match.GetAgentFromID(agentIndex))
        agent->ChangeProgram(match, AIAgent::ACT);
    SendEvent(match, AIEventTypes::TRANSFORM, SpawnedAgentData{data.get(), slot, spawnX, spawnY});
}

void AIRegisters::RevertTransformation(Match& match, bool reapply)
{
    if (!originalRegisters)
        return;
    const IntVector2 position = GetPosition();
    const auto original = std::move(originalRegisters);
    originalRegisters = nullptr;
    ClearCounts(match);
    Reset();
    ApplyData(slot, position.x, position.y, original->data);
    Copy(*original);
    posX = position.x;
    posY = position.y;
    AIAgent* agent = match.GetAgentFromID(agentIndex);
    if (!reapply && agent)
        agent->ChangeProgram(match, AIAgent::ACT);
    SendEvent(match, AIEventTypes::TRANSFORM_REVERT, SpawnedAgentData{data.get(), slot, spawnX, spawnY});
}

} // namespace Tzor::Simulation
