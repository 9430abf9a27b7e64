// Effects on an agent that last some ticks: how they begin, run and end.

#include "simulation/agents/AIRegisters.h"
#include "simulation/data/AIConfig.h"
#include "simulation/match/AIWorld.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <cstdlib>

namespace Tzor::Simulation {

namespace {

constexpr int KNOCKBACK_STOP = 4; // ticks that a pushed agent stands still at the end

// Begins an effect whose remaining ticks are in one counter. A running effect is never cut short:
// with 20 ticks left, 15 are ignored without an event, while 30 set the counter to 30, not 50.
void StartEffect(Match& match, AIRegisters& unit, int AIRegisters::*counter, int ticks, AIEventTypes event)
{
    if (ticks < unit.*counter)
        return;
    unit.SendEvent(match, event);
    unit.*counter = ticks;
}

// What a stun does, and a freeze likewise: attacks under way wait for its end, and charge, stealth and combo are lost.
void StartStun(Match& match, AIRegisters& unit, int AIRegisters::*counter, int ticks)
{
    unit.SendEvent(match, AIEventTypes::STUN_START);
    unit.SendEvent(match, AIEventTypes::ATTACK_COMPLETE);
    // Orders move only by the time that is added, as the running effect has already moved them.
    // With 15 ticks left, a stun of 30 moves an order from tick 140 to 155. The counter must
    // therefore keep its old value until this loop is done.
    match.ForEachOrderOf(unit.agentIndex, [&](AIDamageOrder& order) {
        if (order.tick > match.TotalTicks())
            order.tick += ticks - unit.*counter;
    });
    unit.charge = 0;
    unit.SendEvent(match, AIEventTypes::CHARGE_END);
    unit.ResetStealth(match);
    unit.combo = 0;
    unit.*counter = ticks;
}

// True in the tick in which the effect ends.
bool CountDown(int& counter)
{
    // The first test keeps an idle counter at 0, so that it neither goes negative nor reports an
    // end again.
    return counter > 0 && --counter == 0;
}

void MoveByKnockback(Match& match, AIRegisters& unit)
{
    if (unit.knockbackCount <= 0)
        return;
    // Counted before moving: a push of 9 ticks moves the agent at counts 8, 7, 6 and 5, drops the
    // step at 4 and reports its end at 0.
    const bool ends = CountDown(unit.knockbackCount);
    if (unit.knockbackCount > KNOCKBACK_STOP) {
        unit.posX += unit.knockbackX;
        unit.posY += unit.knockbackY;
        unit.knockbackX = AIMath::IntSubtractMult(unit.knockbackX, unit.decay);
        unit.knockbackY = AIMath::IntSubtractMult(unit.knockbackY, unit.decay);
    } else if (unit.knockbackCount == KNOCKBACK_STOP) {
        unit.knockbackX = unit.knockbackY = 0;
    }
    if (ends)
        unit.SendEvent(match, AIEventTypes::STUN_END);
}

// Both parts of the step get the length of the longer one.
IntVector2 MakeDiagonal(IntVector2 step, int team)
{
    // A part of 0 has no direction, so the team decides: (0, -30) becomes (-30, -30) for team 0
    // and (30, -30) for others.
    const int limit = team != 0 ? 0 : 1;
    const int signX = step.x < limit ? -1 : 1;
    const int signY = step.y < limit ? -1 : 1;
    const int length = std::max(step.x * signX, step.y * signY);
    return {signX * length, signY * length};
}

} // namespace

void AIRegisters::SetImmune(Match& match, int ticks)
{
    StartEffect(match, *this, &AIRegisters::immuneCount, ticks, AIEventTypes::IMMUNE_START);
}

void AIRegisters::SetStone(Match& match, int ticks)
{
    StartEffect(match, *this, &AIRegisters::stoneCount, ticks, AIEventTypes::STONE_START);
}

void AIRegisters::SetTailwind(Match& match, int ticks)
{
    StartEffect(match, *this, &AIRegisters::tailwindCount, ticks, AIEventTypes::TAILWIND_START);
}

void AIRegisters::SetWeb(Match& match, int ticks)
{
    StartEffect(match, *this, &AIRegisters::webCount, ticks, AIEventTypes::WEB_START);
}

void AIRegisters::SetBoost(Match& match, int ticks)
{
    // StartEffect tests this too, but a boost that is ignored mustn't change the orders either.
    if (ticks < boostCount)
        return;
    match.ForEachOrderOf(agentIndex, [&](AIDamageOrder& order) { order.AdjustTickOnBoost(match, true); });
    StartEffect(match, *this, &AIRegisters::boostCount, ticks, AIEventTypes::BOOST_START);
}

void AIRegisters::SetSlow(Match& match, int ticks)
{
    if (ticks < slowCount)
        return;
    match.ForEachOrderOf(agentIndex, [&](AIDamageOrder& order) { order.AdjustTickOnSlow(match, true); });
    StartEffect(match, *this, &AIRegisters::slowCount, ticks, AIEventTypes::SLOW_START);
}

void AIRegisters::SetStun(Match& match, int ticks)
{
    if (ticks >= stunCount)
        StartStun(match, *this, &AIRegisters::stunCount, ticks);
}

void AIRegisters::SetFreeze(Match& match, int ticks)
{
    if (ticks < freezeCount)
        return;
    ClearTarget();
    StartStun(match, *this, &AIRegisters::freezeCount, ticks);
}

void AIRegisters::SetKnockback(AIConfig_Knockback& config)
{
    // A force of 100 with a decay of 20 gives 5 + 4 = 9 ticks.
    const int ticks = std::abs((FInt(config.force) / FInt(config.decay)).IntValue() + KNOCKBACK_STOP);
    if (ticks < knockbackCount)
        return;
    // Puts the source in the agent's own column at the field's edge, so that the push runs along
    // Y. This changes the caller's config.
    if (config.distanceYOnly) {
        config.posX = posX;
        config.posY = config.team != 0 ? AIWorld::SIM_HEIGHT : 0;
    }
    IntVector2 step = AIMath::GetKnockbackComponents(config.posX, config.posY, posX, posY, config.force);
    // Without a direction the whole force goes along Y, towards lower values unless the team is 0.
    if (step == IntVector2{0, 0} && config.distanceYOnly)
        step.y = config.team != 0 ? -config.force : config.force;
    else if (config.diagonal)
        step = MakeDiagonal(step, config.team);
    knockbackX = step.x;
    knockbackY = step.y;
    decay = config.decay;
    knockbackCount = ticks;
}

// Counts the effects down by a tick and returns whether the agent is free of freeze and stun.
// Knockback doesn't affect the result.
bool AIRegisters::CountEffects(Match& match)
{
    if (CountDown(boostCount)) {
        match.ForEachOrderOf(agentIndex, [&](AIDamageOrder& order) { order.AdjustTickOnBoost(match, false); });
        SendEvent(match, AIEventTypes::BOOST_END);
    }
    if (CountDown(stoneCount))
        SendEvent(match, AIEventTypes::STONE_END);
    MoveByKnockback(match, *this);
    if (CountDown(immuneCount))
        SendEvent(match, AIEventTypes::IMMUNE_END);
    if (CountDown(slowCount)) {
        match.ForEachOrderOf(agentIndex, [&](AIDamageOrder& order) { order.AdjustTickOnSlow(match, false); });
        SendEvent(match, AIEventTypes::SLOW_END);
    }
    if (CountDown(transformCount))
        RevertTransformation(match, false);
    if (CountDown(tailwindCount))
        SendEvent(match, AIEventTypes::TAILWIND_END);
    if (CountDown(webCount))
        SendEvent(match, AIEventTypes::WEB_END);
    // Freeze comes first and returns early, so a stun waits for it: a freeze of 10 and a stun of 5
    // are both over at the 14th call.
    for (int AIRegisters::*counter : {&AIRegisters::freezeCount, &AIRegisters::stunCount}) {
        if (CountDown(this->*counter))
            SendEvent(match, AIEventTypes::STUN_END);
        if (this->*counter > 0)
            return false;
    }
    return true;
}

} // namespace Tzor::Simulation
