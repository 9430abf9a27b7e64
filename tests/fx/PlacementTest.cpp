/*
 * Checks where the instances, props and units that effects move end up. PlayTrack wraps a single
 * track in an effect of its own and plays it on unit, and PlayPlaced does so for a particle track
 * with a given place. The tests then move the unit, let frames or ticks pass and compare the
 * result with positions worked out by hand.
 */
#include "EffectWorld.h"

#include "fx/components/QuickLerp.h"
#include "fx/props/FXPropController.h"
#include "fx/tracks/FXParticleTrack.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/MeshRenderer.h"
#include "particles/ParticleRenderer.h"

using namespace Engine;

namespace {

struct EffectPlacement : EffectWorld
{
    // Numbers the effects ec_0, ec_1 and so on, so that a test can play several without replacing
    // an earlier template.
    int effectCount = 0;

    EffectPlacement()
    {
        Define("sparks", R"({"type_name": "ParticleSystem", "burst": 1}, {"type_name": "ParticleRenderer"})");
        Define("shield", R"({"type_name": "MeshRenderer"})");
    }

    FXTrack& PlayTrack(std::string_view type, std::string_view fields, float length = 4)
    {
        const std::string id = fmt::format("ec_{}", effectCount++);
        DefineEffect(id, length, fmt::format(R"({{"type_name": "{}", {}}})", type, fields));
        // The effect has just this one track, so the first FXTrack found is the right one.
        return *Play(id).Object().Get<FXTrack>();
    }

    // The braces around place are added here. If more is given, it must end with a comma, since
    // the events follow it.
    SceneObject& PlayPlaced(std::string_view place, std::string_view more = "")
    {
        const auto fields =
            fmt::format(R"("prefab": "sparks", "place": {{{}}}, {} "events": [{{"eventId": "FXSpawnParticleEvent"}}])",
                        place, more);
        return *PlayTrack("FXParticleTrack", fields).prefabInstance.Get();
    }
};

TEST_F(EffectPlacement, AnInstanceFollowsItsBone)
{
    // The unit is scaled by 2 and starts at the origin. After 2 of the effect's 4 seconds it is at (5, 3, 0), turned to
    // +x.
    struct Case
    {
        const char* place;
        glm::vec3 position, forward;
    };
    // The bone's offset of 1 counts double under the unit's scale, so the first case is at 3 + 2 =
    // 5. The hand is 2 away along the turned unit's +x, but with "world" the instance keeps facing
    // +z. An unknown bone leaves the instance at the origin. With "lyp" the height stays at the 2
    // it had at the start, and with "lyr" so does the direction; adding "gyp" makes the height the
    // bare offset, 1.
    const Case cases[] = {
        {R"("bone": "FX_Root", "pos": [0, 1, 0])", {5, 5, 0}, {1, 0, 0}},
        {R"("bone": "hand", "world": true)", {7, 3, 0}, {0, 0, 1}},
        {R"("bone": "nowhere")", {0, 0, 0}, {0, 0, 1}},
        {R"("bone": "FX_Root", "pos": [0, 1, 0], "lyp": true, "lyr": true)", {5, 2, 0}, {0, 0, 1}},
        {R"("bone": "FX_Root", "pos": [0, 1, 0], "lyp": true, "gyp": true)", {5, 1, 0}, {1, 0, 0}},
        {R"("bone": "FX_Root", "use_pos_multiplier": true, "pos_offset": [0, 4, 0], "pos_multiplier": [[0, 0], [1, 1]])",
         {5, 7, 0},
         {1, 0, 0}},
        {R"("bone": "FX_Root", "allow_rot_vel": true, "localrvel": [0, 90, 0], "rvel": [0, 45, 0], "roffset": [0, 0, 1])",
         {6, 3, 0},
         {-1, 0, 0}},
    };
    unit.SetScale(glm::vec3(2));
    AddObject("hand", {0, 0, 1}, &unit);
    std::vector<SceneObject*> instances;
    for (const Case& each : cases)
        instances.push_back(&PlayPlaced(each.place));
    // A frame without time lets the instances take their first place while the unit is still at
    // the origin. The locked cases keep their values from here.
    Frames(1, 0);
    unit.SetPosition({5, 3, 0});
    unit.SetEulerAngles({0, 90, 0});
    Frames(8, 0.25);
    // Halfway through, the multiplier is 0.5, so the offset of 4 becomes 2, doubled by the scale
    // to 4, at height 7. In the last case "localrvel" has turned the instance by 180 degrees from
    // +x to -x, and "rvel" has turned the offset by 90 degrees from +z to +x, one unit from the
    // bone.
    for (size_t i = 0; i < instances.size(); i++) {
        EXPECT_TRUE(IsNear(instances[i]->WorldPosition(), cases[i].position)) << cases[i].place;
        EXPECT_TRUE(IsNear(instances[i]->Forward(), cases[i].forward)) << cases[i].place;
    }
}

TEST_F(EffectPlacement, ItTurnsToTheCameraOrStretchesToATarget)
{
    AddObject("camera", {0, 10, 0}).Add<Camera>().Object().tag = "MainCamera";
    // The camera is straight above the unit, so an offset of 2 towards it gives (0, 2, 0), facing
    // up.
    const SceneObject& facing =
        PlayPlaced(R"("bone": "FX_Root", "camerafacing_offset": 2)", R"("targetEnum": "CAMERAFACING",)");
    auto& beam = dynamic_cast<FXParticleTrack&>(PlayTrack(
        "FXParticleTrack",
        R"("prefab": "sparks", "place": {"bone": "FX_Root"}, "targetEnum": "TARGET", "autoScale": true, "scaleMultiplier": 0.5)"));
    // The target is set after the effect starts but before its first frame.
    beam.SetTargetTransform(&AddObject("foe", {3, 0, 0}));
    Frames(1);
    EXPECT_TRUE(IsNear(facing.WorldPosition(), {0, 2, 0}));
    EXPECT_TRUE(IsNear(facing.Forward(), {0, 1, 0}));
    EXPECT_TRUE(IsNear(beam.prefabInstance.Get()->Forward(), {1, 0, 0}));
    EXPECT_FLOAT_EQ(beam.OnInstance<ParticleRenderer>()->lengthScale, -3);
}

TEST_F(EffectPlacement, TheFirstParticlesAreBornAtTheBone)
{
    // Particles in world space stay where they are born. If they were born before the instance
    // reached its bone, they would stay at the origin, where the unit was when the effect began.
    Define("ash", R"({"type_name": "ParticleSystem", "burst": 1, "space": "WORLD"})");
    const FXTrack& track = PlayTrack("FXParticleTrack", R"("prefab": "ash", "place": {"bone": "FX_Root"}, "events": [
        {"eventId": "FXSpawnParticleEvent"}])");
    unit.SetPosition({4, 0, 0});
    Frames(2);
    EXPECT_TRUE(IsNear(track.OnInstance<ParticleSystem>()->Particles()[0].position, {4, 0, 0}));
}

TEST_F(EffectPlacement, APropOutlivesItsEffectMovesSmoothlyAndGoesById)
{
    // Both events name the same prop, and only one may remain. The effect lasts 1 second, so each
    // frame of 0.1 seconds adds 0.1 * 10 = 1 to x.
    PlayTrack("FXPropTrack", R"("prefab": "shield",
        "place": {"bone": "FX_Root", "use_pos_multiplier": true, "pos_offset": [10, 0, 0], "pos_multiplier": [[0, 0], [1, 1]]},
        "events": [{"eventId": "FXSpawnPropEvent", "propId": "a"}, {"eventId": "FXSpawnPropEvent", "propId": "a"}])",
              1);
    for (int frame = 1; frame <= 4; frame++) {
        Frames(1);
        EXPECT_NEAR(world.Find("prop_a")->WorldPosition().x, frame, 0.01f);
    }
    // Two more seconds take the effect well past its end, yet the prop stays. It is named after
    // its propId, so no root is called shield.
    Frames(20);
    EXPECT_EQ(CountActive("prop_a"), 1);
    EXPECT_EQ(CountActive("shield"), 0);

    // No prop has the id "b"; that event must not keep the next one from removing "a".
    PlayTrack(
        "FXPropTrack",
        R"("events": [{"eventId": "FXDestroyPropEvent", "propId": "b"}, {"eventId": "FXDestroyPropEvent", "propId": "a"}])");
    Frames(1);
    EXPECT_EQ(CountActive("prop_a"), 0);
}

TEST_F(EffectPlacement, WhatAUnitHoldsIsDroppedHiddenAndRestored)
{
    SceneObject& held = AddObject("held", {0, 0, 0}, &unit);
    held.tag = "prop";
    auto& blade = AddObject("blade", {0, 0, 0}, &held).Add<MeshRenderer>();
    auto props = std::make_unique<FXPropController>();
    // The controller lists the blade, but what gets dropped is a copy of the whole held object
    // above it, hence "prop_sword/blade" below.
    props->propList.push_back({.propTransform = &blade.Object()});
    unit.Add(std::move(props));

    // The list has one entry, so index 1 lies past its end and -1 before its start. Neither may
    // log an error or switch the blade back on.
    PlayTrack("FXPropTrack", R"("restorePropsOnCleanup": true, "events": [
        {"eventId": "FXSpawnPropFromControllerEvent", "propId": "sword"}, {"eventId": "FXSpawnPropFromControllerEvent", "propIndex": 1},
        {"eventId": "FXUpdatePropControllerEvent", "isEnabled": false}, {"eventId": "FXUpdatePropControllerEvent", "propIndex": -1}])",
              0.5f);
    Frames(2);
    EXPECT_FALSE(blade.IsEnabled());
    EXPECT_TRUE(world.Find("prop_sword/blade")->Get<MeshRenderer>()->IsEnabled());
    EXPECT_EQ(CountActive("held"), 0);
    // By now 0.9 seconds have passed and the effect of 0.5 seconds has ended; its cleanup shows
    // the blade again.
    Frames(7);
    EXPECT_TRUE(blade.IsEnabled());
}

TEST_F(EffectPlacement, AUnitDropsByTicksAndLandsOnce)
{
    int landings = 0;
    // The drop from height 3 takes 0.5 seconds, or 15 ticks. After two ticks the height shown is 3
    // * 14 / 15 = 2.8, one tick behind, and the fifteenth tick lands it.
    unit.Add<QuickLerp>().Initialize({1, 0, 2}, 0.5f, 3, false, [&] { landings++; });
    Ticks(2);
    EXPECT_TRUE(IsNear(unit.Position(), {1, 2.8f, 2}));
    EXPECT_TRUE(IsNear(unit.Scale(), {1, 1.2f, 1}));
    Ticks(12);
    EXPECT_EQ(landings, 0);

    // A battle that catches up gives many ticks in one frame.
    battle.ticks.Call(TICK_SECONDS);
    EXPECT_EQ(landings, 1);
    // No frame has passed since the landing, so the component gets this tick too and must not
    // report a second landing.
    battle.ticks.Call(TICK_SECONDS);
    EXPECT_EQ(landings, 1);
    EXPECT_EQ(unit.Position(), glm::vec3(1, 0, 2));
    EXPECT_EQ(unit.Scale(), glm::vec3(1));

    // A drop that takes no time lands on its first tick.
    unit.Add<QuickLerp>().Initialize({4, 0, 0}, 0, 3, true, [&] { landings++; });
    Ticks(1);
    EXPECT_EQ(landings, 2);
}

} // namespace
