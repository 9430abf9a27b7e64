#pragma once
// What a hit on its way will do, and when. For games of the house that show hits before they land; this one shows them
// when they do.

namespace Tzor::Simulation {

struct AIDamageOrder;
struct AIRegisters;
struct StatusEffect;

namespace DamageForecast {

bool WillKillTarget(AIDamageOrder& order, const AIRegisters& target);

// For how many ticks the hit brings that effect; 0 for one that hits don't bring.
int GetLoopDurationFromDamageOrder(const StatusEffect& effect, const AIDamageOrder& order);

// The time up to the next whole tick; 0 for a negative time. In floating point, so not for rules of the match.
float RoundTimeToNearestIntervalInSeconds(float seconds);
int FrameFromTime(float seconds);

} // namespace DamageForecast

} // namespace Tzor::Simulation
