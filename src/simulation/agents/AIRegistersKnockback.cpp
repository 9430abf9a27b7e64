// How an agent is pushed about. The knockback's row among the status effects is in StatusEffects.cpp.

#include "simulation/agents/AIRegisters.h"
#include "simulation/data/AIConfig.h"
#include "simulation/match/AIWorld.h"
#include "simulation/maths/AIMath.h"

#include <cstdlib>

namespace Tzor::Simulation {

namespace {

constexpr int KNOCKBACK_STOP = 4; // ticks that a pushed agent stands still at the end

// Makes both parts of the step as long as the longer one.
IntVector2 MakeDiagonal(IntVector2 step, int team)
{
    const int limit = team != 0 ? 0 : 1;
    const int signX = step.x < limit ? -1 : 1;
    const int signY = step.y < limit ? -1 : 1;
    const int length = std::max(step.x * signX, step.y * signY);
    return {signX * length, signY * length};
}

} // namespace

void AIRegisters::SetKnockback(AIConfig_Knockback& config)
{
    const int ticks = std::abs((FInt(config.force) / FInt(config.decay)).IntValue() + KNOCKBACK_STOP);
    if (ticks < knockbackCount)
        return;
    if (config.distanceYOnly) {
        config.posX = posX;
        config.posY = config.team != 0 ? AIWorld::SIM_HEIGHT : 0;
    }
    IntVector2 step = AIMath::GetKnockbackComponents(config.posX, config.posY, posX, posY, config.force);
    if (step == IntVector2{0, 0} && config.distanceYOnly)
        step.y = config.team != 0 ? -config.force : config.force;
    else if (config.diagonal)
        step = MakeDiagonal(step, config.team);
    knockbackX = step.x;
    knockbackY = step.y;
    decay = config.decay;
    knockbackCount = ticks;
}

void AIRegisters::MoveByKnockback()
{
    if (knockbackCount > KNOCKBACK_STOP) {
        posX += knockbackX;
        posY += knockbackY;
        knockbackX = AIMath::IntSubtractMult(knockbackX, decay);
        knockbackY = AIMath::IntSubtractMult(knockbackY, decay);
    } else if (knockbackCount == KNOCKBACK_STOP) {
        knockbackX = knockbackY = 0;
    }
}

} // namespace Tzor::Simulation
