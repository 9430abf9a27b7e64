// Checks that values of RenderGlobals and material overrides change the picture. The sheet of all pictures is left in
// build/screens.

#include "Pictures.h"

#include "render/materials/MaterialOverrideMixer.h"

using namespace Engine;

namespace {

// The changes pile up: each is compared with the picture just before it, not with the untouched
// scene. Their order therefore matters, as some show only on top of an earlier one.
TEST_F(Pictures, SceneValuesShow)
{
    using Scene = RenderGlobals;
    const std::pair<const char*, void (*)(Scene&)> changes[] = {
        {"bloom", [](Scene& s) { s.bloomMixer.SetOverrideChannel(Scene::HIT, 2, 1); }},
        {"bloom's colour",
         [](Scene& s) {
             // Visible because the bloom override of the entry before is still in force.
             s.bloomColor = {1, 0.2f, 0.2f, 1};
         }},
        {"vignette", [](Scene& s) { s.vignetteMixer.SetOverrideChannel(Scene::HIT, 70, 1), s.bloomIntensity = 0; }},
        {"contrast", [](Scene& s) { s.vignetteContrastMixer.SetOverrideChannel(Scene::HIT, 200, 1); }},
        {"its red", [](Scene& s) { s.vignetteContrastRMixer.SetOverrideChannel(Scene::HIT, -1, 1); }},
        {"no overrides", [](Scene& s) { s.ResetAllOverrideMixers(); }},
        {"cold light",
         [](Scene& s) {
             s.globalVertexLightMixer.SetOverrideChannel(0, {0.2f, 0.35f, 0.7f, 1}, 1, 1);
         }},
        {"warm light",
         [](Scene& s) {
             // Takes over channel 0 from the cold light, so the two don't mix.
             s.globalVertexLightMixer.SetOverrideChannel(0, {0.9f, 0.6f, 0.4f, 1}, 1, 1);
         }},
        {"grid", [](Scene& s) { s.ResetAllOverrideMixers(), s.SetGridMix(1); }},
        {"no grid", [](Scene& s) { s.SetGridMix(0); }},
        {"team hue",
         [](Scene& s) {
             s.teamHue = {120, 120, 0, 0};
         }},
        {"outline", [](Scene& s) { s.characterOutlineThickness = 1.5f; }},
        {"rim",
         [](Scene& s) {
             s.cheapFresnelColor = {1, 0, 1, 1}, s.cheapFresnelIntensity = 3;
         }},
        {"shadows", [](Scene& s) { s.shadowParameters.x = 1; }},
        {"their filter", [](Scene& s) { s.shadowDirectionalLight.Get()->specularColor = Color::Black(); }},
        {"discs",
         [](Scene& s) {
             s.dropShadowColor = {1, 0, 0, 1};
         }},
        {"light",
         [](Scene& s) {
             s.characterDirectionalLight1.Get()->Object().SetEulerAngles({10, -80, 0});
         }},
        {"fog",
         [](Scene& s) {
             s.fogParameters = {80, 100, 5, 0};
         }},
    };
    Picture before = Take();
    // Compared with a fresh picture, which shows that the scene is drawn at all.
    ExpectChange(Picture(SIZE.x, SIZE.y), before, "the scene");
    for (const auto& [what, change] : changes) {
        change(RenderGlobals::Instance());
        const Picture after = Take();
        // exchange passes on the old picture and keeps the new one for the next round.
        ExpectChange(std::exchange(before, after), after, what);
    }
}

// Here each picture is compared with the same plain one, so an override has to be gone before the
// next is registered.
TEST_F(Pictures, MaterialOverridesShow)
{
    Step(2);
    const Picture plain = Take();
    for (const char* json :
         {R"({"_Tint": "#60a0ff"})", R"({"_NL": 0})", R"({"_NL2": 12})", R"({"_DiffuseIntensity": 0.3})",
          R"({"_GlossModulation": 2})",
          R"({"_GlossModulation": 1, "_SpecularColor": "#ff0000", "_SpecularIntensity": 4})",
          R"({"_FresnelIntensity": 2, "_FresnelColor": "#ffb030"})", R"({"_EmissionIntensity": 0.6})"}) {
        const auto record = std::make_shared<MaterialProperties>(Json::Parse<MaterialProperties>(json));
        const auto mixers = world.Find("Foes")->GetAllBelow<MaterialOverrideMixer>();
        for (MaterialOverrideMixer* mixer : mixers) {
            // The test's own address serves as the track for all the mixers, which share one
            // record.
            mixer->RegisterNewOverride(this, record);
            mixer->SetOverrideMix(this, 1);
        }
        ExpectChange(plain, Take(), json);
        // Unregistered without a fade time, so that nothing of it lingers in the next picture.
        for (MaterialOverrideMixer* mixer : mixers)
            mixer->UnregisterOverride(this, record);
    }

    for (const char* shader : {"Glass", "Ultimate Transparent", "Ultimate Transparent MasterAlpha"}) {
        const auto material = Material::Create(std::string("Tzor/Character/Character ") + shader);
        // The first letter picks out Glass, which stays at 1 and has to differ by its shader. The
        // other two get half opacity.
        material->SetFloat("_MasterAlpha", shader[0] == 'G' ? 1 : 0.5f);
        for (SkinnedMeshRenderer* renderer : world.Find("Foes")->GetAllBelow<SkinnedMeshRenderer>())
            renderer->SetMaterial(material);
        ExpectChange(plain, Take(), shader);
    }
}

// Checks first that, with the vignette off, the effects leave this scene exactly as it is without
// them. Then checks that a requested copy holds the one frame drawn after the request.
TEST_F(Pictures, AFrameIsCopiedOnce)
{
    Effects().enableVignette = false;
    const Picture withBloomAlone = Take();
    Effects().SetEnabled(false);
    EXPECT_EQ(Take(), withBloomAlone);
    Effects().SetEnabled(true);

    const auto copy = std::make_shared<RenderTexture>(RenderTextureFormat{.size = SIZE});
    Effects().enableVignette = true;
    // Asked for before the frame is drawn; Take then draws the frame that fills the copy.
    Effects().CopyToRenderTexture(copy);
    const Picture shown = Take();
    // Makes the next frame differ. The copy must still equal the earlier picture, which shows that
    // it wasn't written a second time.
    RenderGlobals::Instance().vignetteDarkness = 90;
    ExpectChange(shown, Take(), "the next frame");
    EXPECT_EQ(copy->Read(), shown);
}

} // namespace
