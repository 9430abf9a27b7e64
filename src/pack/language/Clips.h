#pragma once
// The engine reads clips as they are written (animation/Clip.h), but for what only the packer knows.

#include "pack/language/Theme.h"

namespace Pack {

// With the theme's colours in its colour tracks, and with this name unless it says its own.
Node CompleteClip(Node clip, const std::string& name, const Theme& theme);

} // namespace Pack
