#pragma once
// Components for particle objects that aren't part of an effect; events in templates, clips and code call their
// methods. They are for others of our games: in this one, effects and UIFXController play all particles.

#include "particles/ParticleSystem.h"

// Switches a group of systems on, and off again when their longest life is over. If the system on this component's own
// object loops, the group stays on.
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

// Pulls the live particles of a system to one point in the system's space.
class ParticleLerp final : public Engine::Component
{
public:
    Engine::Handle<Engine::ParticleSystem> ps; // by default the system on its own object
    float targetTime = 1;                      // seconds from the first call of LerpTo until the particles arrive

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

class ParticleLibrary final : public Engine::Component
{
public:
    std::vector<Engine::Handle<Engine::SceneObject>> ParticleList;

    Engine::SceneObject* GetParticle(std::string_view id) const; // the first of this name, or null

    template <class F> static void Fields(F& f) { f("ParticleList", &ParticleLibrary::ParticleList); }
};
