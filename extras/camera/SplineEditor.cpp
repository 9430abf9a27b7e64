/*
 * Changes and queries the control points of one spline, which lie in a row with a key at every
 * third index (0, 3, 6) and its handles beside it. RemoveKey and SetControlPoint check the index,
 * change the points, enforce the modes and call UpdateAll last. EnforceAdjacentTangentMove is only
 * a step of such an edit and leaves the update to its caller. The queries don't change the spline.
 * BezierUtility adds the maths of slopes and easing.
 */
#include "extras/camera/SplineEditor.h"

#include "animation/Ease.h"

using BezierUtility::IsKey;
using Engine::Normalized;

namespace {

constexpr float LEAST_KEY_GAP = 0.001f; // seconds that a dragged key stays away from its neighbours

} // namespace

const std::array<Engine::Color, 7> SplineEditor::MODE_COLORS = {
    {{1, 1, 1}, {1, 0.92f, 0.016f}, {0, 1, 1}, {0, 1, 0}, {1, 0, 1}, {0, 0, 0}, {0.68f, 0.3f, 0.57f}}};

void SplineEditor::RemoveKey(int index)
{
    if (!spline.ValidatePoint(index) || !IsKey(index))
        return;
    // Removes the key and its two handles. The first and the last key have only one; there the nearest handle of the
    // next key goes too.
    const int count = std::min(3, spline.ControlPointCount());
    // With 7 points, removing key 3 erases 2 to 4, key 0 erases 0 to 2, and key 6 erases 4 to 6.
    // The row begins and ends with a key each time.
    const int first = std::clamp(index - 1, 0, spline.ControlPointCount() - count);
    spline.points.erase(spline.points.begin() + first, spline.points.begin() + first + count);
    // The modes run parallel to the points, so both lists must lose the same range.
    spline.modes.erase(spline.modes.begin() + first, spline.modes.begin() + first + count);
    spline.EnforceModesAll();
    spline.UpdateAll();
}

void SplineEditor::SetControlPoint(int index, glm::vec3 point)
{
    if (!spline.ValidatePoint(index))
        return;
    if (IsKey(index)) {
        if (spline.ValidatePoint(index + 3))
            point.x = std::min(point.x, spline.points[index + 3].x - LEAST_KEY_GAP);
        // The lower limit comes last and wins if the neighbours leave no room. Between keys at 1
        // and 2, a drag to 2.5 stops at 1.999. The first key can't go below time 0.
        point.x = std::max(point.x, index > 0 ? spline.points[index - 3].x + LEAST_KEY_GAP : 0);
    }
    // This must come before the point is overwritten, because the shift is measured from its old
    // position. For a handle it does nothing.
    EnforceAdjacentTangentMove(index, point - spline.points[index]);
    spline.points[index] = point;
    // A moved key has carried its handles along, so all modes are enforced again; a moved handle
    // needs only its own index.
    if (IsKey(index))
        spline.EnforceModesAll();
    else
        spline.EnforceMode(index);
    spline.UpdateAll();
}

void SplineEditor::EnforceAdjacentTangentMove(int index, const glm::vec3& delta)
{
    for (const int handle : {index - 1, index + 1})
        if (IsKey(index) && spline.ValidatePoint(handle))
            spline.points[handle] += delta;
}

void SplineEditor::SpaceOutTangentsFromKey(int key)
{
    if (!spline.ValidatePoint(key) || !IsKey(key))
        return;
    std::vector<glm::vec3>& points = spline.points;
    // Lays the handles level with the key by giving them its y. Their old positions are still read
    // here to get the new x.
    if (spline.ValidatePoint(key - 1))
        points[key - 1] = {BezierSpline::GetDefaultLeftTangentDist(points[key], points[key - 1]), points[key].y, 0};
    if (spline.ValidatePoint(key + 1))
        points[key + 1] = {BezierSpline::GetDefaultRightTangentDist(points[key], points[key + 1]), points[key].y, 0};
    spline.UpdateAll();
}

glm::vec3 SplineEditor::ClampTangentToKeyRadius(int handle, glm::vec3 point) const
{
    if (!spline.ValidatePoint(handle) || IsKey(handle))
        return point;
    const glm::vec3 key = spline.points[BezierSpline::KeyOf(handle)];
    // Keeps a handle on its own side of the key in time: a right one can't go left of it, nor a
    // left one right of it.
    point.x = handle > BezierSpline::KeyOf(handle) ? std::max(point.x, key.x) : std::min(point.x, key.x);
    // The lock sets the distance exactly, so it also lengthens short handles: from a key at x = 2,
    // level points at 2.1 and at 5 both become 3.
    return spline.lockTangentsToMinDistance ? key + Normalized(point - key) * MAX_TANGENT_DIST : point;
}

glm::vec3 SplineEditor::ScreenToCurvePoint(const glm::vec3& position) const
{
    const std::vector<glm::vec3>& points = spline.points;
    if (points.empty() || position.x < points.front().x || position.x > points.back().x)
        return glm::vec3(0);
    // The parameter is a ratio of straight distances from the first point. With ends at (0, 0) and
    // (10, 0), the position (3, 4) is 5 away and gives 0.5.
    return spline.Evaluate(glm::distance(position, points.front()) / glm::distance(points.back(), points.front()),
                           false);
}

bool SplineEditor::WithinRange(const glm::vec3& position) const
{
    // Both ends are excluded here, while ScreenToCurvePoint accepts them.
    return !spline.points.empty() && position.x > spline.points.front().x && position.x < spline.points.back().x;
}

std::vector<int> SplineEditor::GetPointsInBounds(const SplineBox& box) const
{
    std::vector<int> keys;
    for (int key = 0; key < spline.ControlPointCount(); key += 3)
        if (glm::all(glm::lessThanEqual(box.Min(), spline.points[key])) &&
            glm::all(glm::lessThanEqual(spline.points[key], box.Max())))
            keys.push_back(key);
    return keys;
}

int SplineEditor::ClosestPoint(const glm::vec3& position, bool ignoreTangents, float maxDistance) const
{
    int closest = -1;
    for (int index = 0; index < spline.ControlPointCount(); index += ignoreTangents ? 3 : 1) {
        // The limit shrinks to the best distance so far. The comparison is strict, so of two
        // equally near points the lower index wins.
        if (const float distance = glm::distance(spline.points[index], position); distance < maxDistance) {
            closest = index;
            maxDistance = distance;
        }
    }
    return closest;
}

Engine::Curve SplineEditor::ToAnimationCurve() const
{
    const std::vector<glm::vec3>& points = spline.points;
    const auto tangent = [&](int key, int handle) {
        if (!spline.ValidatePoint(handle))
            return 90.f;
        const glm::vec3 direction = Normalized(points[handle] - points[key]);
        const glm::vec3 withZ = glm::cross(direction, {0, 0, 1}), withY = glm::cross(direction, {0, 1, 0});
        return glm::length(withZ) > glm::length(withY) ? withZ.z : withY.z;
    };
    Engine::Curve curve;
    // A spline with fewer than two keys gives an empty curve.
    for (int key = 0; spline.KeyCount() > 1 && key < spline.ControlPointCount(); key += 3)
        curve.keys.push_back({points[key].x, points[key].y, tangent(key, key - 1), tangent(key, key + 1)});
    return curve;
}

namespace BezierUtility {

using glm::vec3;

vec3 GetFirstDerivative(const vec3& p0, const vec3& p1, const vec3& p2, const vec3& p3, float t)
{
    return GetCubicFirstDerivative(p0, p1, p2, p3, Engine::Clamp01(t));
}

vec3 GetQuadraticFirstDerivative(const vec3& p0, const vec3& p1, const vec3& p2, float t)
{
    return 2 * (1 - t) * (p1 - p0) + 2 * t * (p2 - p1);
}

vec3 GetCubicFirstDerivative(const vec3& p0, const vec3& p1, const vec3& p2, const vec3& p3, float t)
{
    return 3 * (1 - t) * (1 - t) * (p1 - p0) + 6 * (1 - t) * t * (p2 - p1) + 3 * t * t * (p3 - p2);
}

vec3 GetClampedVectorY(const vec3& vector, float y)
{
    // For example, (4, 2, 1) with y = 1 becomes (2, 1, 1). The test avoids a division by zero.
    return {vector.y == 0 ? 0 : y * vector.x / vector.y, y, vector.z};
}

float CubicEaseInOut(float t)
{
    return Engine::Eased(Engine::Ease::IN_OUT_CUBIC, t);
}

float SineEaseInOut(float t)
{
    const float half = std::sin(t * Engine::PI) / 2;
    // The second half mirrors the first around 0.5: t = 0.25 gives about 0.354 and t = 0.75 about
    // 0.646.
    return t < 0.5f ? half : 1 - half;
}

} // namespace BezierUtility
