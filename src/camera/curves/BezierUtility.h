#pragma once
// The arithmetic of camera splines, whose x is time in seconds and whose y is the value.

#include "engine/Math.h"

#include <span>
#include <vector>

class BezierSpline;

namespace BezierUtility {

inline constexpr int TARGET_FRAME_RATE = 30;       // of the grid on which keys are set
inline constexpr int APPROXIMATION_INTERVALS = 25; // entries of the arc table for each segment

struct ArcTimeLength
{
    float arcTime = 0;   // the curve's parameter, 0 to 1 over the whole spline
    float arcLength = 0; // how far x has come by then
};

// Of a cubic segment, with t clamped to 0 and 1.
glm::vec3 GetPoint(const glm::vec3& p0, const glm::vec3& p1, const glm::vec3& p2, const glm::vec3& p3, float t);

std::vector<ArcTimeLength> GetArcTimeLengthMap(const BezierSpline& spline);

// The parameter at which this share of the spline's time has passed.
float GetConstantTime(float share, std::span<const ArcTimeLength> table);

glm::vec3 SnapToFrame(const glm::vec3& point);

constexpr bool IsKey(int index)
{
    return index % 3 == 0;
}

// The vector with that x and the same slope. One that runs along the y axis stays on it.
glm::vec3 GetClampedVectorX(const glm::vec3& vector, float x);

float QuadEaseInOut(float t);

} // namespace BezierUtility
