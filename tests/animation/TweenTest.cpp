/*
 * Moves tweens and the curve tool forward frame by frame and checks values, positions and the
 * notes that completions leave. The expected numbers fit frames of 0.1 seconds, counted by the
 * argument of Run, which returns the notes made meanwhile.
 */
#include "animation/Tween.h"

#include "AnimationTest.h"
#include "animation/AnimCurveTool.h"

using namespace Engine;

namespace {

using TweenTest = AnimationTest;

TEST_F(TweenTest, StartsFromWhereThingsAreAfterItsDelay)
{
    object.SetPosition({100, 0, 0});
    // The start is read after the delay, so the move goes from 4 to 8. After 0.1 + 0.25 seconds,
    // 0.2 of the 0.4 have passed: half the time, squared, is a quarter of the way, which gives 5.
    const Tween tween = Tween::Move(child, {108, 0, 0}, 0.4f).With(Ease::IN_QUAD).After(0.15f).Then(Noting("done"));
    Run(1);
    child.SetPosition({4, 0, 0});
    Step(0.25);
    EXPECT_TRUE(IsNear(child.Position(), {5, 0, 0}));
    EXPECT_EQ(Run(2), "done ");
    EXPECT_EQ(child.Position().x, 8);
    EXPECT_FALSE(tween.IsRunning());
}

TEST_F(TweenTest, APunchEndsWhereItBegan)
{
    Tween::Scale(object, glm::vec3(2), 0.7f).With(Ease::PUNCH);
    Run(1);
    EXPECT_GT(object.Scale().x, 1.9);
    Run(6);
    EXPECT_EQ(object.Scale(), glm::vec3(1));
}

TEST_F(TweenTest, EndsInSilenceWithItsObjectOrWhenCancelled)
{
    float value = 0;
    Tween::Value(object, 0, 10, 1, [&](float now) { value = now; }).Then(Noting("cancelled"));
    // The callback destroys the tween's own object at the last value. Neither this completion nor
    // that of the other tween on the child may run after that.
    Tween::Value(child, 0, 1, 0.3f, [&](float now) { now < 1 ? void() : child.Destroy(); }).Then(Noting("destroyed"));
    const Tween other = Tween::Scale(child, glm::vec3(2), 1).Then(Noting("destroyed"));
    Run(2);
    Tween::CancelAll(object);
    EXPECT_TRUE(other.IsRunning());
    EXPECT_EQ(Run(10), "");
    EXPECT_NEAR(value, 2, 1e-4);
}

TEST_F(TweenTest, ACompletionMayStartTheNext)
{
    clock.timeScale.Set("pause", 0);
    Tween::To(object, "position", glm::vec3(1, 0, 0), 0).Then([&] {
        // Starts at (1, 0, 0) and gets only the second of the two frames, half of its time,
        // although the game's time stands still.
        Tween::To(object, "position", 3.f, 0.2f).InRealTime();
    });
    Run(2);
    EXPECT_TRUE(IsNear(object.Position(), {2, 1.5f, 1.5f}));
}

TEST_F(TweenTest, TheCurveToolMakesItsPassesAndGoesBack)
{
    auto& tool = child.Add<Tzor::Trevane::AnimCurveTool>();
    tool.duration = 0.19f;
    child.SetPosition({0, 7, 0});
    Run(1);
    tool.Animate({0, 0, 0}, {5, 0, 0}, Noting("dropped"));
    // Replaces the animation before it, whose completion is then never called. A stopped
    // animation, in contrast, still reports its end.
    tool.Animate({0, 0, 0}, {10, 0, 0}, Noting("done"), 3);
    EXPECT_EQ(Run(5), "");
    EXPECT_TRUE(IsNear(child.Position(), {10, 0, 0}));
    EXPECT_EQ(Run(1), "done ");
    EXPECT_TRUE(IsNear(child.Position(), {0, 7, 0}));

    tool.Animate({0, 0, 0}, {10, 0, 0}, Noting("stopped"));
    tool.StopAnimation();
    EXPECT_FALSE(tool.IsAnimating());
    EXPECT_EQ(Run(5), "stopped ");
    EXPECT_TRUE(IsNear(child.Position(), {0, 7, 0}));
}

} // namespace
