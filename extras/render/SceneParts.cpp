/*
 * Drives an object's position and rotation from two curves, each with a timer of its own. The
 * start position is taken from the object in OnStart, while both angles come from the fields.
 */
#include "extras/render/SceneParts.h"

#include "assets/AssetLoader.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

using namespace Engine;

static const ComponentClasses<LinearCurveAnimator, Persistent, HSV> scenePartClasses;
static const AssetLoader<GradientContainer> gradientLoader(".gradient");

void LinearCurveAnimator::OnStart()
{
    startPosition = Object().WorldPosition();
}

float LinearCurveAnimator::Progress(const Curve& curve, LoopTimer& timer, float length) const
{
    const float progress = curve.Evaluate(timer.time);
    // A length of 0 or less leaves the timer standing and avoids the division. With length 3, a
    // frame of 0.03 seconds advances it by 0.01.
    if (length > 0)
        timer.Advance(static_cast<float>(Clock::Instance().FrameTime()) / length, length, loopMode);
    return progress;
}

void LinearCurveAnimator::OnUpdate()
{
    if (useTranslation && !translationCurve.IsEmpty())
        Object().SetWorldPosition(
            Lerp(startPosition, endPosition, Progress(translationCurve, translationTimer, translationTime)));
    if (useRotation && !rotationCurve.IsEmpty())
        Object().SetEulerAngles(Lerp(startRotation, endRotation, Progress(rotationCurve, rotationTimer, rotationTime)));
}
