#pragma once
// Lets two things on a screen swap places, such as a card and the one that it replaces.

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
        virtual Engine::SceneObject* SwapContainer() const = 0; // the other object's parent after the swap
    };

    // Swaps the object that this component is on. The container is the object's parent.
    class Swapable : public Engine::Component, public ISwapable
    {
    public:
        Engine::SceneObject& SwapTransform() const override { return Object(); }
        Engine::SceneObject* SwapContainer() const override { return Object().Parent(); }
    };

    // While the two objects move, they are children of swapArea, which should be drawn above their containers.
    // Callbacks may be empty, and aren't called if a moving object is destroyed.
    static void SwapAnimated(Engine::SceneObject& swapArea, const ISwapable& first, const ISwapable& second,
                             float seconds, Callback onComplete = {}, Engine::Ease ease = Engine::Ease::LINEAR);
    static void SwapAnimation(Engine::SceneObject& object, const glm::vec3& worldPosition, float seconds,
                              Callback onComplete = {}, Engine::Ease ease = Engine::Ease::LINEAR);
};

} // namespace Krel::UI
