#pragma once
// The cubic Bezier curve from the first point to the last, which bends toward the two points between them.

#include "engine/Math.h"

#include <array>

namespace Engine {

inline glm::vec3 Bezier(const std::array<glm::vec3, 4>& points, float t)
{
    const float rest = 1 - t;
    return rest * rest * (rest * points[0] + 3 * t * points[1]) + t * t * (3 * rest * points[2] + t * points[3]);
}

} // namespace Engine
