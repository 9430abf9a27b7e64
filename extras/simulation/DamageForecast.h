#pragma once
// What a hit that is under way will do, and when. For those of our games that show hits before they land; this game
// shows a hit when it lands.

namespace Tzor::Simulation {

struct AIDamageOrder;
struct AIRegisters;
struct StatusEffect;

namespace DamageForecast {

bool WillKillTarget(AIDamageOrder& order, const AIRegisters& target);

// How many ticks the effect lasts after the hit; 0 for an effect that hits don't cause.
int GetLoopDurationFromDamageOrder(const StatusEffect& effect, const AIDamageOrder& order);

// The time rounded up to whole ticks, in seconds or as a number of ticks; 0 for a negative time. Computed in floating
// point, so not for rules of the match.
float RoundTimeToNearestIntervalInSeconds(float seconds);
int FrameFromTime(float seconds);

} // namespace DamageForecast

} // namespace Tzor::Simulation
