#pragma once
// What a player can see of the scene's canvases, and what their finger can reach.

#include "engine/scene/SceneObject.h"

namespace Journeys {

// The part of the object that lies within all masks and the screen, in pixels. Empty if it can't be seen.
Engine::Rect VisiblePixels(const Engine::SceneObject& object);

// Finds objects by name, end of path, text key or text; in the order of the tree.
std::vector<Engine::SceneObject*> VisibleMatches(std::string_view what);

// Whether a tap in the object's middle would go to the object, or to the button that it is a part of.
bool IsReachable(Engine::SceneObject& object);

std::string PathOf(const Engine::SceneObject& object);

// One line for each visible label with a raw key, a missing glyph, too little room or tiny letters, and for each that
// runs into its neighbour.
std::vector<std::string> FaultyTexts();

} // namespace Journeys
