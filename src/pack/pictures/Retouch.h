#pragma once

#include "baker/Shots.h"
#include "graphics/images/Picture.h"

namespace Pack {

// Adds what the shot wants to be painted around the models: an edge, or a glow behind them with leaves and fireflies.
Engine::Picture Retouched(const Engine::Picture& photograph, const Baker::Shot& shot);

} // namespace Pack
