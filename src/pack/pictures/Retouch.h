#pragma once

#include "baker/Shots.h"
#include "graphics/images/Picture.h"

namespace Pack {

// The photograph with what its shot wants painted behind it: an edge, or a glow with leaves and fireflies.
Engine::Picture Retouched(const Engine::Picture& photograph, const Baker::Shot& shot);

} // namespace Pack
