#pragma once
// Small components that particle objects carry outside of effects; authored events and clips call their methods.

#include "audio/AudioEvent.h"
#include "particles/ParticleSystem.h"

// Switches a group of systems on, and off again when their longest life is over. A group whose own system loops stays
// on.
class ParticleControl final : public Engine::Component
{
public:
    bool Active = false;

    void Init(); // finds the systems on and below its object
    void Activate();
    void Deactivate();

    template <class F> static void Fields(F& f)
    {
        f("systems", &ParticleControl::systems);
        f("lifetime", &ParticleControl::lifetime);
        f.Method("Init", &ParticleControl::Init);
        f.Method("Activate", &ParticleControl::Activate);
        f.Method("Deactivate", &ParticleControl::Deactivate);
    }

private:
    Engine::Routine EndAfterLifetime();

    std::vector<Engine::Handle<Engine::ParticleSystem>> systems;
    float lifetime = 0; // seconds; -1 for endless
};

// Draws the live particles of a system to one point of its space.
class ParticleLerp final : public Engine::Component
{
public:
    Engine::Handle<Engine::ParticleSystem> ps; // that of its object if there is none
    float targetTime = 1;                      // seconds, counted across all calls

    void LerpTo(const glm::vec3& position);

    template <class F> static void Fields(F& f)
    {
        f("ps", &ParticleLerp::ps);
        f("targetTime", &ParticleLerp::targetTime);
    }

private:
    Engine::Routine Gather(glm::vec3 target, std::vector<glm::vec3> sources);

    float currentTime = 0;
};

// Plays a sound for each particle that is about to die.
class ParticleAudio final : public Engine::Component
{
public:
    AudioEventRef audioEvent;
    Engine::Handle<Engine::ParticleSystem> ps; // that of its object if there is none
    float threshold = 1.f / 30;                // seconds of life that are left

    template <class F> static void Fields(F& f)
    {
        f("audioEvent", &ParticleAudio::audioEvent);
        f("ps", &ParticleAudio::ps);
        f("threshold", &ParticleAudio::threshold);
    }

private:
    void OnUpdate() override;
};
