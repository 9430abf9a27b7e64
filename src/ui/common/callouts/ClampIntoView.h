#pragma once

#include "canvas/RectTransform.h"

namespace Krel::UI {

// The point nearest to the target at which the rectangle's pivot can stand with all of it in view. Both are in canvas
// units from the middle of the canvas. What is larger than the view is centred.
glm::vec2 ClampIntoView(glm::vec2 target, const Engine::RectTransform& rect);

// Lays out an object that lies directly on a layer, and puts it there. Returns where it stands.
glm::vec2 PlaceInView(Engine::RectTransform& rect, glm::vec2 target);

} // namespace Krel::UI
