#pragma once
// Edits one spline of a camera's curves: moving and removing keys, finding points under a cursor, and drawing the
// curve. The game itself only plays splines. A SplineEditor works on the given spline, which must outlive it:
//
//     SplineEditor(spline).RemoveKey(3);

#include "camera/curves/BezierSpline.h"

class SplineEditor
{
public:
    static constexpr float MAX_TANGENT_DIST = 1;
    static const std::array<Engine::Color, 7> MODE_COLORS; // the colours of points, by their mode

    explicit SplineEditor(BezierSpline& spline) : spline(spline) {}

    void RemoveKey(int index);
    void SetControlPoint(int index, glm::vec3 point); // a key moves its handles too, and stops before its neighbours
    void EnforceAdjacentTangentMove(int index, const glm::vec3& delta);
    void SpaceOutTangentsFromKey(int key);

    glm::vec3 ClampTangentToKeyRadius(int handle, glm::vec3 point) const;
    glm::vec3 ScreenToCurvePoint(const glm::vec3& position) const;
    bool WithinRange(const glm::vec3& position) const;
    std::vector<int> GetPointsInBounds(const SplineBox& box) const;                            // finds only keys
    int ClosestPoint(const glm::vec3& position, bool ignoreTangents, float maxDistance) const; // -1: none is near
    Engine::Curve ToAnimationCurve() const; // has the spline's keys, but not its slopes

private:
    BezierSpline& spline;
};

namespace BezierUtility {

// The first derivative of a cubic segment. t is clamped to the range from 0 to 1.
glm::vec3 GetFirstDerivative(const glm::vec3& p0, const glm::vec3& p1, const glm::vec3& p2, const glm::vec3& p3,
                             float t);

// In these functions t isn't clamped.
glm::vec3 GetQuadraticFirstDerivative(const glm::vec3& p0, const glm::vec3& p1, const glm::vec3& p2, float t);
glm::vec3 GetCubicFirstDerivative(const glm::vec3& p0, const glm::vec3& p1, const glm::vec3& p2, const glm::vec3& p3,
                                  float t);

// The vector with the given y and the same slope. Its x is 0 if the original runs along the x axis.
glm::vec3 GetClampedVectorY(const glm::vec3& vector, float y);

float CubicEaseInOut(float t);
float SineEaseInOut(float t); // steep at both ends and level in the middle

} // namespace BezierUtility
