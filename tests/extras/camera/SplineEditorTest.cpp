/*
 * Edits Bezier splines and checks the helpers for curves and frame times that go with them. Keys
 * sit at every third control point, with two handles between neighbours, so n keys make 3n - 2
 * points. A SplineEditor works on the spline it is given, so each edit shows in that spline at
 * once. The tests set keys or handles and then read back positions and modes, by hand-worked
 * values as well as by rules that hold after any edit.
 */
#include "extras/camera/SplineEditor.h"

#include "extras/camera/SuperCamTools.h"

#include <gtest/gtest.h>

#include <random>

namespace {

using enum BezierSpline::PointMode;

// Rounding to hundredths lets positions be compared exactly despite float errors; z is dropped.
glm::vec2 At(const BezierSpline& spline, int index)
{
    return glm::round(glm::vec2(spline.GetControlPoint(index)) * 100.f) / 100.f;
}

TEST(SplineEditor, RemovesKeysWithTheirHandles)
{
    auto spline = Json::Parse<BezierSpline>(R"({"1": 1, "1.5": 4, "2": 1, "3": 2})");
    // Point 1 is a handle, so nothing is removed. Point 3 is the key at 1.5, and after it is gone
    // the key at 2 moves up to index 3.
    SplineEditor(spline).RemoveKey(1);
    SplineEditor(spline).RemoveKey(3);
    EXPECT_EQ(At(spline, 3), glm::vec2(2, 1));
    SplineEditor(spline).RemoveKey(6);
    SplineEditor(spline).RemoveKey(0);
    EXPECT_EQ(spline.ControlPointCount(), 1);
    EXPECT_EQ(At(spline, 0), glm::vec2(2, 1));
    SplineEditor(spline).RemoveKey(0);
    EXPECT_EQ(spline.KeyCount(), 0);
}

TEST(SplineEditor, HandlesFollowTheirModes)
{
    BezierSpline spline = Json::Parse<BezierSpline>(R"({"0": 0, "1.5": "3 flat", "3": 6})");
    // The gap between the keys is 1.5, so a handle lies 0.5 from its key at 1.5. Being flat, it
    // keeps the height 3.
    EXPECT_EQ(At(spline, 2), glm::vec2(1, 3));
    EXPECT_EQ(At(spline, 4), glm::vec2(2, 3));

    spline.SetPointMode(3, FREE);
    // From the key (1.5, 3) to (0.5, 1) the slope is 2. Half a unit before the key that gives the
    // height 2, and half a unit after it 4, as the handle on the other side turns along.
    SplineEditor(spline).SetControlPoint(2, {0.5f, 1, 0});
    EXPECT_EQ(At(spline, 2), glm::vec2(1, 2)) << "the slope counts; the length is a third of the gap";
    EXPECT_EQ(At(spline, 4), glm::vec2(2, 4));

    spline.SetPointMode(3, FLAT);
    // A handle dragged off the level makes a flat key free.
    SplineEditor(spline).SetControlPoint(4, {2, 4, 0});
    EXPECT_TRUE(spline.IsMode(3, FREE));

    spline.SetPointMode(3, AUTO);
    // Dragging one handle of an automatic key splits the key into two sides with modes of their
    // own. The slope is (1 - 3) / (2.5 - 1.5) = -2, so the handle ends at (2, 2).
    SplineEditor(spline).SetControlPoint(4, {2.5f, 1, 0});
    EXPECT_TRUE(spline.IsMode(3, MIXED) && spline.IsMode(2, FREE) && spline.IsMode(4, FREE));
    EXPECT_EQ(At(spline, 4), glm::vec2(2, 2));
    EXPECT_EQ(At(spline, 2), glm::vec2(1, 2)) << "broken: the other one stays";

    spline.SetPointMode(4, LINEAR);
    // A linear handle lies on the neighbouring key itself, here (3, 6), not a third of the way
    // there.
    EXPECT_EQ(At(spline, 4), At(spline, 6));
}

// Makes up to 3000 random edits and checks after each that the points are still in order. The
// fixed seed repeats the same edits in every run, so the number printed with a failure leads back
// to it.
TEST(SplineEditor, StaysSoundUnderAnyEditing)
{
    const auto sink = Engine::SetLogSink([](Engine::LogLevel, std::string_view) {});
    std::mt19937 random(1);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    BezierSpline spline;
    for (int edit = 0; edit < 3000 && !HasFailure(); edit++) {
        // Ranges from -1 to the count, one past either end, so that edits also have to cope with
        // indices that don't exist.
        const int index = below(spline.ControlPointCount() + 2) - 1;
        const glm::vec3 point{below(12) - 1, below(3), 0}; // few different values, so that points often coincide
        const std::function<void()> edits[] = {
            [&] { spline.AddKey(point); },
            [&] { SplineEditor(spline).RemoveKey(index); },
            [&] { SplineEditor(spline).RemoveKey(index); },
            [&] { SplineEditor(spline).SetControlPoint(index, point); },
            [&] { SplineEditor(spline).SpaceOutTangentsFromKey(index); },
            [&] { spline.SetPointMode(index, static_cast<BezierSpline::PointMode>(below(7))); }};
        edits[below(6)]();
        for (int i = 0; i < spline.ControlPointCount(); i++) {
            // i - i % 3 is the key at or before point i: point 5 lies between keys 3 and 6. No
            // point may come before its key, or after the next one.
            const float start = spline.GetControlPoint(i - i % 3).x, time = spline.GetControlPoint(i).x;
            EXPECT_TRUE(std::isfinite(spline.GetControlPoint(i).y) && time >= 0 && time >= start) << edit;
            // The last point is a key without a successor, so it must be ruled out before the next
            // key is read.
            EXPECT_TRUE(i + 1 == spline.ControlPointCount() || time <= spline.GetControlPoint(i - i % 3 + 3).x) << edit;
        }
    }
    // The loop stops at a failure without leaving the test, so the former sink is put back in any
    // case.
    Engine::SetLogSink(sink);
}

TEST(SplineEditor, FindsWhatLiesUnderTheCursor)
{
    auto spline = Json::Parse<BezierSpline>(R"({"1": 2, "2": 4, "4": 2})");
    const SplineEditor editor(spline);
    EXPECT_EQ(editor.ClosestPoint({2.1f, 4, 0}, true, 0.5f), 3);
    EXPECT_EQ(editor.ClosestPoint({2.1f, 4, 0}, true, 0.05f), -1);
    const glm::vec3 handle = spline.GetControlPoint(1);
    EXPECT_EQ(editor.ClosestPoint(handle, false, 0.5f), 1);
    // With true only keys are candidates, so a handle isn't found even at its own position.
    EXPECT_NE(editor.ClosestPoint(handle, true, 5), 1);

    for (const auto& [x, isWithin] : {std::pair(0.9f, false), {1.1f, true}, {3.9f, true}, {4.1f, false}}) {
        EXPECT_EQ(editor.WithinRange({x, 0, 0}), isWithin) << x;
        // Outside the keys, which reach from 1 to 4, the zero vector stands for no point.
        EXPECT_EQ(editor.ScreenToCurvePoint({x, 2, 0}) != glm::vec3(0), isWithin) << x;
    }
    const std::vector<int> highKeys = {3};
    // The box covers x from 0 to 9 and y from 3 to 5; of the keys only the one at (2, 4) lies in
    // it.
    const SplineBox box{.center = {4.5f, 4, 0}, .size = {9, 2, 0}};
    EXPECT_EQ(editor.GetPointsInBounds(box), highKeys);

    auto single = Json::Parse<BezierSpline>(R"({"1": 2})");
    for (const float y : {2, 7})
        EXPECT_EQ(SplineEditor(single).ScreenToCurvePoint({1, y, 0}), glm::vec3(1, 2, 0));
}

TEST(SplineEditor, DerivativesFollowTheirCurves)
{
    const glm::vec3 p0{0, 1, 0}, p1{1, 5, 2}, p2{3, -2, 1}, p3{4, 0, 0};
    const auto mix = [](glm::vec3 a, glm::vec3 b, float t) { return a + (b - a) * t; };
    const auto quadratic = [&](glm::vec3 a, glm::vec3 b, glm::vec3 c, float t) {
        return mix(mix(a, b, t), mix(b, c, t), t);
    };
    const auto cubic = [&](float t) { return mix(quadratic(p0, p1, p2, t), quadratic(p1, p2, p3, t), t); };
    constexpr float STEP = 1e-2f;
    for (const float t : {0.1f, 0.5f, 0.8f}) {
        // The central difference of a cubic is off by its third derivative times STEP squared over
        // 6, about 0.002 for these points, well below the tolerance.
        const glm::vec3 slope = (cubic(t + STEP) - cubic(t - STEP)) / (2 * STEP);
        EXPECT_LT(glm::distance(BezierUtility::GetCubicFirstDerivative(p0, p1, p2, p3, t), slope), 0.02f) << t;
        const glm::vec3 flatter = (quadratic(p0, p1, p2, t + STEP) - quadratic(p0, p1, p2, t - STEP)) / (2 * STEP);
        EXPECT_LT(glm::distance(BezierUtility::GetQuadraticFirstDerivative(p0, p1, p2, t), flatter), 0.02f) << t;
    }
    EXPECT_EQ(BezierUtility::GetFirstDerivative(p0, p1, p2, p3, 7), 3.f * (p3 - p2)) << "no further than the end";
    // The whole vector shrinks by 1 / 4 to bring y down to 1, so its direction stays. A y of 0
    // must not lead to a division by zero.
    EXPECT_EQ(BezierUtility::GetClampedVectorY({2, 4, 0}, 1), glm::vec3(0.5f, 1, 0));
    EXPECT_EQ(BezierUtility::GetClampedVectorY({2, 0, 0}, 0), glm::vec3(0));
    for (const auto ease : {BezierUtility::CubicEaseInOut, BezierUtility::SineEaseInOut})
        for (const float t : {0.f, 0.5f, 1.f})
            EXPECT_NEAR(ease(t), t, 1e-6);
}

TEST(SplineEditor, TimesSnapToTheNearestFrame)
{
    EXPECT_EQ(SuperCamUtility::NormalizeTime(3, 0), 0);
    EXPECT_EQ(SuperCamUtility::NormalizeTime(3, 4), 0.75f);
    // At 30 frames a second 0.05 is frame 1.5. Snapping rounds up to frame 2, while TimeToFrame
    // cuts off to 1. Times past the length end at the length.
    EXPECT_FLOAT_EQ(SuperCamUtility::SnapTimeToFrame(0.05f, 1), 2.f / 30);
    EXPECT_FLOAT_EQ(SuperCamUtility::SnapTimeToFrame(5, 1), 1);
    EXPECT_EQ(SuperCamUtility::TimeToFrame(0.05f), 1);
}

} // namespace
