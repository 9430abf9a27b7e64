/*
 * Pins down the conventions of the engine's rotations and colours: the order of Euler turns, the
 * way back from a quaternion, looking along a direction, and the accepted colour texts. Rotations
 * are compared by what they do to a vector where several angles give the same turn.
 */
#include "engine/Math.h"

#include <glm/gtc/quaternion.hpp>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

TEST(Math, TurnsAboutZThenXThenY)
{
    struct Case
    {
        glm::vec3 euler, from, to;
    };
    // The combined cases fail in another order. For 90, 90, 90 the x axis goes to y about Z, to z
    // about X, and back to x about Y.
    for (const auto& [euler, from, to] :
         {Case{{0, 90, 0}, {0, 0, 1}, {1, 0, 0}}, Case{{90, 0, 0}, {0, 0, 1}, {0, -1, 0}},
          Case{{0, 0, 90}, {1, 0, 0}, {0, 1, 0}}, Case{{90, 90, 90}, {1, 0, 0}, {1, 0, 0}},
          Case{{90, 90, 0}, {0, 1, 0}, {1, 0, 0}}})
        EXPECT_LT(glm::distance(FromEuler(euler) * from, to), 1e-5) << euler.x << " " << euler.y << " " << euler.z;
}

TEST(Math, EulerAnglesComeBack)
{
    for (const glm::vec3 euler : {glm::vec3(10, 200, 30), {300, 0, 359}, {54, 0, 0}, {0, 180, 0}})
        EXPECT_LT(glm::distance(ToEuler(FromEuler(euler)), euler), 1e-2);
    // At 90 degrees about X the other two turns share an axis, and 140 goes past it, so the angles
    // that come back may differ.
    for (const glm::vec3 euler : {glm::vec3(90, 40, 10), {-90, 40, 10}, {140, -20, 5}})
        EXPECT_LT(Angle(FromEuler(ToEuler(FromEuler(euler))), FromEuler(euler)), 0.1) << "other angles, the same turn";
}

TEST(Math, LooksInEveryDirection)
{
    // Straight up and down are the hard cases, as the usual up vector then gives no sideways axis.
    for (const glm::vec3 forward : {glm::vec3(1, 2, 3), {0, 0, -1}, {0, 1, 0}, {0, -5, 0}}) {
        EXPECT_LT(glm::distance(LookRotation(forward) * glm::vec3(0, 0, 1), Normalized(forward)), 1e-5);
        EXPECT_NEAR((LookRotation(forward) * glm::vec3(1, 0, 0)).y, 0, 1e-5) << "level";
        // Opposite directions leave the axis open; any one at a right angle will do.
        EXPECT_LT(glm::distance(FromToRotation(-forward, forward) * -forward, forward), 1e-4);
    }
    EXPECT_EQ(LookRotation({0, 0, 0}), NO_ROTATION);
}

TEST(Math, ReadsColours)
{
    // Three digits are doubled, f80 to ff8800, and a missing alpha becomes ff. An empty
    // expectation means that nothing is parsed. "#-12345" has the right length, but a sign is no
    // digit.
    for (const auto& [text, expected] : {std::pair{"#f80", "#ff8800ff"},
                                         {"#0A1C26", "#0a1c26ff"},
                                         {"#01020304", "#01020304"},
                                         {"#12", ""},
                                         {"#gg0000", ""},
                                         {"ff0000", ""},
                                         {"#-12345", ""},
                                         {"#", ""}})
        EXPECT_EQ(Color::Parse(text) ? Color::Parse(text)->ToHex() : "", expected) << text;
}

} // namespace
