/*
 * Moves an offset along straight lines between random points, one line per cycle. ApplyShake sets
 * the amplitude and the length and number of cycles; OnLateUpdate then advances the time, ends
 * cycles that are over and places finalPos on the current line. Through needsPoint,
 * ChooseNextPoint runs once after a cycle has changed.
 */
#include "camera/Shake.h"

#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

static const Engine::ComponentClasses<Shake> shakeClass;

void Shake::ApplyShake(float totalShakes, float decay, float shakeSpeed, const glm::vec3& shakeAmplitude)
{
    amplitude = shakeAmplitude;
    decayRate = decay;
    // Five shakes with returnToCentre give 2.5, which makes three cycles, since a remainder above
    // 0 still gets a whole one.
    cyclesLeft = returnToCentre ? totalShakes / 2 : totalShakes;
    cycleLength = shakeSpeed > 0 ? 12 / shakeSpeed * timeScale : 0;
    cycleTime = 0;
    lastTime = Engine::Clock::Instance().RealTime();
    needsPoint = true;
    isShaking = cycleLength > 0;
}

void Shake::OnLateUpdate()
{
    if (!isShaking)
        return;
    const double now = Engine::Clock::Instance().RealTime();
    cycleTime += static_cast<float>(now - std::exchange(lastTime, now));
    while (cycleTime > cycleLength) { // a long frame may hold several cycles
        cycleTime -= cycleLength;
        // With a decay of 0.5 and a factor of 0.1 each cycle is 5% shorter than the last: 0.5 s,
        // then 0.475 s.
        if (decayTime)
            cycleLength -= decayTimeFactor * cycleLength * (1 - decayRate);
        amplitude *= decayRate;
        isShaking = --cyclesLeft > 0;
        needsPoint = true;
        if (!isShaking)
            return;
    }
    if (std::exchange(needsPoint, false))
        ChooseNextPoint();

    float share = Engine::InverseLerp(0, cycleLength, cycleTime);
    if (returnToCentre)
        share = Engine::PingPong(2 * share, 1);
    finalPos = Engine::Lerp(from, to, squarePercent ? share * share : share);
}

void Shake::ChooseNextPoint()
{
    using Engine::Random::Range;
    const glm::vec3 point{Range(-1.f, 1.f), Range(-1.f, 1.f), Range(-1.f, 1.f)};
    // Starts where the offset is now, not at the old target, which a long frame may have skipped.
    from = finalPos;
    to = (normalizeShake ? Engine::Normalized(point) : point) * amplitude;
}
