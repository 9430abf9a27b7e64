/*
 * Registers material overrides, given as JSON, and checks what they leave in the renderer's
 * property block. An override belongs to the address of a track and has a mix; a step, or
 * Evaluate, blends it over the material's values and writes the result to the block. Unregistering
 * needs the same track and record, and may fade. The last tests cover opacity, hue shifts and a
 * rotating tween.
 */
#include "RenderScene.h"

#include "render/materials/HueShiftProcessor.h"
#include "render/materials/MaterialOverrideMixer.h"
#include "render/scenery/RotateTween.h"
#include "support/Allocations.h"

using namespace Engine;

namespace {

struct Overrides : RenderScene
{
    MeshRenderer& renderer = AddMesh("Tzor/Character/Character Ultimate");
    MaterialOverrideMixer& mixer = renderer.Object().Add<MaterialOverrideMixer>();
    const PropertyBlock& block = renderer.properties;
    // Only the addresses tell the tracks apart. Their values are equal and aren't used.
    const int firstTrack = 0, secondTrack = 0;

    Overrides() { Step(2); }

    // Registers the record at the middle of its normalized time and steps once, so the block is up
    // to date on return. The caller needs the returned record to unregister it.
    MaterialOverrideMixer::Override Register(const int& track, const char* json, float mix = 1)
    {
        const auto record = std::make_shared<MaterialProperties>(Json::Parse<MaterialProperties>(json));
        mixer.RegisterNewOverride(&track, record);
        mixer.SetOverrideMixAndNormalizedTime(&track, mix, 0.5f);
        Step();
        return record;
    }
};

TEST_F(Overrides, BlendOverTheMaterialAndLeaveItAlone)
{
    MaterialOverrideMixer::SetTeam(&renderer, 1);
    EXPECT_EQ(block.GetFloat("_TeamIndex"), 1);
    // Half mixed over white, red gives (1, 0.5, 0.5). The gradient is read at its middle first,
    // (0, 0, 0.5), and half of that over white is (0.5, 0.5, 0.75).
    Register(firstTrack, R"({"_Tint": "#ff0000", "_NL": 0, "_FresnelIntensity": 0.2,
                             "_FresnelGradient": ["#000000", "#0000ff"]})",
             0.5f);
    EXPECT_THAT(block.GetVector("_Tint"), IsNear(1, 0.5, 0.5, 1));
    EXPECT_THAT(block.GetVector("_FresnelColor"), IsNear(0.5, 0.5, 0.75, 1));
    EXPECT_FLOAT_EQ(block.GetFloat("_FresnelIntensity"), 0.05f);
    EXPECT_FALSE(block.Has("_NL2"));
    EXPECT_EQ(block.GetFloat("_TeamIndex"), 1);

    MaterialProperties::normalizeFresnelIntensity = true;
    const int64_t before = AllocationCount();
    // Called directly, so that only the mixer's own work is counted and not that of a whole step.
    mixer.Evaluate();
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_FLOAT_EQ(block.GetFloat("_FresnelIntensity"), 0.25f);

    // The mix isn't limited for colours: 1 + 2 * (0 - 1) is -1. The material itself stays white,
    // since only the block is written.
    mixer.SetOverrideMix(&firstTrack, 2);
    Step();
    EXPECT_THAT(block.GetVector("_Tint"), IsNear(1, -1, -1, 1));
    EXPECT_EQ(block.GetFloat("_NL"), 0);
    EXPECT_EQ(renderer.FirstMaterial()->GetColor("_Tint"), Color::White());

    mixer.SetupFadeIn();
    Step(0.5);
    // Half a second into the fade a quarter of the override shows: 1 + 0.25 * (-1 - 1) is 0.5.
    EXPECT_THAT(block.GetVector("_Tint"), IsNear(1, 0.5, 0.5, 1));
}

TEST_F(Overrides, ShowOnlyTheNewestAndSwitchEmissionByKeyword)
{
    Register(firstTrack, R"({"_EmissionIntensity": 3})");
    const auto second = Register(secondTrack, R"({"_EmissionIntensity": 5, "EMISSIVE_ON": false})");
    mixer.SetOverrideMix(&firstTrack, 0);
    // Tells a written 0, which the switched-off keyword causes instead of 5, from a missing value.
    ASSERT_TRUE(block.Has("_EmissionIntensity"));
    EXPECT_EQ(block.GetFloat("_EmissionIntensity"), 0);

    // The fade of 9 seconds isn't played, because another override remains: the very next step
    // shows its 3, even with a mix of 0.
    mixer.UnregisterOverride(&secondTrack, second, 9);
    Step();
    EXPECT_EQ(block.GetFloat("_EmissionIntensity"), 3);
}

TEST_F(Overrides, FadeOutUnlessAnotherComesOrTheObjectGoesOff)
{
    mixer.SetUVSpeed({2, 0});
    // Leaves the mixer in the middle of a fade: after 0.25 of 0.5 seconds _NL is halfway back from
    // 0 to 1. The step of 0 evaluates again without time passing, which mustn't change it.
    const auto fade = [&] {
        mixer.UnregisterOverride(&firstTrack, Register(firstTrack, R"({"_NL": 0})"), 0.5f);
        Step(0.25);
        Step(0);
        EXPECT_FLOAT_EQ(block.GetFloat("_NL"), 0.5f);
    };
    const auto isNormal = [&] {
        Step();
        return !block.Has("_NL") && block.GetFloat("_MainTexUVSpeedX") == 2;
    };

    fade();
    // 0.25 and 0.3 seconds together exceed the fade of 0.5.
    Step(0.3);
    EXPECT_TRUE(isNormal());

    fade();
    // Even an empty override ends the running fade at once.
    mixer.UnregisterOverride(&secondTrack, Register(secondTrack, "{}"));
    EXPECT_TRUE(isNormal());

    fade();
    renderer.Object().SetActive(false);
    renderer.Object().SetActive(true);
    EXPECT_TRUE(isNormal());
}

TEST_F(Overrides, AFigureFadesInCopiesOfItsMaterials)
{
    // The pointer is kept to show that full opacity brings back the very same material, not an
    // equal copy.
    const Material* opaque = renderer.FirstMaterial();
    MaterialOverrideMixer::SetOpacity(renderer.Object(), 0.5f);
    Step();
    EXPECT_GT(renderer.FirstMaterial()->Queue(), RenderQueue::LAST_OPAQUE);
    EXPECT_EQ(block.GetFloat("_MasterAlpha"), 0.5f);

    MaterialOverrideMixer::SetOpacity(renderer.Object(), 1);
    Step();
    EXPECT_EQ(renderer.FirstMaterial(), opaque);
    EXPECT_FALSE(block.Has("_MasterAlpha"));
}

TEST_F(RenderScene, HueShiftsAreWrittenIntoTheMaterial)
{
    MeshRenderer& renderer = AddMesh("Tzor/Particles/Additive");
    renderer.FirstMaterial()->SetFloat("_Hue", 90);
    renderer.FirstMaterial()->SetFloat("_Value", 2);
    renderer.Object().Add<HueShiftProcessor>();
    Step();
    // The three weights add up to about 2, the value set above, so a grey keeps its hue and
    // doubles in brightness.
    EXPECT_THAT(renderer.FirstMaterial()->GetVector("_HueShiftRed"), IsNear(0.934, 1.834, -0.766, 0));
    // A full turn changes nothing, so blue maps to itself.
    EXPECT_THAT(HueShiftProcessor::GetHueShiftVectors(360, 1, 1)[2], IsNear(0, 0, 1, 0));
}

TEST_F(Overrides, ATweenSpinsItsObject)
{
    auto& spinner = Add<RotateTween>();
    spinner.rotateSpeed = 90;
    for (int frame = 0; frame < 8; ++frame)
        Step(0.125);
    // One second at 90 degrees turns the object by -90, which reads as 270.
    EXPECT_NEAR(spinner.Object().EulerAngles().z, 270, 0.01);
}

} // namespace
