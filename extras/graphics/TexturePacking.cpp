/*
 * Finds a square that holds all pictures by repeated trial packing, then pastes them into it. The
 * areas come from the trial that succeeded, so each picture is shrunk to exactly the size that was
 * packed.
 */
#include "extras/graphics/TexturePacking.h"

#include <stb_rect_pack.h>

namespace Engine {
namespace {

// Each picture has a gap to its right and below it, which may reach beyond the edges of the atlas.
bool PlacePictures(std::span<const Picture* const> pictures, int divisor, int gap, int side,
                   std::vector<stbrp_rect>& places)
{
    places.clear();
    for (const Picture* picture : pictures)
        places.push_back(
            {.w = std::max(picture->width / divisor, 1) + gap, .h = std::max(picture->height / divisor, 1) + gap});
    stbrp_context context;
    std::vector<stbrp_node> nodes(side + gap);
    // The target is larger than the atlas by one gap, so a picture at the edge loses no room to
    // its own gap: with a side of 64 and a gap of 2, a picture 64 wide takes all 66.
    stbrp_init_target(&context, side + gap, side + gap, nodes.data(), side + gap);
    return stbrp_pack_rects(&context, places.data(), static_cast<int>(places.size()));
}

} // namespace

std::optional<PackedPictures> PackPictures(std::span<const Picture* const> pictures, int gap, int largestSide)
{
    largestSide = std::clamp(largestSide, 1, Picture::MAX_SIDE);
    std::vector<stbrp_rect> places;
    int side = std::min(32, largestSide);
    // The side grows first, and pictures are halved only at the largest side. A largestSide of 100
    // gives trials at 32, 64 and 100, then at 100 with divisors 2, 4 and so on.
    for (int divisor = 1; !PlacePictures(pictures, divisor, gap, side, places);) {
        if (side < largestSide)
            side = std::min(side * 2, largestSide);
        else if ((divisor *= 2) > Picture::MAX_SIDE)
            return std::nullopt;
    }

    PackedPictures packed{Picture(side, side)};
    for (size_t index = 0; index < places.size(); ++index) {
        const stbrp_rect& place = places[index];
        // The packer keeps the order of its input, so the index also finds the picture. The gap is
        // taken off again here.
        const PixelArea& area = packed.areas.emplace_back(PixelArea{place.x, place.y, place.w - gap, place.h - gap});
        packed.atlas.Paste(pictures[index]->Shrunk(area.width, area.height), area.x, area.y);
    }
    return packed;
}

} // namespace Engine
