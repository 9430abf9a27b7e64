/*
 * Inserts keys and keeps the handles between them where the modes want them. A change runs through
 * AddKey or SetPointMode into EnforceMode, which treats keys and handles separately and ends in
 * the placement for AUTO, FREE, FLAT or LINEAR. UpdateAll follows, since it clamps the handles in
 * time and rebuilds the bounds and the arc table. For placement, a handle's own mode counts only
 * while its key is MIXED.
 */
#include "camera/curves/BezierSpline.h"

#include "engine/Log.h"

#include <glm/gtc/quaternion.hpp>

using BezierUtility::IsKey;
using Engine::Normalized;

namespace {

// Lengths of handles, as shares of the time between two keys.
constexpr float LONGEST_HANDLE = 0.3333f;
constexpr float SHORTEST_AUTO_HANDLE = 0.2f;
constexpr float FLAT_HANDLE = 0.33333f;

float ShareOf(float part, float other)
{
    return part + other == 0 ? 0 : part / (part + other);
}

// Makes an automatic handle that spans between a fifth and a third of the gap. The gap is negative for a left handle.
glm::vec3 FitHandle(const glm::vec3& handle, float gap)
{
    // On the left both numbers are negative, so the ratio is positive. A gap of -2 with handle.x
    // at -0.2 gives 0.1, which is raised to 0.2 and places the handle at -0.4 with its slope kept.
    const float share = gap == 0 ? 0 : std::clamp(handle.x / gap, SHORTEST_AUTO_HANDLE, LONGEST_HANDLE);
    return BezierUtility::GetClampedVectorX(handle, share * gap);
}

} // namespace

// Returns a time, not a distance: a tenth of the way to the other point, but at least 0.1 away.
// For a key at 4, a point at 1 gives 3.7 and one at 3.5 gives 3.9.
float BezierSpline::GetDefaultLeftTangentDist(const glm::vec3& key, const glm::vec3& handle)
{
    return key.x - DEFAULT_TANGENT_DIST * std::max(std::abs(handle.x - key.x), 1.f);
}

float BezierSpline::GetDefaultRightTangentDist(const glm::vec3& key, const glm::vec3& handle)
{
    return key.x + DEFAULT_TANGENT_DIST * std::max(std::abs(handle.x - key.x), 1.f);
}

void BezierSpline::AddKey(glm::vec3 point, bool snapToFrame, bool overwritePrevious)
{
    // Written this way round so that NaN is refused too.
    if (!(point.x >= 0)) {
        Engine::LogWarning("Cannot add keys below a time of 0!");
        return;
    }
    // Comes before the lookup, so that two snapped times in one frame count as the same key.
    if (snapToFrame)
        point = BezierUtility::SnapToFrame(point);
    if (const int known = GetIndexOfKeyFromTime(point.x); known < 0)
        InsertKey(point);
    else if (overwritePrevious)
        points[known] = point;
    else
        Engine::LogWarning("Cannot place a ket on top of another key!");
    EnforceModesAll();
    UpdateAll();
}

void BezierSpline::InsertKey(const glm::vec3& point)
{
    const auto leftOf = [](const glm::vec3& key, const glm::vec3& other) {
        return glm::vec3(GetDefaultLeftTangentDist(key, other), key.y, 0);
    };
    const auto rightOf = [](const glm::vec3& key, const glm::vec3& other) {
        return glm::vec3(GetDefaultRightTangentDist(key, other), key.y, 0);
    };
    // Both lists grow alike, so that each point keeps its mode.
    const auto insert = [this](int at, std::initializer_list<glm::vec3> added) {
        points.insert(points.begin() + at, added);
        modes.insert(modes.begin() + at, added.size(), PointMode::AUTO);
    };
    // Ends on the first later key, or past the end. With keys at 0 and 2, a key at 1 gives next =
    // 3, and its three points go in at index 2, between the two old handles.
    int next = 0;
    while (next < ControlPointCount() && points[next].x < point.x)
        next += 3;

    if (points.empty())
        insert(0, {point});
    else if (next == 0)
        insert(0, {point, rightOf(point, points[0]), leftOf(points[0], point)});
    else if (!ValidatePoint(next))
        insert(ControlPointCount(), {rightOf(points.back(), point), leftOf(point, points.back()), point});
    else
        insert(next - 1, {leftOf(point, points[next - 3]), point, rightOf(point, points[next])});
}

void BezierSpline::SetPointMode(int index, PointMode mode)
{
    if (!ValidatePoint(index))
        return;
    modes[index] = mode == PointMode::BROKEN ? PointMode::MIXED : mode;
    // A handle with a mode of its own needs a MIXED key, or EnforceHandleMode would follow the key
    // instead.
    if (!IsKey(index))
        modes[KeyOf(index)] = PointMode::MIXED;
    for (const int handle : {index - 1, index + 1})
        if (IsKey(index) && ValidatePoint(handle))
            modes[handle] = mode == PointMode::BROKEN ? PointMode::FREE : mode;
    EnforceMode(index);
    UpdateAll();
}

void BezierSpline::EnforceModesAll()
{
    for (int key = 0; key < ControlPointCount(); key += 3)
        EnforceMode(key);
}

void BezierSpline::EnforceMode(int index)
{
    if (!ValidatePoint(index) || ControlPointCount() == 1)
        return;
    // UpdateAutoMode scales by the bounds, so they must match the current keys.
    UpdateSplineBounds();
    if (IsKey(index))
        EnforceKeyMode(index);
    else
        EnforceHandleMode(index);
}

void BezierSpline::EnforceKeyMode(int key)
{
    if (modes[key] == PointMode::AUTO)
        return UpdateAutoMode(key);
    if (modes[key] == PointMode::FREE)
        return UpdateFreeMode(key, key - 1, key + 1, false, false);
    // LINEAR and CONSTANT keys move nothing here. A handle exists only towards another key, so key
    // + 3 * side is valid. For a FLAT key at 3 seconds with the previous one at 0, the left handle
    // lands at about 2.
    for (const int side : {-1, 1}) {
        if (!ValidatePoint(key + side))
            continue;
        if (modes[key] == PointMode::FLAT)
            points[key + side] =
                points[key] + glm::vec3(FLAT_HANDLE * (points[key + 3 * side].x - points[key].x), 0, 0);
        else if (modes[key] == PointMode::MIXED)
            EnforceHandleMode(key + side);
    }
}

void BezierSpline::EnforceHandleMode(int handle)
{
    const int key = KeyOf(handle);
    const bool isLeft = handle < key;
    // SetPointMode comes back through EnforceKeyMode, but by then the key is FREE, or MIXED with
    // FREE handles, so the recursion ends in UpdateFreeMode.
    if (modes[key] == PointMode::FREE)
        UpdateFreeMode(key, key - 1, key + 1, isLeft, !isLeft);
    else if (modes[key] != PointMode::MIXED) // the handle is no longer where the key's mode would put it
        SetPointMode(key, modes[key] == PointMode::FLAT ? PointMode::FREE : PointMode::BROKEN);
    else if (modes[handle] == PointMode::AUTO)
        UpdateAutoMode(key);
    else if (modes[handle] == PointMode::FREE)
        UpdateFreeMode(key, isLeft ? handle : -1, isLeft ? -1 : handle, isLeft, !isLeft);
    else if (modes[handle] == PointMode::LINEAR)
        points[handle] = points[isLeft ? key - 3 : key + 3];
}

// A handle that isn't being moved takes the slope of the other one. The left handle is placed first.
void BezierSpline::UpdateFreeMode(int key, int left, int right, bool movingLeft, bool movingRight)
{
    const auto place = [&](int handle, int other, int neighbour, bool isMoving) {
        if (!ValidatePoint(handle) || (!isMoving && !ValidatePoint(other)))
            return;
        const glm::vec3 gap = points[neighbour] - points[key];
        // For time and value only the slope matters, as the clamp sets x to a third of the gap.
        // With the next key 3 seconds away, a right handle dragged to an offset of (0.5, 1) lands
        // near (1, 2).
        const glm::vec3 direction = isMoving ? Normalized(points[handle] - points[key])
                                             : Normalized(points[key] - points[other]) * LONGEST_HANDLE;
        points[handle] =
            points[key] + BezierUtility::GetClampedVectorX(direction * glm::length(gap), LONGEST_HANDLE * gap.x);
    };
    // If neither handle moves, the left one copies the slope of the right one first, so the right
    // one's slope wins.
    place(left, right, key - 3, movingLeft);
    place(right, left, key + 3, movingRight);
}

// Computes the handles in a space in which the spline's bounds measure 1 by 1, so that seconds and values have the same
// weight.
void BezierSpline::UpdateAutoMode(int key)
{
    const bool hasPrevious = ValidatePoint(key - 3), hasNext = ValidatePoint(key + 3);
    const glm::vec3 scale(bounds.size.x == 0 ? 1 : bounds.size.x, bounds.size.y == 0 ? 1 : bounds.size.y, 1);
    const auto scaledTo = [&](int other) {
        return ValidatePoint(other) ? glm::vec3(glm::vec2((points[other] - points[key]) / scale), 0) : glm::vec3(0);
    };
    const glm::vec3 previous = scaledTo(key - 3), next = scaledTo(key + 3);
    // An end key uses its single neighbour for both directions, so the angle is 0 and its handle
    // points straight at that neighbour.
    const glm::vec3 in = Normalized(hasPrevious ? -previous : next), out = Normalized(hasNext ? next : -previous);

    const auto weightOf = [](const glm::vec3& own, const glm::vec3& other) {
        constexpr float TIME_WEIGHT = 60;
        return std::hypot(TIME_WEIGHT * ShareOf(std::abs(own.x), std::abs(other.x)),
                          ShareOf(std::abs(own.y), std::abs(other.y)));
    };
    const float previousWeight = weightOf(previous, next), nextWeight = weightOf(next, previous);
    if (previousWeight + nextWeight == 0)
        return;
    const float leftShare = BezierUtility::QuadEaseInOut(ShareOf(previousWeight, nextWeight));
    const float rightShare = BezierUtility::QuadEaseInOut(ShareOf(nextWeight, previousWeight));

    // Turns the direction with the higher y clockwise towards the other. The farther one neighbour
    // is, the more the tangent leans to the direction of the nearer one.
    const bool steepens = out.y > in.y;
    const float turn = -Engine::Angle(in, out) * (steepens ? rightShare : leftShare);
    const glm::vec3 direction = Engine::AngleAxis(turn, {0, 0, 1}) * (steepens ? out : in);
    if (hasPrevious) {
        const float length = 2 * glm::length(hasNext ? next : previous) * leftShare;
        points[key - 1] = points[key] + FitHandle(-direction * length, previous.x) * scale;
    }
    if (hasNext) {
        const float length = 2 * glm::length(hasPrevious ? previous : next) * rightShare;
        points[key + 1] = points[key] + FitHandle(direction * length, next.x) * scale;
    }
}

// Keeps time from running backwards within a segment. Axis 1 is left out, so values may overshoot
// the keys.
void BezierSpline::EnforceTangentDistances()
{
    for (int key = 0; key + 3 < ControlPointCount(); key += 3)
        for (const int handle : {key + 1, key + 2})
            for (const int axis : {0, 2})
                points[handle][axis] =
                    std::max(points[key][axis], std::min(points[handle][axis], points[key + 3][axis]));
}

void BezierSpline::UpdateAll()
{
    // Must come first, because the arc table samples the curve and so depends on the handles.
    EnforceTangentDistances();
    UpdateSplineBounds();
    arcTable = BezierUtility::GetArcTimeLengthMap(*this);
}
