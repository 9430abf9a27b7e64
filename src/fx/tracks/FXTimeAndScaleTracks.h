#pragma once
// Tracks that follow a curve over the effect's length, from 0 to 1.

#include "fx/effects/FXTrack.h"

// Slows or quickens the whole game until the effect stops. An effect that advances by frames slows itself too, so the
// curve must stay above 0.
class FXTimeTrack final : public FXPlainTrack
{
public:
    Engine::Curve timeScale = Engine::Curve::Constant(1);

    void Begin() override { isStopped = false; }
    void UpdateTrack(float time) override;
    void Stop() override;

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("timeScale", &FXTimeTrack::timeScale);
    }

private:
    bool isStopped = false;
};

// Enlarges the effect's own object. Results below 1 count as 1, so it never shrinks.
class FXScaleTrack final : public FXPlainTrack
{
public:
    Engine::Curve scale = Engine::Curve::Constant(1);

    // `scale` is multiplied by this curve's value at the effect's length in seconds (for a projectile, its time of
    // flight), unless that value is as great as the length or greater.
    Engine::Curve contributionOverTimeMultiplier = Engine::Curve::Constant(1);

    void Initialize() override { contribution.reset(); }
    void UpdateTrack(float time) override;

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("scale", &FXScaleTrack::scale);
        f("contributionOverTimeMultiplier", &FXScaleTrack::contributionOverTimeMultiplier);
    }

private:
    std::optional<float> contribution;
};
