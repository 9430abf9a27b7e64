#pragma once
// A track whose instance is a figure with a ClipPlayer. The figure plays its default clip once when it is made. Each
// FXPlayAnimationEvent plays the clip again, in step with the effect's time. The figure is lit like a unit, in the
// colour of the team that the effect was loaded for.

#include "fx/effects/FXTrack.h"

class FXAnimationTrack final : public FXTrack
{
public:
    bool destroyOnAnimFinish = false;
    bool isAnimPlaying = false;
    int useActorRenderer = -1; // the team whose colour the figure takes; -1: none

    void Initialize() override;
    void Reset() override;
    void ClearPrefab() override;
    void TakeTeam(int team) override { useActorRenderer = team; }
    bool IsPlaying() const override { return isAnimPlaying; }
    void StopAndCleanUpAnimation();

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("destroyOnAnimFinish", &FXAnimationTrack::destroyOnAnimFinish);
    }
};

class FXPlayAnimationEvent final : public FXEvent
{
public:
    void StartEvent() override;
    void UpdateEvent(float time) override;
    void ResetEvent() override;

private:
    FXAnimationTrack* Track() const { return dynamic_cast<FXAnimationTrack*>(parentTrack); }
};
