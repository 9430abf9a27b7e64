#pragma once
// The most common track: its instance is a particle system, which a spawn event starts.

#include "fx/effects/FXTrack.h"

class FXParticleTrack : public FXTrack
{
public:
    bool stopOnExit = true; // those of an FX stop in any case
    bool clear = false;     // stopping also removes the live particles

    // For a beam: it turns to the move's target, or to what SetTargetTransform names, and stretches to it.
    FXTransformTarget targetEnum = FXTransformTarget::NONE;
    bool autoScale = false;
    float scaleOffset = 0;
    float scaleMultiplier = 1; // 0.5 makes a particle of size 1 reach the target

    void Initialize() override;
    void Reset() override;
    void Stop() override;
    void FinalizeTransformInfo(FXTransformInfo& info) override;
    bool HasLiveParticles() const override;
    bool IsPlaying() const override;

    void SetTargetTransform(Engine::SceneObject* target); // only counts for a track that turns to a TARGET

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

// Plays the system from its beginning, unless it is playing.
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
    bool stopParticle = true; // switches the emission off
    bool clearParticle = false;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("stopParticle", &FXResetParticleEvent::stopParticle);
        f("clearParticle", &FXResetParticleEvent::clearParticle);
    }
};
