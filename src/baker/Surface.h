#pragma once
// The skin of one part as a fine mesh in the part's own space, from which its levels of detail are simplified.

#include "baker/Recipe.h"

namespace Baker {

struct Surface
{
    std::vector<glm::vec3> points; // points on the edge of a paint exist twice, so that simplifying keeps the edge
    std::vector<int> paints;       // for each point the index of its paint; -1 for none
    std::vector<unsigned> indices;
    float cell = 0; // the spacing of the grid on which the surface was found
    Bounds bounds;
};

// `fineness` is 1 for a portrait, and less for a coarser mesh. The time that FindSurface takes grows with its square.
Surface FindSurface(const Part& part, float fineness);

// The indices of fewer triangles between the same points. None is further than `error` from the surface.
std::vector<unsigned> Simplified(const Surface& surface, float error);

// Replaces the surface's triangles by fewer ones, and removes points that are no longer used.
void Thin(Surface& surface, float error);

} // namespace Baker
