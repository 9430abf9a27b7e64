#pragma once
// Puts sprites together on large textures, so that one draw call can show many of them.

#include "pack/Step.h"

namespace Pack {

// The id of the sprite's atlas, without the page's number and ending: "ui_bundle/atlases/main".
std::string AtlasOf(const Baked& sprite);

// Makes the pages of an atlas as textures, and for each sprite a description that says where it is. Throws Mistake.
std::vector<Baked> PackAtlas(const std::string& atlas, std::span<const Baked> sprites);

} // namespace Pack
