/*
 * Swaps two objects by moving both at once through a common area. SwapAnimated notes where each
 * must end, lifts both into the area and starts a SwapAnimation for each. On arrival an object
 * joins its new container, and the later arrival reports completion.
 */
#include "ui/framework/layout/SwapUtility.h"

#include "animation/Tween.h"
#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<SwapUtility::Swapable> swapClasses;

void SwapUtility::SwapAnimated(Engine::SceneObject& swapArea, const ISwapable& first, const ISwapable& second,
                               float seconds, Callback onComplete, Engine::Ease ease)
{
    const std::array objects{&first.SwapTransform(), &second.SwapTransform()};
    // Containers and positions are read before anything is reparented, since a Swapable's
    // container is its current parent, which would soon be swapArea.
    const std::array<Engine::Handle<Engine::SceneObject>, 2> goals{second.SwapContainer(), first.SwapContainer()};
    const std::array ends{objects[1]->WorldPosition(), objects[0]->WorldPosition()};
    // Both arrivals share this count, so onComplete runs once, when it goes from 1 to 0.
    const auto underWay = std::make_shared<int>(2);
    for (int i = 0; i < 2; i++) {
        const auto arrive = [object = objects[i], goal = goals[i], underWay, onComplete] {
            // If the container is gone by then, the object stays in swapArea.
            if (goal)
                object->SetParent(goal.Get(), Engine::Placement::WORLD);
            if (--*underWay == 0 && onComplete)
                onComplete();
        };
        objects[i]->SetParent(&swapArea, Engine::Placement::WORLD);
        SwapAnimation(*objects[i], ends[i], seconds, arrive, ease);
    }
}

void SwapUtility::SwapAnimation(Engine::SceneObject& object, const glm::vec3& worldPosition, float seconds,
                                Callback onComplete, Engine::Ease ease)
{
    Engine::Tween::Move(object, worldPosition, seconds).With(ease).Then(std::move(onComplete));
}

} // namespace Krel::UI
