#pragma once

#include "baker/Shots.h"
#include "graphics/images/Picture.h"

namespace Pack {

// Paints what the shot asks for around the models: an edge, or a glow behind them with leaves and fireflies.
Engine::Picture Retouched(const Engine::Picture& photograph, const Baker::Shot& shot);

} // namespace Pack
