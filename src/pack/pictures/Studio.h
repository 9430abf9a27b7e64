#pragma once
// Draws the scenes of shots with the game's own renderer and character shader, plus the shadows that a model casts on
// itself, which the game can't afford in battle.

#include "baker/Shots.h"
#include "graphics/images/Picture.h"

namespace Pack {

// Makes one picture for each shot, on a transparent ground. Any thread may call it; calls wait for each other. The
// program must not have a graphics context of its own. Throws std::runtime_error if there is no graphics driver, and
// Baker::Error if a scene can't be made.
std::vector<Engine::Picture> Photograph(const std::vector<Baker::Shot>& shots);

} // namespace Pack
