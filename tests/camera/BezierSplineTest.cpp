/*
 * Checks how camera curves are read from JSON, evaluated, edited and repaired. A spline is a row
 * of control points with time in x and value in y; every third point is a key, and the points
 * beside it are its handles. Curve groups join splines into one camera property, and a sequence
 * evaluates them by a share of its duration. The splines come from short texts that map times to
 * values, with an optional mode after the value.
 */
#include "camera/SuperCamSequence.h"

#include <gtest/gtest.h>

namespace {

BezierSpline Spline(const char* text)
{
    return Json::Parse<BezierSpline>(text);
}

// Rounds to hundredths, so that points can be compared exactly.
glm::vec2 At(const BezierSpline& spline, int index)
{
    return glm::round(glm::vec2(spline.GetControlPoint(index)) * 100.f) / 100.f;
}

TEST(BezierSpline, IsEvaluatedEvenlyInTime)
{
    // The keys are unevenly spaced on purpose. A share of 0.05 must give time 0.1, although the
    // first of the two segments covers only a tenth of the time.
    const BezierSpline spline = Spline(R"({"0": "0 flat", "0.2": 5, "2": "-3 flat"})");
    for (const float share : {0.05f, 0.1f, 0.5f, 0.9f})
        EXPECT_NEAR(spline.Evaluate(share).x, 2 * share, 0.002);
    EXPECT_EQ(spline.Evaluate(0.5f, false), glm::vec3(0.2f, 5, 0)) << "unconverted, each segment gets the same share";
    // A share beyond 1 stays at the last key.
    EXPECT_EQ(spline.Evaluate(7), glm::vec3(2, -3, 0));
    EXPECT_EQ(Json::Read<BezierSpline>(Json::Write(spline)).Evaluate(0.3f), spline.Evaluate(0.3f));

    EXPECT_EQ(BezierSpline().Evaluate(1), glm::vec3(0));
    EXPECT_EQ(Spline("4").Evaluate(0.5f).y, 4);
    // A share of 0.125 is time 0.25 of 2, a quarter of the way up to 8.
    EXPECT_NEAR(Spline(R"({"0": "0 linear", "1": "8 linear", "2": 0})").Evaluate(0.125f).y, 2, 0.02);
    // The bounds take in the value 0 even when all keys lie below it.
    EXPECT_EQ(Spline(R"({"0": -2, "1": -6})").SplineBounds().Max().y, 0);
}

TEST(BezierSpline, AConstantSegmentHoldsToItsVeryEnd)
{
    const BezierSpline spline = Spline(R"({"0": 1, "1": "3 constant"})");
    EXPECT_EQ(spline.Evaluate(0.99f).y, 1);
    EXPECT_EQ(spline.Evaluate(1).y, 3);
    // The last argument makes the evaluation pass over the constant mode, which gives the middle
    // between 1 and 3.
    EXPECT_NEAR(spline.Evaluate(0.5f, false, true).y, 2, 0.01);
}

TEST(BezierSpline, AddsAndRemovesKeys)
{
    std::string log;
    const auto sink = Engine::SetLogSink([&](Engine::LogLevel, std::string_view text) { log += text; });
    BezierSpline spline;
    // The keys come out of order and are sorted by time. 1.01 ends up at 1, while the last two are
    // refused, one for its negative time and one because there is a key at 2 already.
    for (const glm::vec3 key : {glm::vec3(2, 1, 0), {3, 1, 0}, {1.01f, 1, 0}, {1.5f, 4, 0}, {-0.1f, 0, 0}, {2, 9, 0}})
        spline.AddKey(key);
    Engine::SetLogSink(sink);
    EXPECT_EQ(log, "Cannot add keys below a time of 0!Cannot place a ket on top of another key!");
    // With these arguments the key at 3 is replaced, so the count stays at 4.
    spline.AddKey({3, 2, 0}, true, true);
    ASSERT_EQ(spline.KeyCount(), 4);
    EXPECT_EQ((std::vector{At(spline, 0), At(spline, 3), At(spline, 6), At(spline, 9)}),
              (std::vector<glm::vec2>{{1, 1}, {1.5f, 4}, {2, 1}, {3, 2}}));
    EXPECT_EQ(At(spline, 2).y, 4) << "an even peak gets level handles";
    EXPECT_EQ(At(spline, 4).y, 4);
}

TEST(CurveGroups, EachSplineRunsOverItsOwnKeys)
{
    SuperCamSequence sequence;
    Engine::ReadStrictly(Json::ParseText(R"({"duration": 2, "curves": {
        "Move": {"splines": [{"0.5": 10, "1": 20}, 3, {"0": 0, "2": 8}]}, "Roll": {"0": 0, "4": 40}}})"),
                         sequence);
    // A share of 0.375 is 0.75 s: the first spline is halfway from 10 to 20, and the third has
    // reached 3 of 8. Before its first key at 0.5 s, the first spline holds 10.
    for (const auto& [normal, expected] :
         {std::pair{0.f, glm::vec3(10, 3, 0)}, {0.25f, {10, 3, 2}}, {0.375f, {15, 3, 3}}, {1.f, {20, 3, 8}}})
        EXPECT_LT(glm::distance(sequence.Evaluate(CameraCurve::MOVE, normal), expected), 0.01) << normal;
    // Roll has keys up to 4 s, but the sequence ends at 2 s, halfway to 40.
    EXPECT_NEAR(sequence.Evaluate(CameraCurve::ROLL, 1).x, 20, 0.01);
    EXPECT_NEAR(sequence.Evaluate(CameraCurve::ROLL, 1, 1).x, 10, 0.01);
    EXPECT_EQ(sequence.Evaluate(CameraCurve::FOV, 1), glm::vec3(0));
}

TEST(CurveGroups, WrongOnesFailThePackerAndAreReplacedAtRunTime)
{
    // Strict reading throws, while ordinary reading lets these pass and leaves it to
    // ValidateCurveGroups to put usable groups in their place.
    for (const char* text : {R"({"Roll": {"splines": [1, 2, 3]}})", R"({"Rol": 1})"}) {
        SuperCamSequence sequence;
        EXPECT_THROW(Engine::ReadStrictly(Json::ParseText(text), sequence.curveGroups), Json::Error) << text;
        Json::Read(Json::ParseText(text), sequence.curveGroups);
        sequence.ValidateCurveGroups();
        EXPECT_EQ(sequence.curveGroups.size(), 18u);
        EXPECT_EQ(sequence.Evaluate(CameraCurve::ROLL, 0), glm::vec3(0));
    }
    // These can't be made into splines at all, so even ordinary reading throws.
    for (const char* text : {R"({"Move": [1, 2]})", R"({"FOV": {"0": "1 out"}})", R"({"FOV": {"-1": 1}})",
                             R"({"FOV": {"splines": [{"points": [0, 1], "modes": [0, 0]}]}})"})
        EXPECT_THROW(Json::Parse<CurveGroups>(text), Json::Error) << text;
}

} // namespace
