/*
 * Both tests drive an object through the fixture's steps and check where it is or which state it's
 * in. One runs the same half-second move under four loop modes, with a steady rotation beside it.
 * The other lets routines set animator parameters for a while and checks the states and the moment
 * of the closing callback.
 */
#include "../../animation/AnimationTest.h"

#include "extras/animation/AnimatorParameters.h"
#include "extras/animation/TransformHelper.h"

using namespace Engine;
using namespace Tzor::Trevane;

using AnimationExtras = AnimationTest;

TEST_F(AnimationExtras, TheTransformHelperKeepsItsLoopRules)
{
    using enum TransformHelper::LoopMode;
    auto& helper = object.Add<TransformHelper>();
    helper.rotationRate = {0, 40, 0};
    helper.endTranslation = {2, 0, 0};
    helper.translationCurve = Curve::Linear(0, 0, 1, 1);
    helper.translateTime = 0.5f;
    // Each digit is x after a quarter of a second, half of the move: 0 is the start, 1 the middle
    // and 2 the end.
    for (const auto& [mode, expected] :
         {std::pair{LOOP, "010101"}, {ONCE, "010000"}, {PINGPONG, "012101"}, {CLAMPATEND, "012222"}}) {
        helper.translateWrapMode = mode;
        // Refresh starts each mode afresh, rotation included: six steps make 1.5 seconds, and 40
        // degrees a second give 60 every time, not a growing sum.
        helper.Refresh();
        std::string places;
        for (int frame = 0; frame < 6; frame++) {
            Step(0.25);
            places += std::to_string(std::lround(object.Position().x));
        }
        EXPECT_EQ(places, expected);
        EXPECT_NEAR(object.EulerAngles().y, 60, 1e-2);
    }
}

TEST_F(AnimationExtras, RoutinesDriveAStateMachine)
{
    auto& animator = object.Add<Animator>();
    animator.SetController(AnimatorController::FromJson(Json::ParseText(R"({"states": {
        "idle": {"to": [{"state": "walk", "when": "moving"}]}, "walk": {"to": [{"state": "idle", "when": "!moving"}]},
        "attack": {"when": "attack", "next": "idle"}}})"),
                                                        {.strict = true}));
    animator.SetClips({ReadClip(R"({"name": "idle", "wrap": "loop", "length": 1, "position.x": 0})"),
                       ReadClip(R"({"name": "walk", "wrap": "loop", "position.x": 10})"),
                       ReadClip(R"({"name": "attack", "position.x": {"0": 1, "0.4": 5}})")});
    notes.StartRoutine(AnimatorExtension::SetBoolForTime(&animator, "moving", 0.2f, Noting("done")));
    Run(1);
    EXPECT_TRUE(animator.IsInState("walk"));
    EXPECT_EQ(Run(1), "done ");
    EXPECT_TRUE(animator.IsInState("idle"));

    // It starts from idle, whose clip is 1 long, and that length decides the end, not the 0.4 of
    // the attack clip.
    notes.StartRoutine(AnimatorExtension::TriggerWithTimeout(&animator, "attack", Noting("done")));
    EXPECT_EQ(Run(9), "");
    EXPECT_EQ(Run(1), "done ") << "after the length of the state that it left";
}
