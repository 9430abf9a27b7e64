#pragma once
// Where an element is on the screen, for platforms that put a view of their own there, such as a web page or an ad.

#include "canvas/Canvas.h"
#include "canvas/RectTransform.h"
#include "engine/device/Screen.h"

namespace RectTransformExtension {

// The element's rectangle in pixels from the top left of the screen, with y downwards, as for the phone's own views.
inline Engine::Rect GetScreenRect(const Engine::RectTransform& element, const Engine::Canvas& canvas)
{
    const auto onScreen = [&canvas](const glm::vec3& corner) {
        const glm::vec2 pixel = canvas.WorldToScreen(corner);
        return glm::vec2(pixel.x, static_cast<float>(Engine::Screen::Height()) - pixel.y);
    };
    const std::array<glm::vec3, 4> corners = element.WorldCorners();
    return Engine::Rect::Between(onScreen(corners[1]), onScreen(corners[3]));
}

} // namespace RectTransformExtension
