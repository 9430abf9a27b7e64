/*
 * Turns the object a little in each frame, by an angle that depends on the frame time and the
 * curve.
 */
#include "render/scenery/RotateTween.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

using namespace Engine;

static const ComponentClasses<RotateTween> rotateTweenClass;

void RotateTween::OnUpdate()
{
    const auto seconds = static_cast<float>(Clock::Instance().FrameTime());
    const glm::quat turn = AngleAxis(-seconds * rotateSpeed * curve.Evaluate(cycle.time), {0, 0, 1});
    // Normalizing stops rounding errors from piling up.
    Object().SetRotation(glm::normalize(Object().Rotation() * turn));
    cycle.Advance(seconds, 1, LoopMode::LOOP);
}
