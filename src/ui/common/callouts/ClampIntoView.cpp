/*
 * Finds where a rectangle's pivot has to be for the whole rectangle to stay in view, and moves it
 * there.
 */
#include "ui/common/callouts/ClampIntoView.h"

#include "canvas/layout/Layout.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

glm::vec2 ClampIntoView(glm::vec2 target, const Engine::RectTransform& rect)
{
    constexpr float MARGIN = 4; // for the outline and the shadow, which lie outside of the rectangle
    const glm::vec2 room = glm::max((WindowsManager::ViewSize() - rect.Size()) / 2.f - MARGIN, glm::vec2(0));
    // The clamp limits the rectangle's middle, so this offset is added before it and taken off
    // after. With pivot y = 0 and a height of 100, it is 50.
    const glm::vec2 toMiddle = (glm::vec2(0.5f) - rect.Pivot()) * rect.Size();
    return glm::clamp(target + toMiddle, -room, room) - toMiddle;
}

glm::vec2 PlaceInView(Engine::RectTransform& rect, glm::vec2 target)
{
    // Must come first, since the clamp reads the rectangle's size.
    Engine::Layout::Force(rect);
    const glm::vec2 place = ClampIntoView(target, rect);
    rect.Object().SetPosition({place, 0});
    return place;
}

} // namespace Krel::UI
