#pragma once
// The engine reads clips as they are written (animation/Clip.h). The packer only adds what the engine doesn't know.

#include "pack/language/Theme.h"

namespace Pack {

// Adds the theme's colours to the clip's colour tracks, and this name if the clip has none of its own.
Node CompleteClip(Node clip, const std::string& name, const Theme& theme);

} // namespace Pack
