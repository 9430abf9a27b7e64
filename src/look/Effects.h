#pragma once

#include "engine/Template.h"

namespace Look {

// If the template is an effect, plays it on an object at the origin and answers with that. Else null.
Engine::SceneObject* StartEffect(const Engine::Template& original, int team);

} // namespace Look
