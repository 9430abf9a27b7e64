/*
 * Turns and moves an object every frame, with a separate timer for each of the two motions.
 * Refresh sets both timers to 0 when the object starts. OnUpdate evaluates a curve before it
 * advances the timer, so the first frame shows the curve's beginning.
 */
#include "extras/animation/TransformHelper.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

#include <glm/gtc/quaternion.hpp>

static const Engine::ComponentClasses<TransformHelper> transformHelperClass;

void TransformHelper::Refresh()
{
    Object().SetEulerAngles(startRotationVector);
    rotationTimer = translationTimer = {};
}

void TransformHelper::OnUpdate()
{
    const auto seconds = static_cast<float>(Engine::Clock::Instance().FrameTime());
    Engine::SceneObject& owner = Object();
    if (useRotation && currentRotationType == RotationType::SIMPLE) {
        // Multiplying on the right turns about the object's own axes. Normalizing stops rounding
        // errors from adding up over many frames.
        owner.SetRotation(glm::normalize(owner.Rotation() * Engine::FromEuler(rotationRate * seconds)));
    } else if (useRotation) {
        const float share = fancyRotationCurve.Evaluate(rotationTimer.time);
        owner.SetEulerAngles(Engine::Lerp(startRotationVector, endRotationVector, share));
        rotationTimer.Advance(seconds, rotationTime, curveWrapMode);
    }
    if (useTranslation) {
        const float share = translationCurve.Evaluate(translationTimer.time);
        owner.SetPosition(Engine::Lerp(startTranslation, endTranslation, share));
        translationTimer.Advance(seconds, translateTime, translateWrapMode);
    }
}

void TransformHelper::CurveTimer::Advance(float seconds, float passSeconds, LoopMode mode)
{
    // Half a second of a two-second pass adds 0.25. A pass of no length is completed in one step.
    if (runs)
        time += (passSeconds > 0 ? seconds / passSeconds : 1) * (isForward ? 1 : -1);
    if (time >= 1) {
        time = mode == LoopMode::LOOP || mode == LoopMode::ONCE ? 0 : 1;
        runs = mode != LoopMode::ONCE;
        isForward = mode != LoopMode::PINGPONG;
    } else if (time <= 0 && mode == LoopMode::PINGPONG) {
        time = 0;
        isForward = true;
    }
}
