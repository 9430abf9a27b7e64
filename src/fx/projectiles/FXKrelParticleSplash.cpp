/*
 * Flies a burst of particles as a volley that fans out and then quivers where it lands. Initialize
 * draws a start offset, a landing offset and a yaw for each particle and stores them by its index.
 * UpdateTicks blends between the offsets around the object's position until the flight time is
 * over, then runs the fading quiver. Ticks that come before Initialize do nothing.
 */
#include "fx/projectiles/FXKrelParticleSplash.h"

#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "fx/IFXBattle.h"
#include "fx/projectiles/ProjectileFlight.h"

using namespace Engine;

namespace {

const ComponentClasses<FXKrelParticleSplash> splashClass;

constexpr float SHORTEST_VOLLEY = 0.1f; // seconds; used if a volley has no time left to fly

glm::vec3 PointOnDisc(float radius)
{
    const glm::vec2 point = Random::InsideUnitCircle() * radius;
    return {point.x, 0, point.y};
}

} // namespace

void FXKrelParticleSplash::OnEnable()
{
    if (IFXBattle* battle = IFXBattle::Existing())
        battle->RegisterTickUpdate({this, &FXKrelParticleSplash::UpdateTicks});
}

void FXKrelParticleSplash::OnDisable()
{
    if (IFXBattle* battle = IFXBattle::Existing())
        battle->UnregisterTickUpdate({this, &FXKrelParticleSplash::UpdateTicks});
}

void FXKrelParticleSplash::Initialize(SceneObject& flightPiece, const glm::vec3& target, float flightTime, float radius)
{
    Object().SetParent(nullptr);
    ParticleSystem* particles = (system = Object().Get<ParticleSystem>()).Get();
    if (!particles)
        return;
    flight = &flightPiece;
    currentTime = shakeTime = 0;
    // A time of 0 would make the share of the flight 0 / 0, so it is replaced.
    totalTime = flightTime > std::numeric_limits<float>::denorm_min() ? flightTime : SHORTEST_VOLLEY;
    // Drops the height: a source at (3, 2, 5) starts from (3, 0, 5).
    srcPosition = Object().WorldPosition() * glm::vec3(1, 0, 1);

    particles->Emit(particles->FirstBurstMaximum());
    // One slot for each index below maxParticles; the checked access below throws for an index
    // beyond that.
    arrows.assign(static_cast<size_t>(particles->maxParticles), {});
    for (Particle& particle : particles->Particles()) {
        Arrow& arrow = arrows.at(particle.index);
        arrow.finalOffset = PointOnDisc(overrideFinalRadius ? finalRadiusOverride : radius);
        arrow.startOffset = PointOnDisc(startRadius);
        arrow.quivers = Random::Range(0.f, 100.f) <= static_cast<float>(shakeProbability);
        arrow.yaw = ToEuler(LookRotation(target + arrow.finalOffset - srcPosition - arrow.startOffset)).y;
        particle.position = srcPosition;
    }
}

void FXKrelParticleSplash::UpdateTicks(float dt)
{
    if (!system || !flight)
        return;
    // Read before the clamp and the advance. With a total of 1, a tick may leave the time at 1.01;
    // the next one counts as landed and places the particles at exactly their final offsets.
    const bool hasLanded = currentTime >= totalTime;
    currentTime = std::min(currentTime, totalTime);
    const SceneObject& piece = *flight.Get();
    const glm::quat pitch = AngleAxis(piece.EulerAngles().x, piece.Right());
    // With the defaults, the swing is 4 degrees at landing, 2 after 15 ticks and 0 after 30.
    const float quiver = static_cast<float>(std::sin(Clock::Instance().GameTime() * shakeFrequency)) * shakeAmplitude *
                         (shakeTotalTime - shakeTime);

    for (Particle& particle : system.Get()->Particles()) {
        if (particle.index >= std::ssize(arrows))
            continue;
        const Arrow& arrow = arrows[particle.index];
        particle.position =
            Object().WorldPosition() + Lerp(arrow.startOffset, arrow.finalOffset, currentTime / totalTime);
        // Landed particles that don't quiver keep the rotation of their last tick in flight.
        if (!hasLanded || (canShake && arrow.quivers))
            particle.rotation = ToEuler(AngleAxis(arrow.yaw + rotationSpeed.y * currentTime, piece.Up()) * pitch) +
                                glm::vec3(0, hasLanded ? quiver : 0, 0);
    }
    if (!hasLanded)
        currentTime += dt;
    else if (canShake)
        shakeTime = std::min(shakeTime + shakeTimeInterval, shakeTotalTime);
}

glm::vec3 FXKrelParticleSplash::CalculatePosition(float t, const glm::vec3& finalPosition) const
{
    // Needs a totalTime from Initialize, as it divides by it. The gravity term is 0 at both ends
    // and largest halfway: with a total of 2, it is half of gravity at t = 1.
    t = std::min(t, totalTime);
    return Lerp(srcPosition, finalPosition, t / totalTime) - FXProjectileTest::gravity * (0.5f * t * (totalTime - t));
}
