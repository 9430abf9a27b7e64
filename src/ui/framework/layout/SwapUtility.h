#pragma once
// Lets two things on a screen change places, such as a card and the one whose slot it takes.

#include "animation/Ease.h"
#include "engine/scene/SceneObject.h"

namespace Krel::UI {

class SwapUtility
{
public:
    using Callback = std::function<void()>;

    class ISwapable
    {
    public:
        virtual ~ISwapable() = default;
        virtual Engine::SceneObject& SwapTransform() const = 0; // the object that moves
        virtual Engine::SceneObject* SwapContainer() const = 0; // the parent that the other one gets after the swap
    };

    // For an object that is moved out of its parent as a whole.
    class Swapable : public Engine::Component, public ISwapable
    {
    public:
        Engine::SceneObject& SwapTransform() const override { return Object(); }
        Engine::SceneObject* SwapContainer() const override { return Object().Parent(); }
    };

    // On their way both are children of the area, which should lie over their containers. Callbacks may be empty, and
    // aren't called if a moving object is destroyed.
    static void SwapAnimated(Engine::SceneObject& swapArea, const ISwapable& first, const ISwapable& second,
                             float seconds, Callback onComplete = {}, Engine::Ease ease = Engine::Ease::LINEAR);
    static void SwapAnimation(Engine::SceneObject& object, const glm::vec3& worldPosition, float seconds,
                              Callback onComplete = {}, Engine::Ease ease = Engine::Ease::LINEAR);
};

} // namespace Krel::UI
