/*
 * ApplyShake sets the time and strength, and each late update spends them: it swaps the target's
 * last random offset for a new one, then multiplies the amplitude by the decay.
 */
#include "extras/camera/CamShake.h"

#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

static const Engine::ComponentClasses<CamShake> camShakeClass;

void CamShake::ApplyShake(float seconds, float amplitude, float decayPerFrame)
{
    timeLeft = seconds;
    currentAmp = amplitude;
    currentDecay = decayPerFrame;
}

void CamShake::StopAll()
{
    timeLeft = 0;
    MoveTarget(glm::vec3(0));
}

void CamShake::OnLateUpdate()
{
    if (timeLeft <= 0 || !target)
        return StopAll();
    MoveTarget(Engine::Random::InsideUnitSphere() * shakeStrength * target.Get()->Forward() * currentAmp);
    timeLeft -= static_cast<float>(Engine::Clock::Instance().FrameTime());
    currentAmp = std::clamp(currentAmp * currentDecay, 0.f, 2147483648.f);
}

void CamShake::MoveTarget(const glm::vec3& offset)
{
    // Adds only the difference, so movement by other code survives: with 2 applied and 5 wanted,
    // the target moves by 3.
    const glm::vec3 change = offset - std::exchange(applied, offset);
    if (Engine::SceneObject* living = target.Get(); living && change != glm::vec3(0))
        living->SetWorldPosition(living->WorldPosition() + change);
}
