/*
 * Does the arithmetic behind BezierSpline, chiefly a table that maps a share of the spline's time
 * back to the curve parameter.
 */
#include "camera/curves/BezierUtility.h"

#include "animation/Bezier.h"
#include "animation/Ease.h"
#include "camera/curves/BezierSpline.h"

namespace BezierUtility {

using glm::vec3;

vec3 GetPoint(const vec3& p0, const vec3& p1, const vec3& p2, const vec3& p3, float t)
{
    return Engine::Bezier({p0, p1, p2, p3}, Engine::Clamp01(t));
}

std::vector<ArcTimeLength> GetArcTimeLengthMap(const BezierSpline& spline)
{
    const int count = spline.CurveCount() * APPROXIMATION_INTERVALS;
    std::vector<ArcTimeLength> table(1);
    float previous = spline.GetControlPoint(0).x;
    for (int i = 1; i <= count; i++) {
        const float parameter = float(i) / float(count);
        // Asks for no conversion to constant time, as that would read the very table being built.
        // Only x is summed, so the lengths are seconds.
        const float x = spline.Evaluate(parameter, false, false).x;
        table.push_back({parameter, table.back().arcLength + std::abs(x - std::exchange(previous, x))});
    }
    return table;
}

float GetConstantTime(float share, std::span<const ArcTimeLength> table)
{
    if (share <= 0 || share >= 1)
        return Engine::Clamp01(share);
    if (table.size() < 2 || table.back().arcLength <= 0)
        return 0;
    // With entries (0, 0), (0.5, 1) and (1, 4), a share of 0.5 looks for length 2, a third of the
    // way from 0.5 to 1, and gives 0.667.
    const float target = table.back().arcLength * share;
    const auto to = std::ranges::lower_bound(table.begin() + 1, table.end() - 1, target, {}, &ArcTimeLength::arcLength);
    const auto from = to - 1;
    return Engine::Lerp(from->arcTime, to->arcTime, Engine::InverseLerp(from->arcLength, to->arcLength, target));
}

vec3 SnapToFrame(const vec3& point)
{
    return {std::floor(point.x * TARGET_FRAME_RATE + 0.5f) / TARGET_FRAME_RATE, point.y, point.z};
}

vec3 GetClampedVectorX(const vec3& vector, float x)
{
    // Keeps the slope: (2, 4) at x = 1 gives (1, 2). A vector with x = 0 has no usable slope and
    // becomes level.
    return {x, vector.x == 0 ? 0 : x * vector.y / vector.x, vector.z};
}

float QuadEaseInOut(float t)
{
    return Engine::Eased(Engine::Ease::IN_OUT_QUAD, t);
}

} // namespace BezierUtility
