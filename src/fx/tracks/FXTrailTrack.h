#pragma once
// Shows a trail: an FXTrailEvent switches the TrailRenderer of the track's instance on or off. The track is inactive on
// devices whose render profile has "Low" in fxTrails.

#include "fx/effects/FXTrack.h"

class FXTrailTrack final : public FXTrack
{
public:
    void Initialize() override;
    void Reset() override;
    void Stop() override;
    void ClearPrefab() override;

private:
    void OnCreate() override;
};

class FXTrailEvent final : public FXEvent
{
public:
    float lifeTime = 0.5f; // seconds for which a point of the trail is seen
    bool emit = false;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("lifeTime", &FXTrailEvent::lifeTime);
        f("emit", &FXTrailEvent::emit);
    }
};
