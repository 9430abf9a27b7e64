/*
 * Sets fields, mixers and lights on RenderGlobals, then checks the shader globals, keywords and
 * camera rectangles that result. Values mostly travel by Step: a test changes the scene, steps the
 * world and reads the outcome from globals. SetGridMix and HudIsUp are also checked straight after
 * the call, with no step between. RenderGlobals is reached through a static instance, so the order
 * in which instances are made and destroyed matters.
 */
#include "RenderScene.h"

#include "foundation/ServiceLocator.h"
#include "net/neighbours/IBattle.h"
#include "particles/LensFlare.h"
#include "render/materials/HueShiftProcessor.h"
#include "render/profiles/PerformanceStats.h"
#include "support/Allocations.h"

#include <glm/gtc/matrix_access.hpp>

using namespace Engine;

namespace {

using Globals = RenderScene;

// Gives several kinds of value at once and checks them after a single step, then checks that a
// settled frame allocates nothing.
TEST_F(Globals, ArePushedAfterTheUpdatesWithoutAllocating)
{
    auto& effects = *AddSceneCamera().Object().Get<PostEffectsController>();
    auto& scene = Add<RenderGlobals>();
    // Without saturation the second team's colours turn grey, so row 1 of the green vectors holds
    // the luminance weights 0.299, 0.587 and 0.114. Row 0, the first team, still passes green
    // through unchanged.
    scene.teamSaturation.y = 0;
    scene.SetGridMix(1.5f);
    scene.characterDirectionalLight1.Get()->Object().SetEulerAngles({90, 0, 0});
    scene.characterDirectionalLight1.Get()->diffuseIntensity = 2;
    scene.particleDirectionalLight.Get()->isTurnedOff = true;
    scene.bloomMixer.SetOverrideChannel(RenderGlobals::HIT, 10, 1);
    // Colour times intensity is (2, 1, 0, 1). Half mixed with a white base that makes (1.5, 1,
    // 0.5, 1), and the global holds the difference from 1: (0.5, 0, -0.5, 0).
    scene.uiVertexLightMixer.SetOverrideChannel(RenderGlobals::MOVE, {1, 0.5f, 0, 0.5f}, 2, 0.5f);
    Step();

    EXPECT_FLOAT_EQ(globals.GetFloat("_ShimmerBias"), 0.099f);
    EXPECT_NEAR(globals.GetFloat("_ShimmerPosMultiply"), 2.795, 0.001);
    EXPECT_FLOAT_EQ(globals.GetFloat("_GridIntensity"), 0.33f);
    EXPECT_TRUE(globals.keywords.Has("SHOW_GRID"));
    EXPECT_THAT(glm::row(globals.GetMatrix("_TeamHueShiftGreenVectors"), 0), IsNear(0, 1, 0, 0));
    EXPECT_THAT(glm::row(globals.GetMatrix("_TeamHueShiftGreenVectors"), 1), IsNear(0.299, 0.587, 0.114, 0));
    EXPECT_THAT(globals.GetVector("_CharacterLight1Direction"), IsNear(0, 1, 0, 0));
    EXPECT_THAT(globals.GetVector("_CharacterLight1DiffuseColor"), IsNear(2, 2, 2, 2));
    // A light that is turned off is pushed as -100 in each component, not as black.
    EXPECT_THAT(globals.GetVector("_ParticleLightSpecularColor"), IsNear(-100, -100, -100, -100));
    EXPECT_THAT(globals.GetVector("_UIVertexLight"), IsNear(0.5, 0, -0.5, 0));
    EXPECT_FALSE(globals.Has("_Camera2World"));
    EXPECT_EQ(effects.intensity, 10);

    // One more frame before counting, so that what is set up in the first frames doesn't count as
    // an allocation of every frame.
    Step();
    const int64_t before = AllocationCount();
    Step();
    EXPECT_EQ(AllocationCount(), before);

    scene.SetGridMix(-0.2f);
    // The keyword follows at once, without a step, and a mix below zero counts as no grid.
    EXPECT_FALSE(globals.keywords.Has("SHOW_GRID"));
}

TEST_F(Globals, GoDarkOnlyWithTheirOwnInstance)
{
    auto& first = Add<RenderGlobals>();
    // The second instance comes and goes while the first lives. Its end must neither replace the
    // first as the existing one nor darken the globals.
    Add<RenderGlobals>().Object().Destroy();
    EXPECT_EQ(RenderGlobals::Existing(), &first);
    EXPECT_EQ(globals.GetFloat("_LightProbesMultiplier"), 1);

    // Gives the destruction below a point light to clear, besides the colours.
    Add<CharacterPointLightController>();
    Step();
    first.Object().Destroy();
    EXPECT_EQ(RenderGlobals::Existing(), nullptr);
    EXPECT_EQ(globals.GetColor("_ParticleTint"), Color::Black());
    EXPECT_EQ(globals.GetVector("_PointLightIntensities0").x, 0);
}

// Ten lights compete for eight slots. Numbers 8 to 10 of the environment come first, then the
// characters' 1, 3, 4, 5 and 6. Number 7 is the oldest of the environment and drops out. Number 2
// drops out as the oldest character light without the priority tag, which number 1 has.
TEST_F(Globals, FillSlotsWithTheLevelsLightsFirstAndEvictTheOldest)
{
    Add<RenderGlobals>();
    std::vector<PointLightController*> lights;
    for (int number = 1; number <= 10; ++number) {
        // The cast gives both branches of the condition one pointer type, which the operator
        // needs.
        lights.push_back(number <= 6 ? static_cast<PointLightController*>(&Add<CharacterPointLightController>())
                                     : &Add<EnvironmentPointLightController>());
        lights.back()->nominalIntensity = static_cast<float>(number);
        lights.back()->Object().tag = number == 1 ? RenderGlobals::PRIORITY_LIGHT_TAG : "";
    }
    // Index 7 is light number 8, which lands in the first slot. The shader gets the reciprocal of
    // the multiplier, 0.5.
    lights[7]->multiplier = 2;
    lights[7]->Object().SetPosition({1, 2, 3});
    // Number 4 keeps its slot while it is off, but shows there as intensity 0 and black.
    lights[3]->Object().SetActive(false);
    Step();

    EXPECT_THAT(globals.GetVector("_PointLightIntensities0"), IsNear(8, 9, 10, 1));
    EXPECT_THAT(globals.GetVector("_PointLightIntensities1"), IsNear(3, 0, 5, 6));
    EXPECT_THAT(globals.GetVector("_PointLightMultipliers0"), IsNear(0.5, 1, 1, 1));
    EXPECT_THAT(glm::row(globals.GetMatrix("_PointLightPositions0"), 0), IsNear(1, 2, 3, 0));
    EXPECT_THAT(glm::row(globals.GetMatrix("_PointLightColors1"), 1), IsNear(0, 0, 0, 1));
    EXPECT_EQ(lights[1]->lightBucket, PointLightBucket::NONE);
    EXPECT_EQ(lights[6]->lightBucket, PointLightBucket::NONE);

    // A destroyed light gives up its slot and the later ones move up: 3, 0, 5, 6 becomes 0, 5, 6,
    // 0.
    lights[0]->Object().Destroy();
    Step();
    EXPECT_THAT(globals.GetVector("_PointLightIntensities1"), IsNear(0, 5, 6, 0));
}

// The curve runs from 2 to 6 and is stretched over intensityTime, half a second. The first step
// reads its start, and each further quarter of a second is half of it: at 4 the value is 5. At the
// end NONE holds 10, LOOP starts again at 0 and PINGPONG turns back.
TEST_F(Globals, PointLightsFollowTheirCurveByTheirLoopMode)
{
    Add<RenderGlobals>();
    const std::pair<LoopMode, std::vector<float>> cases[] = {{LoopMode::NONE, {0, 5, 10, 10, 10}},
                                                             {LoopMode::LOOP, {0, 5, 0, 5, 0}},
                                                             {LoopMode::PINGPONG, {0, 5, 10, 5, 0}}};
    for (const auto& [mode, expected] : cases) {
        auto& light = Add<CharacterPointLightController>();
        light.loopMode = mode;
        light.intensityTime = 0.5f;
        light.intensityCurve = Curve::Linear(2, 0, 6, 10);
        light.ResetTimers();
        for (const float intensity : expected) {
            Step(0.25);
            EXPECT_NEAR(light.currentIntensity, intensity, 0.01) << static_cast<int>(mode);
        }
    }
}

TEST_F(Globals, MixersBlendInOrderAndRampDownForGood)
{
    PostEffectsMixer number("number", 3);
    VertexLightMixer light("light", 3);
    EXPECT_EQ(number.Evaluate(7), 7);
    // A mix above 1 counts as 1, so channel 0 replaces 7 by 100. Channel 2 comes after it and goes
    // half the way to 0, which leaves 50.
    number.SetOverrideChannel(0, 100, 2);
    number.SetOverrideChannel(2, 0, 0.5f);
    // The base is evaluated with intensity 0 below, so the red value comes from this override
    // alone, with its mix of 2 held to 1.
    light.SetOverrideChannel(1, {1, 1, 1, 1}, 1, 2);
    EXPECT_EQ(number.Evaluate(7), 50);
    EXPECT_EQ(light.Evaluate(Color::White(), 0).r, 1);
    EXPECT_THROW(number.SetOverrideChannel(3, 0, 0), std::out_of_range);

    // After 0.25 of 0.5 seconds half is left. Once down, the ramp stays at 0 until ResetRamp,
    // while the channel keeps its values.
    light.RampDown(0.5f);
    Step(0.25);
    EXPECT_EQ(light.Evaluate(Color::White(), 0).r, 0.5f);
    Step(5);
    EXPECT_EQ(light.Evaluate(Color::White(), 0).r, 0);
    light.ResetRamp();
    EXPECT_EQ(light.Evaluate(Color::White(), 0).r, 1);
    number.ClearOverrideMixes();
    EXPECT_EQ(number.Evaluate(7), 7);
}

// The material is compared both before and after a profile is applied, because the first step
// alone must leave the water as it is.
TEST_F(Globals, SwapTheWaterOnceALowProfileIsKnown)
{
    MeshRenderer& water = AddMesh("Tzor/Environment/Environment Water", &world.Create("LevelContainer"));
    auto& scene = Add<RenderGlobals>();
    scene.lowEndWaterMaterial = Material::Create("Tzor/Environment/UnlitMobile");
    Step();
    EXPECT_NE(water.FirstMaterial(), scene.lowEndWaterMaterial.Get());
    UseProfile(RenderProfile::Preset(RenderPreset::MEDIUM));
    Step();
    EXPECT_EQ(water.FirstMaterial(), scene.lowEndWaterMaterial.Get());
}

// The members are made in this order, so the camera exists before RenderGlobals does. Create takes
// the parent second, which nests the sky as LevelContainer, WorldRoot, No_Merge, Skybox 1.
struct Hud : RenderScene
{
    Camera& camera = AddSceneCamera();
    RenderGlobals& scene = Add<RenderGlobals>();
    SceneObject& sky = world.Create(
        "Skybox 1", &world.Create("No_Merge", &world.Create("WorldRoot", &world.Create("LevelContainer"))));
};

TEST_F(Hud, CutsTheSceneWithoutMovingItAlsoAfterAResize)
{
    auto& stats = Add<PerformanceStats>();
    UseProfile(RenderProfile::Preset(RenderPreset::HIGH));
    Step();
    const glm::vec3 point(1, 2, 10);
    // Kept from before the cut. The lowest 0.176 of the screen is then left out, yet the same
    // point must land on the same pixel, and convert back from it.
    const glm::vec3 whole = camera.WorldToScreenPoint(point);

    RenderGlobals::HudIsUp(true);
    EXPECT_THAT(globals.GetVector("_ScissorRect"), IsNear(0, 0.176, 1, 0.824));
    EXPECT_FLOAT_EQ(camera.rect.y, 0.176f);
    EXPECT_LT(glm::distance(camera.WorldToScreenPoint(point), whole), 0.01f);
    EXPECT_LT(glm::distance(camera.ScreenToWorldPoint(whole), point), 0.001f);
    EXPECT_TRUE(globals.keywords.Has("ENV_FOG_OFF"));
    EXPECT_FALSE(sky.IsActive());

    Screen::SetNativeSize({600, 800});
    // 21 steps of a quarter make 5.25 seconds, after which telemetry is allowed. Pausing the
    // optimisations below takes that back.
    for (int frame = 0; frame < 21; ++frame)
        Step(0.25);
    EXPECT_TRUE(stats.AllowTelemetry());
    const glm::vec3 resized = camera.WorldToScreenPoint(point);

    RenderGlobals::PauseHudOptimizations(true);
    EXPECT_EQ(camera.rect, (Rect{0, 0, 1, 1}));
    EXPECT_LT(glm::distance(camera.WorldToScreenPoint(point), resized), 0.01f);
    EXPECT_FALSE(globals.keywords.Has("ENV_FOG_OFF"));
    EXPECT_TRUE(sky.IsActive());
    EXPECT_FALSE(stats.AllowTelemetry());

    // The HUD goes down during the pause, so ending the pause must not cut the scene again.
    RenderGlobals::HudIsUp(false);
    RenderGlobals::PauseHudOptimizations(false);
    EXPECT_EQ(camera.rect, (Rect{0, 0, 1, 1}));
}

TEST_F(Hud, OfAReplayCutsBothEndsAndGivesFlaresACameraOfTheirOwn)
{
    struct Replay : Tzor::Client::IBattle
    {
        bool IsWatched() const override { return true; }
    } replay;
    SceneObject& holder = world.Create("FlareSetup", &camera.Object());
    auto& flares = Add<Camera>("Flare Camera", &holder).Object().Add<LensFlareBatch>();
    Step();

    // The battle is registered only around the call, so HudIsUp has to read it there and then. It
    // lives on the stack and must be unregistered before the test ends.
    Tzor::Trevane::Services::ServiceLocator::Register<Tzor::Client::IBattle>(replay);
    RenderGlobals::HudIsUp(true);
    Tzor::Trevane::Services::ServiceLocator::Unregister<Tzor::Client::IBattle>(replay);
    // In a replay the cut of 0.176 is shared by the two ends, 0.088 each.
    EXPECT_FLOAT_EQ(camera.rect.y, 0.088f);
    EXPECT_TRUE(sky.IsActive());
    // The test itself puts no camera on the holder, so this one was made for the flares, and it
    // covers the whole screen.
    ASSERT_EQ(flares.gameCamera.Get(), holder.Get<Camera>());
    EXPECT_EQ(flares.gameCamera.Get()->rect, (Rect{0, 0, 1, 1}));

    RenderGlobals::HudIsUp(false);
    EXPECT_EQ(flares.gameCamera.Get(), &camera);
    // The left edge is held to 0 while the right one stays at -0.1 + 0.5, so the width shrinks to
    // 0.4.
    RenderGlobals::SetScissorRectForCamera({-0.1f, 0, 0.5f, 1}, &camera);
    EXPECT_FLOAT_EQ(camera.rect.width, 0.4f);
}

} // namespace
