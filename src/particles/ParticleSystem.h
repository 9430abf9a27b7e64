#pragma once
// Emits particles and moves them, once a frame after the late updates, by game time. A ParticleRenderer on the same
// object draws them. Systems on the objects below are its layers: they play, stop and end with it, unless a call says
// `withChildren = false`. A system that is switched off loses its particles.

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "particles/ParticleSettings.h"

#include <span>

namespace Engine {

// Positions and angles are in the space of the particle's system.
struct Particle
{
    glm::vec3 position{0, 0, 0};
    float remainingLifetime = 0;
    glm::vec3 velocity{0, 0, 0};
    float lifetime = 0;
    glm::vec3 rotation{0, 0, 0}; // Euler angles in degrees; flat particles use z alone
    float spin = 0;
    glm::vec3 motion{0, 0, 0}; // the velocity, including orbit, pull and sway
    float size = 1;
    Color color;
    float chance = 0; // random, from 0 to 1; makes particles sway and turn differently

    // A number below maxParticles that the particle keeps for its whole life and that no other live particle has.
    // After a Clear, indices count from 0 in the order of birth.
    int index = 0;

    float Age() const { return 1 - remainingLifetime / lifetime; } // from 0 to 1
};

class ParticleSystem final : public Component, public ParticleSettings
{
public:
    // Plays from the beginning, or goes on if it is paused. Existing particles stay.
    void Play(bool withChildren = true);
    void Stop(bool withChildren = true); // emits no more; live particles finish
    void Clear(bool withChildren = true);

    // Advances by this time at once, and stays paused until Play. With `restart` it begins again, without particles.
    void Simulate(float seconds, bool withChildren = true, bool restart = true);

    void Emit(int count); // emits particles at once, as far as maxParticles allows, whatever the state

    bool IsPlaying() const { return state == State::PLAYING; } // until Stop, or until the system and its layers end
    bool IsAlive(bool withChildren = true) const;              // has particles, or will still emit some
    int Count() const { return static_cast<int>(particles.size()); }
    int FirstBurstMaximum() const;

    // The live particles, oldest first; they may be changed. Don't store the span.
    std::span<Particle> Particles() { return particles; }
    std::span<const Particle> Particles() const { return particles; }

    // Calls the work for this system, then for the systems on the active objects below it.
    template <class Work> void ForEachLayer(const Work& work, bool withChildren = true)
    {
        work(*this);
        if (withChildren)
            ForEachBelow(Object(), work);
    }

    template <class F> static void Fields(F& f) { ParticleSettings::Fields(f); }

private:
    enum class State
    {
        STOPPED,
        PLAYING,
        PAUSED,
    };

    template <class Work> static void ForEachBelow(const SceneObject& parent, const Work& work)
    {
        for (int i = 0; i < parent.ChildCount(); i++) {
            const SceneObject& child = parent.Child(i);
            if (!child.IsActiveSelf())
                continue;
            if (auto* layer = child.GetExact<ParticleSystem>())
                work(*layer);
            ForEachBelow(child, work);
        }
    }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    void Rewind();
    void StepFrame();
    void Advance(float seconds);
    void Move(float seconds);
    void RemoveDead();
    void EmitDue(float seconds);
    int BurstsWithin(float from, float to) const;
    void Bear(float arcShare, const glm::vec3& worldShift);
    bool HasFinishedEmitting() const;

    std::vector<Particle> particles;
    std::vector<int> freeIndices;
    State state = State::STOPPED;
    float time = 0; // seconds since the beginning, including the delay; loops subtract each complete round
    float owed = 0; // the fraction of the next particle that is already due
    std::optional<glm::vec3> lastPlace;
};

} // namespace Engine
