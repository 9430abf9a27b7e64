/*
 * Moves objects along curves, frame by frame. Translation and rotation each have their own curve
 * and timer, so they can run at different lengths.
 */
#include "render/tools/CurveMovers.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

using namespace Engine;

static const ComponentClasses<LinearCurveAnimator, RotateTween> curveMoverClasses;

void LinearCurveAnimator::OnStart()
{
    // Translation starts from wherever the object stands now, while startRotation isn't taken from
    // the object.
    startPosition = Object().WorldPosition();
}

float LinearCurveAnimator::Progress(const Curve& curve, LoopTimer& timer, float length) const
{
    // The curve is read before the timer moves on, so the first frame shows its beginning. With a
    // length of 0 the timer stands still.
    const float progress = curve.Evaluate(timer.time);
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

void RotateTween::OnUpdate()
{
    const auto seconds = static_cast<float>(Clock::Instance().FrameTime());
    const glm::quat turn = AngleAxis(-seconds * rotateSpeed * curve.Evaluate(cycle.time), {0, 0, 1});
    // Multiplying on the right turns about the object's own axis.
    Object().SetRotation(glm::normalize(Object().Rotation() * turn));
    cycle.Advance(seconds, 1, LoopMode::LOOP);
}
