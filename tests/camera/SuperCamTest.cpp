/*
 * Plays camera sequences through the static manager and checks the pose, field of view, events and
 * log that come out. Tests build sequences from JSON, play them by name or object, and advance the
 * world with Step, whose returned text holds the events noted so far. LastPose gives the pose
 * before any shake, the rig's object the place after it. The first Step after a play shows time 0,
 * which the frame counts below depend on. The fixture fails a test that leaves log text behind, so
 * expected messages are taken out with std::exchange.
 */
#include "SuperCamTest.h"
#include "camera/Shake.h"
#include "support/Allocations.h"

using namespace Engine;

namespace {

TEST_F(SuperCamTest, TheIdleViewHoldsTheArenaOnEveryScreen)
{
    for (const glm::ivec2 size : {glm::ivec2(450, 1050), {450, 975}, {450, 800}, {600, 800}}) {
        Screen::SetNativeSize(size);
        Step();
        for (const glm::vec3 corner : {glm::vec3(-8.95f, 0, -16), {8.95f, 0, -16}, {-9, 0, 16}, {9, 0, 16}}) {
            const glm::vec3 seen = rig.Cam()->WorldToViewportPoint(corner);
            // The band is a start and a size: heights from 0.18 to 0.18 + 0.72 = 0.90 of the view,
            // over its full width.
            EXPECT_TRUE((Rect{0, 0.18f, 1, 0.72f}).Contains(seen)) << size.y << ": " << seen.x << ", " << seen.y;
        }
    }
    EXPECT_NEAR(rig.Object().EulerAngles().x, 54.4, 0.1);
    EXPECT_EQ(Camera::Main(), SuperCamManager::BattleCamera());

    // Counted after the frames above, which may still allocate; a further frame of the resting
    // idle view may not.
    const int64_t allocations = AllocationCount();
    world.Step();
    EXPECT_EQ(AllocationCount(), allocations);
}

TEST_F(SuperCamTest, TheIntroGlidesIntoTheIdleViewInEveryBattle)
{
    const glm::vec3 idle = rig.LastPose().move;
    stage.Destroy();
    SuperCamController& next = *SuperCamManager::InitializeCamera(&world.Create("stage"), "s_battle_idle_pvp", true);
    // A null stage gives back the controller that exists, and the sequence named here does not
    // replace the idle one.
    EXPECT_EQ(SuperCamManager::InitializeCamera(nullptr, "s_battle_replay_top", false), &next);
    Step();
    EXPECT_EQ(next.LastPose().move, idle) << "nothing of the last battle's camera is blended in";

    SuperCamManager::PlaySequence("s_battle_intro", Noting("done"));
    Step();
    EXPECT_GT(glm::distance(next.LastPose().move, idle), 20);
    for (int frame = 0; frame < 200; frame++) {
        const glm::vec3 before = next.LastPose().move;
        Step();
        // A cut would show as one long stride. The intro starts more than 20 units away and has to
        // come home in strides below 1.2.
        ASSERT_LT(glm::distance(next.LastPose().move, before), 1.2) << frame;
    }
    EXPECT_TRUE(manager.PlayingIdle());
    EXPECT_EQ(next.LastPose().move, idle);
}

TEST_F(SuperCamTest, ASequenceShowsItsEndAndThenMakesWayForIdle)
{
    SuperCamManager::RegisterForEvents(&notes);
    // Registering twice must not double the events: the texts expected below hold each one once.
    SuperCamManager::RegisterForEvents(&notes);
    // Replaced before its end, so neither its completion nor a complete event turns up below.
    SuperCamManager::PlaySequence(&Sequence("dropped", "{}"), Noting("never "));
    // A handle and not a reference, because the sequence is destroyed after its end and the handle
    // then turns false.
    const Handle<SuperCamSequence> slide = &Sequence("slide", SLIDE);
    SuperCamManager::PlaySequence("slide", Noting("done "));
    EXPECT_EQ(TakeEvents(), "dropped.started slide.started ");
    // Steps of 0.25 s through a slide of 0.5 s show the times 0, 0.25 and 0.5, so x is 0, 5 and
    // 10. The end pose gets a frame of its own, and completion waits for the fourth step.
    for (const float x : {0.f, 5.f, 10.f}) {
        EXPECT_EQ(Step(0.25), "");
        EXPECT_NEAR(X(), x, 0.01);
    }
    EXPECT_EQ(rig.Cam()->fieldOfView, 26) << "a sequence without a field of view leaves it alone";
    // The order within the frame is the completion callback, the listeners' complete event, then
    // the start of idle.
    EXPECT_EQ(Step(0.25), "done slide.complete s_battle_idle_default.started ");
    EXPECT_FALSE(slide);
    Step(0.25);
    EXPECT_NEAR(X(), 10, 0.01) << "the blend into idle begins at the last pose";

    SuperCamManager::PlaySequence("s_absent", Noting("never "));
    EXPECT_EQ(std::exchange(log, ""), "Could not play sequence that is null!");
    EXPECT_TRUE(manager.PlayingIdle());
}

TEST_F(SuperCamTest, AHoldingSequenceCompletesOnceAndAgainWhenStopped)
{
    SuperCamSequence& slide = Sequence("slide", SLIDE);
    slide.holdOnFinish = true;
    SuperCamManager::PlaySequence(&slide, Noting("done "));
    // Registered after the play, so the started event has passed and is missing from the text
    // below.
    SuperCamManager::RegisterForEvents(&notes);
    std::string all;
    for (int frame = 0; frame < 8; frame++)
        all += Step(0.25);
    // The slide ends on the fourth of the eight steps; the frames it is held for must not report
    // the end again.
    EXPECT_EQ(all, "done slide.complete ");
    SuperCamManager::StopSequence();
    // The second stop has nothing left to end. One event comes, the callback stays silent, and the
    // camera rests at x 10 instead of going idle.
    SuperCamManager::StopSequence();
    EXPECT_EQ(Step(), "slide.complete ");
    EXPECT_NEAR(X(), 10, 0.01);
    EXPECT_FALSE(manager.PlayingIdle());
}

TEST_F(SuperCamTest, ACompletionMayStartTheNextSequence)
{
    SuperCamSequence& second = Sequence("second", SLIDE);
    // The callback starts a sequence while the first is being finished; the manager has to keep
    // that one and not fall back to idle.
    SuperCamManager::PlaySequence(&Sequence("first", SLIDE),
                                  [&](SuperCamSequence*) { SuperCamManager::PlaySequence(&second, Noting("done")); });
    // A slide takes four steps: the first ends on step 4 and starts the second, which ends on step
    // 8. Seven quiet steps come before that.
    for (int frame = 0; frame < 7; frame++)
        EXPECT_EQ(Step(0.25), "");
    EXPECT_EQ(manager.CurrentSequence(), &second);
    EXPECT_EQ(SuperCamUtility::FindSequence("first"), nullptr);
    EXPECT_EQ(Step(0.25), "done");
}

TEST_F(SuperCamTest, BlendsWithTheStartAndTheFollowUp)
{
    const SuperCamSequence& next = Sequence("next", R"({"curves": {"Move": 18, "FOV": 18}})");
    // The start blend pulls the sequence's own 10 towards the given 50, the other blend towards
    // the follow-up's 18. A weight of 0.5 counts as a quarter: 10 + 8 * 0.25 = 12. Both pulls add
    // up: 10 + 40 * 0.25 + 8 * 0.25 = 22. A weight of 7 is held at 1 and gives 50.
    for (const auto& [start, out, expected] : std::vector<std::array<float, 3>>{
             {0, 0, 10}, {1, 0, 50}, {0, 0.5f, 12}, {0, 1, 18}, {0.5f, 0.5f, 22}, {7, 0, 50}}) {
        // Doubled braces come out of fmt as single ones. Each argument is used twice, so position
        // and field of view get the same weights.
        const auto& own = Sequence("own", fmt::format(R"({{"curves": {{"Move": 10, "FOV": 10, "Start_Move_Blend": {0},
            "Start_FOV_Blend": {0}, "Move_Blend": {1}, "FOV_Blend": {1}}}}})",
                                                      start, out));
        EXPECT_EQ(SuperCamController::GetCurrentMove(&own, &next, glm::vec3(50), 0), glm::vec3(expected))
            << start << " " << out;
        EXPECT_EQ(SuperCamController::GetCurrentFOV(&own, &next, 50, 0), expected);
    }
}

TEST_F(SuperCamTest, ACutIsEasedAlsoUnderAMovedStage)
{
    stage.SetPosition({100, 0, 0});
    rig.activeCamSettings = {.fovOffset = 4, .interruptBlendTime = 0.5f};
    const CameraPose before = rig.LastPose();
    // The fixture's sequences skip the easing, and this one turns it on again. With a blend time
    // of 0.5 s, steps of 0.25 s give the weights 0, 0.5 and 1. X stays between 0 and 8 although
    // the stage stands at 100.
    SuperCamManager::PlaySequence(&Sequence("cut", R"({"overrideInterruptBlend": false, "looping": true,
        "curves": {"Move": [8, 9, -9], "Interest": [4, 0, 0], "Roll": 20, "FOV": 42}})"));
    for (const float weight : {0.f, 0.5f, 1.f, 1.f}) {
        Step(0.25);
        EXPECT_NEAR(X(), 8 * weight, 1e-3);
        EXPECT_LT(glm::distance(rig.LastPose().look, Lerp(before.look, {4, 0, 0}, weight)), 1e-3);
        EXPECT_LT(Angle(rig.Object().Forward(), rig.LastPose().look - rig.LastPose().move), 0.01);
        EXPECT_NEAR(rig.Object().EulerAngles().z, 20 * weight, 1e-2);
        // The offset from the settings is part of the goal: 42 + 4 = 46, which is 26 + 20 at full
        // weight.
        EXPECT_NEAR(rig.Cam()->fieldOfView, 26 + 20 * weight, 1e-3);
    }
}

TEST_F(SuperCamTest, AimsAtTheMeanOfTheTargets)
{
    SuperCamManager::PlaySequence(&Sequence("aim", R"({"curves": {"Move": [0, 9, -9], "Interest": [1, 0, 0],
        "Player_Blend": [1, 0, 1], "Add_Interest": [0, 2, 0]}})"));
    Step();
    EXPECT_EQ(rig.LastPose().look, glm::vec3(1, 2, 0)) << "without targets";

    std::vector<SceneObject*> units;
    for (const float x : {2.f, 6.f}) {
        units.push_back(&world.Create("unit"));
        units.back()->Add<SuperCamTarget>();
        // The aim takes its position from the child named "target"; the unit itself is not moved.
        world.Create("target", units.back()).SetPosition({x, 5, 3});
    }
    SuperCamManager::InitTargets(units, {});
    // Already among the targets. Counted twice, it would pull the mean x to (2 + 2 + 6) / 3
    // instead of 4.
    SuperCamManager::AddTarget(*units[0]);
    Step();
    // Player_Blend works per axis: x and z take the targets' mean, 4 and 3, while y keeps the 0 of
    // Interest and gains 2 from Add_Interest. The targets' height of 5 stays out.
    EXPECT_EQ(rig.LastPose().look, glm::vec3(4, 2, 3));
    SuperCamManager::RemoveTarget(*units[0]);
    Step();
    EXPECT_EQ(rig.LastPose().look, glm::vec3(6, 2, 3));
    // A destroyed unit drops out without RemoveTarget, and the aim returns to the curves' own
    // point.
    units[1]->Destroy();
    Step();
    EXPECT_EQ(rig.LastPose().look, glm::vec3(1, 2, 0));
}

TEST_F(SuperCamTest, ChoosesItsSettingsByTheShapeOfTheScreen)
{
    using enum SuperCamGlobalSettings::ScreenRatio;
    // Widths are in hundredths of the height, so 160 becomes 1600 by 1000. The portrait 46 falls
    // into the narrowest class, 4:3.
    for (const auto& [width, ratio] :
         {std::pair{177, RATIO_16_9}, {160, RATIO_3_2}, {133, RATIO_4_3}, {46, RATIO_4_3}}) {
        Screen::SetNativeSize({width * 10, 1000});
        Step();
        EXPECT_EQ(rig.activeCamSettings->ratio, ratio);
    }
    rig.Object().Get<SuperCamGlobalSettings>()->settings.clear();
    Screen::SetNativeSize({1600, 1000});
    SuperCamManager::PlaySequence(&Sequence("far", R"({"curves": {"Move": 30}})"));
    Step();
    EXPECT_EQ(X(), 0);
    // The sink joins texts without a separator, so the second message follows directly on
    // RATIO_3_2. X stayed at 0 because the pose with 30 was not applied.
    EXPECT_TRUE(std::exchange(log, "").starts_with("Could not find super cam global settings for: RATIO_3_2Cannot"));
}

TEST_F(SuperCamTest, ShakesByRealTimeAndComesBack)
{
    Shake& shake = *rig.Object().Get<Shake>();
    const glm::vec3 home = rig.Object().Position();
    // Game time stands still from here on; the shake has to end all the same.
    clock.timeScale.Set("pause", 0);
    for (const auto& [shakes, returns, seconds] :
         {std::tuple{0.f, false, 1.2}, {2.f, false, 1.2 + 1.188}, {4.f, true, 1.2 + 1.188}}) {
        shake.returnToCentre = returns;
        shake.ApplyShake(shakes, 0.9f, 10, {1, 1, 1});
        const double start = clock.RealTime();
        float furthest = 0;
        while (shake.IsShaking()) {
            Step(0.005);
            furthest = std::max(furthest, glm::distance(rig.Object().Position(), home));
        }
        // The tolerance is just over one frame of 0.005 s, as the end can fall inside a frame.
        EXPECT_NEAR(clock.RealTime() - start, seconds, 0.006);
        // {1, 1, 1} is about 1.73 long, yet the furthest offset is 1: only its direction counts.
        EXPECT_NEAR(furthest, 1, 0.02);
        // The shake moves the object and leaves the pose alone, so the next frame can put the
        // object back exactly.
        EXPECT_EQ(rig.LastPose().move, home);
        Step();
        EXPECT_EQ(rig.Object().Position(), home);
    }

    // A battle's shake has cycles shorter than the frames of a slow device.
    shake.returnToCentre = false;
    for (const int rate : {144, 60, 30, 20, 15, 12, 10}) {
        shake.ApplyShake(12, 0.7f, 220, {1, 1, 1});
        const double start = clock.RealTime();
        while (shake.IsShaking())
            Step(1.0 / rate);
        // The tolerance of 0.1 s is one whole frame at the lowest rate.
        EXPECT_NEAR(clock.RealTime() - start, 0.56, 0.1) << rate;
    }

    shake.ApplyShake(3, 0.9f, 0, {1, 1, 1});
    EXPECT_FALSE(shake.IsShaking()) << "it would never end";
}

} // namespace
