#pragma once

#include "canvas/RectTransform.h"

namespace Krel::UI {

// The position for the rectangle's pivot that is nearest to the target and keeps the whole rectangle in view. Both
// points are in canvas units from the middle of the canvas. A rectangle larger than the view is centred.
glm::vec2 ClampIntoView(glm::vec2 target, const Engine::RectTransform& rect);

// Lays out an object that is a direct child of a layer, and moves it to the position that ClampIntoView gives. Returns
// that position.
glm::vec2 PlaceInView(Engine::RectTransform& rect, glm::vec2 target);

} // namespace Krel::UI
