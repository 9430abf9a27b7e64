/*
 * Adds rotationSpeed times the frame's time to the target's z angle, so the pace doesn't depend on
 * the frame rate: at 5, a frame of 0.02 s turns it by 0.1 degrees.
 */
#include "chat/kit/widgets/QuibSpinnerComponent.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

namespace Quib::UI {

static const Engine::ComponentClasses<QuibSpinnerComponent> quibSpinnerClasses;

void QuibSpinnerComponent::OnUpdate()
{
    if (!target)
        return;
    Engine::SceneObject& turning = target.Get()->Object();
    const float degrees = rotationSpeed * static_cast<float>(Engine::Clock::Instance().FrameTime());
    turning.SetEulerAngles(turning.EulerAngles() + glm::vec3(0, 0, degrees));
}

} // namespace Quib::UI
