/*
 * Pins a bubble near its target and, once the view has changed its size, keeps it there. Set
 * stores the target on the bubble's own component and moves the bubble at once. OnLateUpdate then
 * compares the view and the target's canvas point with those that Move recorded, and calls Move
 * again if either differs.
 */
#include "ui/common/callouts/BubblePlace.h"

#include "ui/common/callouts/ClampIntoView.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static glm::vec2 ToCanvas(const glm::vec3& worldPoint)
{
    return WindowsManager::ScreenPointToUIRect(WindowsManager::WorldToUIScreen(worldPoint));
}

glm::vec2 BubbleTarget::OnCanvas()
{
    if (const Engine::SceneObject* target = object.Get(); target && target->IsActive()) {
        // Canvas points count from the middle, so a view 800 wide reaches 400 to each side, and
        // abs tests both sides at once. A target at x = -450 fails, and the point seen last is
        // kept.
        const glm::vec2 place = glm::abs(ToCanvas(target->WorldPosition())), edge = WindowsManager::ViewSize() / 2.f;
        if (place.x <= edge.x && place.y <= edge.y)
            point = target->WorldPosition();
    }
    return ToCanvas(point);
}

void BubblePlace::Set(Engine::RectTransform& bubble, BubbleTarget target, float yOffset,
                      Engine::Handle<Engine::RectTransform> arrow)
{
    // A bubble that is set again reuses its component, so one that already follows its target goes
    // on doing so.
    BubblePlace& place = bubble.Object().GetOrAdd<BubblePlace>();
    place.target = std::move(target);
    place.yOffset = yOffset;
    place.arrow = std::move(arrow);
    place.Move(place.target->OnCanvas());
}

// The bubble stands still until the view changes. From then on it follows its target, since a screen may take several
// frames to arrange itself anew.
void BubblePlace::OnLateUpdate()
{
    const bool isNewView = WindowsManager::ViewSize() != view;
    follows |= isNewView;
    if (!follows)
        return;
    if (const glm::vec2 newPoint = target->OnCanvas(); isNewView || newPoint != point)
        Move(newPoint);
}

void BubblePlace::Move(glm::vec2 newPoint)
{
    point = newPoint;
    view = WindowsManager::ViewSize();
    Engine::RectTransform& bubble = Engine::RectTransform::Of(Object());
    const glm::vec2 place = PlaceInView(bubble, point + glm::vec2(0, yOffset));
    if (Engine::RectTransform* tip = arrow.Get()) {
        // The clamp may have pushed the bubble away from its target, and the arrow makes up for
        // that. With the target at x = 390, the bubble at 296 and 200 wide, and an arrow 20 wide,
        // the gap is 94 but the reach is 80, so the arrow stops at 80. The max keeps the range
        // valid for a narrow bubble.
        const float reach = std::max(bubble.Size().x / 2 - tip->Size().x, 0.f); // keeps it off the round corners
        tip->SetAnchoredPosition({std::clamp(point.x - place.x, -reach, reach), tip->AnchoredPosition().y});
    }
}

} // namespace Krel::UI
