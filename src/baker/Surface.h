#pragma once
// The skin of one part as a fine mesh in the part's own space, from which its levels of detail are simplified.

#include "baker/Recipe.h"

namespace Baker {

struct Surface
{
    std::vector<glm::vec3> points; // doubled along the edges of paint, which simplifying then keeps
    std::vector<int> paints;       // by point: the index of its paint, or -1
    std::vector<unsigned> indices;
    float cell = 0; // the spacing of the grid that it was found on
    Bounds bounds;
};

// `fineness` is 1 for portraits; the time taken grows with its square.
Surface FindSurface(const Part& part, float fineness);

// Fewer triangles on the same points, none further than `error` from the surface.
std::vector<unsigned> Simplified(const Surface& surface, float error);

// Simplifies for good and forgets the points that are no longer used.
void Thin(Surface& surface, float error);

} // namespace Baker
