#pragma once
// The quads of a graphic in the order in which they are drawn, in the space of its object. Each may have a texture of
// its own. The graphic must keep those textures alive until it has called MarkMeshDirty.

#include "engine/Math.h"

#include <array>
#include <vector>

namespace Engine {

class Texture;

struct Quad
{
    // From the bottom left, clockwise. Two equal corners make a triangle.
    std::array<glm::vec2, 4> corners;
    std::array<glm::vec2, 4> uv;
    const Texture* texture = nullptr; // null: plain colour
    Color top;                        // the colour of the two upper corners
    Color bottom;
    bool tinted = true; // if false, only the alpha of the graphic's colour applies, as to outlines and emoji
};

struct QuadMesh
{
    std::vector<Quad> quads;
    bool snapToPixels = false; // puts the graphic's origin on a whole pixel unless it is scaled or turned

    // Adds an upright white quad. Change the other members on the returned quad. `min` and `uvMin` are the bottom left.
    Quad& Add(glm::vec2 min, glm::vec2 max, const Texture* texture = nullptr, glm::vec2 uvMin = {0, 0},
              glm::vec2 uvMax = {1, 1})
    {
        return quads.emplace_back(Quad{.corners = {min, {min.x, max.y}, max, {max.x, min.y}},
                                       .uv = {uvMin, {uvMin.x, uvMax.y}, uvMax, {uvMax.x, uvMin.y}},
                                       .texture = texture});
    }
};

} // namespace Engine
