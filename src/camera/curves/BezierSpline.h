#pragma once
// One animated number of a camera sequence: a chain of cubic Bezier segments whose x is time in seconds and whose y is
// the value. Every third point is a key, and the two between keys are their handles, as absolute positions. Every index
// is allowed: a point that doesn't exist is read as zero, and changing it does nothing.
//
// All keys have different times from 0 on, in ascending order, and handles stay within the times of their segment. What
// an editor of curves needs beyond this is in extras/camera/SplineEditor.h. In JSON a spline is written out as it is,
// or given by its keys:
//
//     {"points": [[0, 1, 0], ...], "modes": ["AUTO", ...]}
//     {"0": "10 flat", "1.5": 14, "2": "12 linear"}       a word is the key's mode; AUTO if there is none
//     12                                                  constant

#include "animation/Curve.h"
#include "camera/curves/BezierUtility.h"
#include "engine/scene/Codecs.h"

#include <array>

struct SplineBox
{
    glm::vec3 center{0};
    glm::vec3 size{0};

    glm::vec3 Min() const { return center - size / 2.f; }
    glm::vec3 Max() const { return center + size / 2.f; }

    bool operator==(const SplineBox&) const = default;
};

class BezierSpline
{
public:
    enum class PointMode
    {
        AUTO,     // the handles follow from the neighbouring keys
        FREE,     // both handles of a key lie on one line
        FLAT,     // both handles are level with the key
        BROKEN,   // can be set, but is stored as MIXED with FREE handles
        LINEAR,   // each handle is at the position of the neighbouring key
        CONSTANT, // the value stays that of the first key until the segment's very end
        MIXED,    // each handle has its own mode
    };

    static constexpr float DEFAULT_TANGENT_DIST = 0.1f;

    std::string splineName;
    Engine::Color splineColor;
    bool lockTangentsToMinDistance = false;

    void Initialize(std::string name);
    void Reset(); // removes all keys
    bool Initialized() const { return initialized; }

    int ControlPointCount() const { return static_cast<int>(points.size()); }
    int CurveCount() const { return (ControlPointCount() - 1) / 3; }
    int KeyCount() const { return (ControlPointCount() + 2) / 3; }
    bool ValidatePoint(int index) const { return index >= 0 && index < ControlPointCount(); }
    glm::vec3 GetControlPoint(int index) const { return ValidatePoint(index) ? points[index] : glm::vec3(0); }
    PointMode GetControlPointMode(int index) const { return ValidatePoint(index) ? modes[index] : PointMode::FREE; }
    bool IsMode(int index, PointMode mode) const { return ValidatePoint(index) && modes[index] == mode; }
    bool IsConstantCurve(int startKey) const;
    int GetIndexOfKeyFromTime(float time) const; // the key at exactly this time; -1 if there is none
    bool IsKeyAvailable(float time) const { return GetIndexOfKeyFromTime(time) < 0; }

    // The rectangle around the keys. If there are several and all their values are below 0, it still reaches up to 0.
    const SplineBox& SplineBounds() const { return bounds; }

    // Where a time lies between the first key and the last, from 0 to 1.
    float ShareAt(float time) const
    {
        const float start = bounds.Min().x;
        return time >= bounds.Max().x ? 1 : Engine::Clamp01((time - start) / std::max(bounds.size.x, 0.01f));
    }

    // t runs from 0 to 1. With convertToConstantTime it is a share of the spline's time, else it runs evenly over the
    // segments.
    glm::vec3 Evaluate(float t, bool convertToConstantTime = true, bool ignoreConstantCurve = false) const;

    // These set keys and place their handles. They are in BezierSplineHandles.cpp.
    void AddKey(glm::vec3 point, bool snapToFrame = true, bool overwritePrevious = false);
    void SetPointMode(int index, PointMode mode);
    void EnforceMode(int index); // moves the handles as the modes require; if `index` is a handle, it was just dragged
    void EnforceModesAll();
    void EnforceTangentDistances();
    void UpdateAll();
    static float GetDefaultLeftTangentDist(const glm::vec3& key, const glm::vec3& handle);
    static float GetDefaultRightTangentDist(const glm::vec3& key, const glm::vec3& handle);

    // Makes one spline of a group from the group's keys in JSON. A key has one number for each of the `partCount`
    // splines, of which this spline takes the one at `part`, or a single number for all of them. Throws Json::Error.
    static BezierSpline FromKeys(const Json::Value& json, size_t part, size_t partCount);

    bool operator==(const BezierSpline& other) const { return points == other.points && modes == other.modes; }

private:
    friend struct Json::Codec<BezierSpline>;
    friend class SplineEditor;

    static int KeyOf(int handle) { return handle % 3 == 1 ? handle - 1 : handle + 1; }
    void UpdateSplineBounds();
    void InsertKey(const glm::vec3& point);
    void EnforceKeyMode(int key);
    void EnforceHandleMode(int handle);
    void UpdateAutoMode(int key);
    void UpdateFreeMode(int key, int left, int right, bool movingLeft, bool movingRight); // -1: no such handle

    std::vector<glm::vec3> points;
    std::vector<PointMode> modes;
    SplineBox bounds;
    std::vector<BezierUtility::ArcTimeLength> arcTable;
    bool initialized = false;
};

JSON_ENUM(BezierSpline::PointMode, AUTO, FREE, FLAT, BROKEN, LINEAR, CONSTANT, MIXED)

template <> struct Json::Codec<BezierSpline>
{
    static void Read(const Value& json, BezierSpline& into, const ReadOptions& options);
    static Value Write(const BezierSpline& spline, const WriteOptions& options);
};
