/*
 * Computes the outcome and timing of a hit from its order and the target's registers, without
 * applying it.
 */
#include "extras/simulation/DamageForecast.h"

#include "simulation/agents/AIDamageOrder.h"
#include "simulation/agents/AIRegisters.h"
#include "simulation/agents/StatusEffects.h"
#include "simulation/maths/AIMath.h"

#include <cmath>

namespace Tzor::Simulation {

bool DamageForecast::WillKillTarget(AIDamageOrder& order, const AIRegisters& target)
{
    // Damage equal to the health kills: 100 - 100 is below 1.
    return target.health - order.GetEffectiveDamageForTarget(target) < 1;
}

int DamageForecast::GetLoopDurationFromDamageOrder(const StatusEffect& effect, const AIDamageOrder& order)
{
    // A pointer to a member of damageConfig; null if hits don't cause the effect.
    const auto duration = effect.durations.ofHit;
    return duration ? AIMath::MilisecondsToTicks(order.damageConfig.*duration) : 0;
}

float DamageForecast::RoundTimeToNearestIntervalInSeconds(float seconds)
{
    constexpr float TICK_SECONDS = 0.033333335f;
    // For example, 0.05 seconds are 1.5 ticks, which become 2, or about 0.067 seconds.
    return seconds < 0 ? 0 : std::ceil(seconds / TICK_SECONDS) * TICK_SECONDS;
}

int DamageForecast::FrameFromTime(float seconds)
{
    return static_cast<int>(RoundTimeToNearestIntervalInSeconds(seconds) * AIMath::TICKS_PER_SECOND);
}

} // namespace Tzor::Simulation
