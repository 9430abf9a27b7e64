#pragma once
// The engine reads clips as they are written (animation/Clip.h). The packer only adds what the engine doesn't know.

#include "pack/language/Theme.h"

namespace Pack {

// Replaces the names of colours in the clip's colour tracks, and gives the clip this name if it has none.
Node CompleteClip(Node clip, const std::string& name, const Theme& theme);

} // namespace Pack
