/*
 * Works on particle systems through handles, which are tested before use. ParticleControl needs
 * Init before Activate unless its fields already hold the systems and the lifetime, which times
 * the routine that deactivates the group. ParticleLerp moves the particles itself, frame by frame,
 * from positions noted at the call.
 */
#include "extras/fx/ParticleHelpers.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "json/Find.h"

using namespace Engine;

static const ComponentClasses<ParticleControl, ParticleLerp, ParticleLibrary> particleHelperClasses;

void ParticleControl::Init()
{
    const auto found = Object().GetAllBelow<ParticleSystem>();
    systems.assign(found.begin(), found.end());
    // A system may emit until its duration ends, and its last particle then lives for up to the
    // longest lifetime: a duration of 2 and lifetimes of up to 1.5 give 3.5 seconds. A larger
    // value already in the field is kept.
    for (const ParticleSystem* system : found)
        lifetime = std::max(lifetime, system->duration + system->lifetime.Max());
    if (const auto* own = Object().Get<ParticleSystem>(); own && own->loop)
        lifetime = -1;
}

void ParticleControl::Activate()
{
    Active = true;
    Object().SetActive(true);
    for (const auto& system : systems)
        if (system)
            system.Get()->Play();
    // A lifetime of 0 or -1 starts no routine, so such a group stays on until someone calls
    // Deactivate.
    if (lifetime > 0)
        StartRoutine(EndAfterLifetime());
}

Routine ParticleControl::EndAfterLifetime()
{
    co_await Seconds(lifetime);
    Deactivate();
}

void ParticleControl::Deactivate()
{
    Active = false;
    for (const auto& system : systems)
        if (system)
            system.Get()->Clear();
    Object().SetActive(false);
}

void ParticleLerp::LerpTo(const glm::vec3& position)
{
    if (!ps && !(ps = Object().Get<ParticleSystem>()))
        return;
    // One slot for each particle the system can hold, since Gather looks up the start by
    // particle.index and not by the order of the list.
    std::vector<glm::vec3> sources(static_cast<size_t>(ps.Get()->maxParticles), glm::vec3(0));
    for (const Particle& particle : ps.Get()->Particles())
        sources.at(particle.index) = particle.position;
    StartRoutine(Gather(position, std::move(sources)));
}

Routine ParticleLerp::Gather(glm::vec3 target, std::vector<glm::vec3> sources)
{
    while (ps && ps.Get()->Count() > 0) {
        // With a targetTime of 2 and a currentTime of 0.5, a particle is a quarter of the way
        // along. A targetTime of 0 skips the division and puts it on the target at once.
        for (Particle& particle : ps.Get()->Particles())
            particle.position = Lerp(sources.at(particle.index), target, targetTime > 0 ? currentTime / targetTime : 1);
        currentTime += static_cast<float>(Clock::Instance().FrameTime());
        co_await NextFrame();
    }
}

SceneObject* ParticleLibrary::GetParticle(std::string_view id) const
{
    const auto* found =
        Json::FindRowIf(ParticleList, [id](const auto& entry) { return entry && entry.Get()->name == id; });
    return found ? found->Get() : nullptr;
}
