#pragma once
// Keeps a bubble or a callout where it belongs, also while the window changes its shape:
//
//     BubblePlace::Set(bubble, button.Object(), 24, arrow);
//
// The bubble must be on a layer. It is moved as near to its target as it can be while all of it is in view.

#include "canvas/RectTransform.h"

namespace Krel::UI {

// An object on a layer, or a point of the world in which the layers are.
class BubbleTarget
{
public:
    BubbleTarget(const Engine::SceneObject& target) : object(&target), point(target.WorldPosition()) {}
    BubbleTarget(const glm::vec3& worldPoint) : point(worldPoint) {}

    // In canvas units from the middle of the canvas. An object that is hidden, or out of view, counts as where it was
    // seen last: its screen may be away, or its list may need it for another row.
    glm::vec2 OnCanvas();

private:
    Engine::Handle<const Engine::SceneObject> object;
    glm::vec3 point;
};

class BubblePlace : public Engine::Component
{
public:
    // The bubble's pivot is yOffset canvas units above the target. The arrow may be null; it is moved sideways, so that
    // it points at the target.
    static void Set(Engine::RectTransform& bubble, BubbleTarget target, float yOffset = 0,
                    Engine::Handle<Engine::RectTransform> arrow = nullptr);

private:
    void OnLateUpdate() override;
    void Move(glm::vec2 newPoint);

    std::optional<BubbleTarget> target;
    float yOffset = 0;
    Engine::Handle<Engine::RectTransform> arrow;
    glm::vec2 point{0}; // the target, and the size of the view, when the bubble was last moved
    glm::vec2 view{0};
    bool follows = false;
};

} // namespace Krel::UI
