#pragma once
// The most common track: its instance is a particle system, which a spawn event starts.

#include "fx/effects/FXTrack.h"

class FXParticleTrack : public FXTrack
{
public:
    bool stopOnExit = true; // whether a Move or FXProjectile stops the emission when it ends; an FX always does
    bool clear = false;     // whether stopping also removes the particles that are alive

    // For beams: with TARGET, the particles turn to the target of the Move that plays them, or to the object given to
    // SetTargetTransform. With autoScale, they also stretch to it.
    FXTransformTarget targetEnum = FXTransformTarget::NONE;
    bool autoScale = false;
    float scaleOffset = 0;
    float scaleMultiplier = 1; // 0.5 stretches a particle of size 1 exactly to the target

    void Initialize() override;
    void Reset() override;
    void Stop() override;
    void FinalizeTransformInfo(FXTransformInfo& info) override;
    bool HasLiveParticles() const override;
    bool IsPlaying() const override;

    void SetTargetTransform(Engine::SceneObject* target); // only used if targetEnum is TARGET

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("stopOnExit", &FXParticleTrack::stopOnExit);
        f("clear", &FXParticleTrack::clear);
        f("targetEnum", &FXParticleTrack::targetEnum);
        f("autoScale", &FXParticleTrack::autoScale);
        f("scaleOffset", &FXParticleTrack::scaleOffset);
        f("scaleMultiplier", &FXParticleTrack::scaleMultiplier);
    }

private:
    FXTransform& AddPlacement(Engine::SceneObject& instance) const override;
    void SetParticleTarget(FXTransformInfo& info) const;
    void CopyStretch(FXTransformInfo& info) const;
};

// Plays the system from its beginning. If it is playing, nothing changes.
class FXSpawnParticleEvent final : public FXEvent
{
public:
    void StartEvent() override;
    void UpdateEvent(float time) override;
    void ResetEvent() override;

private:
    float lastTime = 0;
};

class FXResetParticleEvent final : public FXEvent
{
public:
    bool stopParticle = true; // whether the emission is switched off
    bool clearParticle = false;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("stopParticle", &FXResetParticleEvent::stopParticle);
        f("clearParticle", &FXResetParticleEvent::clearParticle);
    }
};
