/*
 * Builds profiles from presets or from what the device can do, and puts them into effect.
 * PROFILE_SWITCHES serves both halves: Preset fills the switches from its thresholds, and
 * SetupShaders turns its keywords on or off. Numbers are kept as text and parsed when asked for.
 * The setup methods write to shared state, such as global keywords, shader limits and static
 * members of other classes, so the profile applied last wins and has to overwrite what earlier
 * ones left behind.
 */
#include "render/profiles/RenderProfile.h"

#include "engine/Port.h"
#include "engine/ports/Device.h"
#include "graphics/Quality.h"
#include "render/materials/MaterialProperties.h"
#include "render/post/PostEffectsController.h"
#include "render/profiles/PerformanceStats.h"
#include "render/profiles/RenderProfileManager.h"

#include <charconv>

using namespace Engine;

namespace {

using ProfileRecord = Tzor::Client::Model::RenderProfile;

struct PresetTexts
{
    const char *id, *enviroDetail, *fxTrails, *fxParticles, *systemQuality, *screenWidth, *fpsTarget;
};

// In the order of RenderPreset.
constexpr PresetTexts PRESETS[] = {
    {"Lowest (Local)", "Low", "Low", "Low", "Fastest", "720", "30"},
    {"Low (Local)", "Low", "Medium", "Low", "Fast", "720", "30"},
    {"Medium (Local)", "Low", "Medium", "Low", "Fast", "720", "60"},
    {"High (Local)", "Low", "Medium", "Low", "Fast", "1080", "60"},
    {"Highest (Local)", "High", "High", "High", "Fantastic", "1080", "60"},
    {"Ultra (Local)", "High", "High", "High", "Ultra2x", "0", "60"},
    {"_Unsupported (Local)", "Low", "Low", "Low", "Fastest", "720", "30"},
};

// One switch of a profile: the lowest preset that has it on, and up to two shader keywords that
// are set while it is off. Unused places in the array are empty texts, which SetupShaders skips.
struct ProfileSwitch
{
    bool ProfileRecord::*member;
    RenderPreset onFrom;
    std::array<std::string_view, 2> keywordsWhenOff;
};

// With the preset HIGH, for example, characterOutline is on, but characterSpecular needs HIGHEST.
// It stays off, and so both CHR_SPECULAR_OFF and CHR_EMISSIVE_OFF are set.
constexpr ProfileSwitch PROFILE_SWITCHES[] = {
    {&ProfileRecord::characterFresnel, RenderPreset::LOW, {"CHR_FRESNEL_OFF"}},
    {&ProfileRecord::characterSpecular, RenderPreset::HIGHEST, {"CHR_SPECULAR_OFF", "CHR_EMISSIVE_OFF"}},
    {&ProfileRecord::characterOutline, RenderPreset::HIGH, {}},
    {&ProfileRecord::characterNormalmap, RenderPreset::HIGHEST, {"CHR_NORMALMAP_OFF"}},
    {&ProfileRecord::characterReflections, RenderPreset::HIGHEST, {"CHR_REFLECTION_OFF"}},
    {&ProfileRecord::enviroReflections, RenderPreset::HIGH, {"ENV_REFLECTION_OFF"}},
    {&ProfileRecord::enviroFresnel, RenderPreset::HIGHEST, {"ENV_FRESNEL_OFF"}},
    {&ProfileRecord::enviroSpecular, RenderPreset::HIGH, {"ENV_SPECULAR_OFF", "ENV_EMISSIVE_OFF"}},
    {&ProfileRecord::enviroNormalmap, RenderPreset::MEDIUM, {"ENV_NORMALMAP_OFF"}},
    {&ProfileRecord::enviroFog, RenderPreset::HIGH, {"ENV_FOG_OFF"}},
    {&ProfileRecord::enviroVertexAnimation, RenderPreset::HIGH, {"ENV_VERTEX_ANIMATION_OFF"}},
    {&ProfileRecord::postfxBloom, RenderPreset::MEDIUM, {}},
    {&ProfileRecord::postfxVignette, RenderPreset::LOW, {}},
    {&ProfileRecord::postfxDistortion, RenderPreset::HIGHEST, {}},
    {&ProfileRecord::postfxShadows, RenderPreset::MEDIUM, {}},
    {&ProfileRecord::fxFlare, RenderPreset::MEDIUM, {}},
};

// The whole text must be a number: "720" gives 720, but "720p", an empty text or a number too
// large for an int gives 0.
int WholeNumberOrZero(std::string_view text)
{
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

bool IsRecentAppleChip(std::string_view name)
{
    constexpr std::string_view DIGITS = "0123456789";
    // Without a digit in the name, the search returns npos, and substr would throw. The minimum
    // turns that into an empty text, which counts as generation 0.
    const std::string_view fromDigits = name.substr(std::min(name.find_first_of(DIGITS), name.size()));
    const int generation = WholeNumberOrZero(fromDigits.substr(0, fromDigits.find_first_not_of(DIGITS)));
    // "Apple A15 GPU" gives 15 and passes, while "Apple A7 GPU" gives 7 and doesn't.
    return name.find("Apple") != std::string_view::npos && generation >= 8 && generation <= 99;
}

// Searches depth first, starting with the object itself. An inactive object hides everything below
// it, and the first match ends the search.
SceneObject* FindActiveBelow(SceneObject& object, std::string_view name)
{
    if (!object.IsActiveSelf())
        return nullptr;
    SceneObject* found = object.name == name ? &object : nullptr;
    for (int index = 0; !found && index < object.ChildCount(); ++index)
        found = FindActiveBelow(object.Child(index), name);
    return found;
}

} // namespace

RenderProfile RenderProfile::Preset(RenderPreset preset)
{
    const PresetTexts& texts = PRESETS[static_cast<int>(preset)];
    RenderProfile profile;
    profile.id = texts.id;
    profile.enviroDetail = texts.enviroDetail;
    profile.fxTrails = texts.fxTrails;
    profile.fxParticles = texts.fxParticles;
    profile.systemQuality = texts.systemQuality;
    profile.screenWidth = texts.screenWidth;
    profile.generalFpsTarget = texts.fpsTarget;
    profile.generalLowest = preset == RenderPreset::UNSUPPORTED;
    // UNSUPPORTED comes last in the order and would pass every threshold, so generalLowest has to
    // be set before this loop and rule it out.
    for (const ProfileSwitch& row : PROFILE_SWITCHES)
        profile.*row.member = !profile.generalLowest && preset >= row.onFrom;
    return profile;
}

RenderProfile RenderProfile::BestGuess()
{
    Device& device = Port<Device>::Get();
    // Memory is checked before the chip, so even a recent chip gets LOWEST with 512 MB or less.
    // For other devices, exactly 2048 MB still means MEDIUM.
    if (device.MemoryMb() <= 512)
        return Preset(RenderPreset::LOWEST);
    if (IsRecentAppleChip(device.GraphicsDevice()))
        return Preset(RenderPreset::HIGHEST);
    return Preset(device.MemoryMb() > 2048 ? RenderPreset::HIGH : RenderPreset::MEDIUM);
}

int RenderProfile::ScreenWidth() const
{
    return WholeNumberOrZero(screenWidth);
}

int RenderProfile::GeneralFpsTarget() const
{
    return WholeNumberOrZero(generalFpsTarget);
}

int RenderProfile::CurrentShaderLOD() const
{
    // For the lowest profile, shadows and outline don't raise the limit, even if their switches
    // are on.
    if (generalLowest)
        return SHADER_LOD_LOWEST + 1;
    return SHADER_LOD_REGULAR + (postfxShadows ? SHADER_LOD_SHADOWS : 0) + (characterOutline ? SHADER_LOD_OUTLINE : 0) +
           1;
}

void RenderProfile::SetupShaders(const ShaderTable* shaders)
{
    // Changes the profile itself, which is why this method isn't const.
    fxPointLights = !generalLowest;
    // With the character fresnel off, MaterialProperties::LerpTo treats any intensity but 0 as 1.
    MaterialProperties::normalizeFresnelIntensity = !characterFresnel;
    // The words must match exactly. Any other text means low detail and no dimming.
    RenderProfileManager::dimWithFX = fxParticles == "High" || fxParticles == "Medium";
    RenderProfileManager::particleDetail = fxParticles == "High"     ? ParticleDetail::HIGH
                                           : fxParticles == "Medium" ? ParticleDetail::MEDIUM
                                                                     : ParticleDetail::LOW;

    SetShaderKeyword("SHADOWS_ON", postfxShadows);
    // Writes every keyword in both directions, since one that an earlier profile has set would
    // otherwise stay on.
    for (const ProfileSwitch& row : PROFILE_SWITCHES)
        for (const std::string_view keyword : row.keywordsWhenOff)
            if (!keyword.empty())
                SetShaderKeyword(keyword, !(this->*row.member));

    // Shaders that an earlier profile has limited get the new limit too, even if `shaders` doesn't list them.
    ShaderGlobals::Instance().maximumLod = CurrentShaderLOD();
    for (Shader* shader : Shader::All())
        if (shader->maximumLod != ShaderGlobals::NO_LOD_LIMIT)
            shader->maximumLod = CurrentShaderLOD();
    // The table may be null or lack a group. The limits set here are also what the loop above
    // recognizes the next time.
    for (const char* group : {"Character", "Environment"})
        if (shaders && shaders->contains(group))
            for (Shader* shader : shaders->at(group))
                shader->maximumLod = CurrentShaderLOD();
}

void RenderProfile::SetupEveryCamera() const
{
    // Loops over a copy, since switching the flares off removes their camera from the list.
    for (const std::vector<Camera*> cameras = Camera::All(); Camera * camera : cameras)
        if (camera->Object().Get<PostEffectsController>())
            SetupCamera(*camera);
}

void RenderProfile::SetupCamera(Camera& camera) const
{
    // Comes before the check for the controller, so a camera without one still gets its flares
    // set.
    if (SceneObject* flares = FindActiveBelow(camera.Object(), FLARE_SETUP_NAME))
        flares->SetActive(!generalLowest && fxFlare);

    auto* effects = camera.Object().Get<PostEffectsController>();
    if (!effects)
        return LogWarning("pfxController == null");
    // Preset never combines generalLowest with a switch that is on, but a profile from elsewhere
    // may, so each switch is checked against it here.
    effects->enableBloom = postfxBloom && !generalLowest;
    effects->enableVignette = postfxVignette && !generalLowest;
    effects->enableDistortion = postfxDistortion && !generalLowest;
    SetShaderKeyword("SHADOWS_ON", postfxShadows);
    if (!effects->IsUsed())
        effects->SetEnabled(false);
}

void RenderProfile::SetupScene() const
{
    // Only the exact text "Low" hides the group; an empty or unknown detail shows it.
    if (SceneObject* details = RenderProfileManager::alphasGeoGroup.Get())
        details->SetActive(enviroDetail != "Low");
}

void RenderProfile::SetupVsync() const
{
    // Only passes on the target that PerformanceStats judges by. A text that isn't a number gives
    // 0, and with the default threshold the minimum is then -6, so nothing is reported.
    PerformanceStats::SetTargetFPS(GeneralFpsTarget());
}

void RenderProfile::SetQualityLevelByName(std::string_view name)
{
    const auto levels = Quality::Levels();
    const auto found = std::ranges::find(levels, name, &QualityLevel::name);
    // The level's number is its position in the list. An unknown name selects the default level.
    Quality::SetLevel(found == levels.end() ? Quality::DEFAULT_LEVEL : static_cast<int>(found - levels.begin()));
}

void RenderProfile::SetShaderKeyword(std::string_view keyword, bool on)
{
    ShaderGlobals::Instance().keywords.Set(keyword, on);
}
