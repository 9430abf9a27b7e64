/*
 * Applies curves over the effect's progress to the time scale, which is dropped at Stop, and to
 * the size of the effect's object.
 */
#include "fx/tracks/FXTimeAndScaleTracks.h"

#include "engine/scene/ComponentClass.h"
#include "fx/effects/FXBase.h"

static const Engine::ComponentClasses<FXTimeTrack, FXScaleTrack> curveTrackClasses;

void FXTimeTrack::UpdateTrack(float time)
{
    FXTrack::UpdateTrack(time);
    if (const auto progress = Progress(time); progress && isActive && !isStopped)
        parentContainer.Get()->SetTimeScale(timeScale.Evaluate(*progress));
}

void FXTimeTrack::Stop()
{
    isStopped = true;
    if (FXBase* effect = parentContainer.Get())
        effect->DropTimeScale();
}

void FXScaleTrack::UpdateTrack(float time)
{
    FXTrack::UpdateTrack(time);
    const auto progress = Progress(time);
    if (!progress || !isActive)
        return;
    FXBase& effect = *parentContainer.Get();
    if (!contribution) {
        // For a length of 2 seconds, a value of 0.5 is used as it is, while 2 or more counts as 1.
        // The result is kept until Initialize clears it.
        const float weight = contributionOverTimeMultiplier.Evaluate(effect.fxLength);
        contribution = weight < effect.fxLength ? weight : 1;
    }
    effect.Object().SetScale(glm::vec3(std::max(scale.Evaluate(*progress) * *contribution, 1.f)));
}
