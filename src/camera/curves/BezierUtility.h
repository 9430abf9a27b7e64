#pragma once
// The arithmetic of camera splines, whose x is time in seconds and whose y is the value.

#include "engine/Math.h"

#include <span>
#include <vector>

class BezierSpline;

namespace BezierUtility {

inline constexpr int TARGET_FRAME_RATE = 30;       // keys are set on a grid of this many frames a second
inline constexpr int APPROXIMATION_INTERVALS = 25; // how many entries the arc table has for each segment

struct ArcTimeLength
{
    float arcTime = 0;   // the curve's parameter, from 0 to 1 over the whole spline
    float arcLength = 0; // how far x has moved up to this parameter, in seconds
};

// A point of a cubic segment. t is clamped to the range from 0 to 1.
glm::vec3 GetPoint(const glm::vec3& p0, const glm::vec3& p1, const glm::vec3& p2, const glm::vec3& p3, float t);

std::vector<ArcTimeLength> GetArcTimeLengthMap(const BezierSpline& spline);

// The curve's parameter at which this share (0 to 1) of the spline's time has passed.
float GetConstantTime(float share, std::span<const ArcTimeLength> table);

glm::vec3 SnapToFrame(const glm::vec3& point);

constexpr bool IsKey(int index)
{
    return index % 3 == 0;
}

// Scales x and y so that x gets this value and the slope stays the same. If x was 0, y becomes 0.
glm::vec3 GetClampedVectorX(const glm::vec3& vector, float x);

float QuadEaseInOut(float t);

} // namespace BezierUtility
