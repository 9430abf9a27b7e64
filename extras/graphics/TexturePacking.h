#pragma once
// Packs several pictures into one while the program runs.

#include "graphics/images/Picture.h"

#include <span>

namespace Engine {

struct PackedPictures
{
    Picture atlas;
    std::vector<PixelArea> areas; // in the order of the pictures
};

// The atlas is a square, as small as a power of two allows. If the pictures don't fit into the largest atlas, all are
// halved until they do. nullopt if not even single pixels fit.
std::optional<PackedPictures> PackPictures(std::span<const Picture* const> pictures, int gap, int largestSide);

} // namespace Engine
