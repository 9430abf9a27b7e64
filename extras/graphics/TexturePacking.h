#pragma once
// Puts pictures into one while the program runs.

#include "graphics/images/Picture.h"

#include <span>

namespace Engine {

struct PackedPictures
{
    Picture atlas;
    std::vector<PixelArea> areas; // in the order of the pictures
};

// The atlas is a square, as small as a power of two allows. Pictures that don't fit into the largest are all halved
// until they do; none if not even single pixels would.
std::optional<PackedPictures> PackPictures(std::span<const Picture* const> pictures, int gap, int largestSide);

} // namespace Engine
