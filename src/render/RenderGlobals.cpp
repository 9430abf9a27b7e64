/*
 * Gathers a scene's lighting, fog, grid and post effect values and passes them to the shaders once
 * a frame. OnCreate finds or makes the directional lights and pushes a first set of values, so
 * that shaders have them before the first late update. OnLateUpdate then pushes plain fields,
 * computed values, point lights, directional lights and post effects in turn. Point lights wait in
 * two lists, oldest first, which AddPointLight keeps within their limits because PushPointLights
 * copies them into a fixed number of slots. OnDestroy blacks out the shared shader values unless
 * another RenderGlobals has already taken over.
 */
#include "render/RenderGlobals.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/MeshRenderer.h"
#include "render/materials/HueShiftProcessor.h"
#include "render/post/PostEffectsController.h"
#include "render/profiles/RenderProfileManager.h"

#include <glm/matrix.hpp>

using namespace Engine;

namespace {

const ComponentClasses<RenderGlobals> renderGlobalsClasses;

// Compared with the whole shader name, so "Environment Water Transparent" doesn't match and keeps
// its material.
constexpr std::string_view WATER_SHADER_NAME = "Tzor/Environment/Environment Water";

// Ties a handle in RenderGlobals to its child object and shader properties, so that OnCreate and
// OnLateUpdate can treat the lights in one loop.
struct SceneLight
{
    Handle<DirectionalLightController> RenderGlobals::*member;
    const char* objectName;
    // OnCreate adds the endings: "_UILight" gives "_UILightDirection", "_UILightDiffuseColor" and
    // "_UILightSpecularColor".
    const char* prefix;
};

// A new directional light needs a handle in the class and a row here. DarkenGlobals has its own
// list of property names, which doesn't follow this table.
constexpr SceneLight SCENE_LIGHTS[] = {
    {&RenderGlobals::environmentDirectionalLight, "Environment Light", "_EnvironmentLight"},
    {&RenderGlobals::characterDirectionalLight1, "Character Light 1", "_CharacterLight1"},
    {&RenderGlobals::characterDirectionalLight2, "Character Light 2", "_CharacterLight2"},
    {&RenderGlobals::particleDirectionalLight, "Particle Light", "_ParticleLight"},
    {&RenderGlobals::uiDirectionalLight, "UI Light", "_UILight"},
    {&RenderGlobals::shadowDirectionalLight, "Shadow Light", "_ShadowLight"},
};

// Shader properties that each hold four point lights: a light is one row of a matrix, or one part of a vector.
struct PointLightSet
{
    ShaderProperty positions, colors, intensities, multipliers;
};

// Two sets of four lanes make 8, which must equal NUM_ENVIRONMENT_POINT_LIGHTS +
// NUM_CHARACTER_POINT_LIGHTS (3 + 5). With a smaller sum PushPointLights would read past its
// slots, and with a larger one the last lights would never reach the shaders.
const std::array<PointLightSet, 2>& PointLightSets()
{
    static const std::array<PointLightSet, 2> sets{{
        {"_PointLightPositions0", "_PointLightColors0", "_PointLightIntensities0", "_PointLightMultipliers0"},
        {"_PointLightPositions1", "_PointLightColors1", "_PointLightIntensities1", "_PointLightMultipliers1"},
    }};
    return sets;
}

// Shader globals outlive the scene's objects, so without this the last values would go on lighting
// whatever is drawn next.
void DarkenGlobals()
{
    ShaderGlobals& globals = ShaderGlobals::Instance();
    for (const PointLightSet& set : PointLightSets()) {
        globals.SetMatrix(set.positions, glm::mat4(0));
        globals.SetMatrix(set.colors, glm::mat4(0));
        globals.SetVector(set.intensities, glm::vec4(0));
        globals.SetVector(set.multipliers, glm::vec4(0));
    }
    for (const char* name : {"_EnvironmentLightDirection", "_EnvironmentLightDiffuseColor", "_CharacterLight1Direction",
                             "_CharacterLight2Direction", "_CharacterLight2DiffuseColor", "_UILightDirection",
                             "_UILightDiffuseColor", "_LightProbesMultiplier", "_FogParameters"})
        globals.SetVector(name, glm::vec4(0));
    for (const char* name : {"_EnvironmentLightSpecularColor", "_CharacterLight1DiffuseColor",
                             "_CharacterLight1SpecularColor", "_CharacterLight2SpecularColor",
                             "_ParticleLightSpecularColor", "_GlobalVertexLight", "_FogColor", "_ParticleTint"})
        globals.SetColor(name, Color::Black());
    globals.SetTexture("_ReflectionMap", nullptr);

    // These values belong to this scene only, and must not affect the next.
    globals.SetVector("_UIVertexLight", glm::vec4(0));
    // The identity makes world space the shadow plane's space, so shadows fall on y = 0 until a
    // scene with a shadowPlane pushes its own matrix.
    globals.SetMatrix("_WorldToShadowPlaneMatrix", glm::mat4(1));
    globals.keywords.Set("SHOW_GRID", false);
}

} // namespace

void RenderGlobals::OnCreate()
{
    Object().name = "RenderGlobals";
    for (const auto& [member, objectName, prefix] : SCENE_LIGHTS) {
        SceneObject* child = Object().Find(objectName);
        DirectionalLightController* light = child ? child->Get<DirectionalLightController>() : nullptr;
        // Also true if a child has the right name but lacks the controller. That child stays, and
        // a second object with the same name is made beside it.
        if (!light) {
            light = &World::Instance().Create(objectName).Add<DirectionalLightController>();
            light->label = objectName;
            light->Object().SetParent(&Object());
        }
        const std::string start = prefix;
        light->SetShaderPropertyNames(start + "Direction", start + "DiffuseColor", start + "SpecularColor");
        this->*member = light;
    }

    // Must come before the push below, so that a scene without its own cube map reflects plain
    // white.
    if (!reflectionMap)
        reflectionMap = Texture::WhiteCube();
    ShaderGlobals& globals = ShaderGlobals::Instance();
    // The probes' multiplier, the grid's texture and offset, and the reflection map are pushed
    // here and by none of the Push methods, so changing these fields later has no effect through
    // OnLateUpdate.
    globals.SetFloat("_LightProbesMultiplier", lightProbesMultiplier);
    globals.Set("_GridTex", gridTex);
    globals.SetVector("_GridOffset", {gridOffset, 0, 0});
    globals.Set("_ReflectionMap", reflectionMap);
    globals.SetVector("_ScissorRect", {0, 0, 1, 1});
    PushPlainValues();
    // May find nothing if the camera comes later. RegisterPostEffectsController can then fill it
    // in.
    mainCameraPFXController = FindMainCameraComponent<PostEffectsController>();
}

void RenderGlobals::OnStart()
{
    StartRoutine(ReplaceWaterOnceThereIsAProfile());
    const SceneObject* unmerged = World::Instance().Find("LevelContainer/WorldRoot/No_Merge");
    // Looks at direct children only and stops at the first match. A skyboxObject that the scene
    // has already set is kept.
    for (int index = 0; unmerged && !skyboxObject && index < unmerged->ChildCount(); ++index) {
        SceneObject& child = unmerged->Child(index);
        if (child.name.find("Skybox") != std::string::npos || child.name.find("Sky_Box") != std::string::npos)
            skyboxObject = &child;
    }
}

void RenderGlobals::OnUpdate()
{
    // The directional lights are children of this object, so turning it would turn them all. The
    // test avoids a write in frames where nothing has turned.
    if (Object().WorldRotation() != NO_ROTATION)
        Object().SetWorldRotation(NO_ROTATION);
}

void RenderGlobals::OnLateUpdate()
{
    // Set again in each late update, so switching it on elsewhere lasts no longer than until the
    // next one.
    ShaderGlobals::Instance().keywords.Set("WIDE_COLORS_ON", false);
    PushPlainValues();
    PushComputedValues();
    PushPointLights();
    for (const SceneLight& sceneLight : SCENE_LIGHTS)
        if (DirectionalLightController* light = (this->*sceneLight.member).Get())
            light->UpdateDirectionalLight();
    PushPostEffects();
    RefreshScissor();
}

void RenderGlobals::OnDestroy()
{
    // When a new RenderGlobals already exists, the shaders hold its values, and darkening them now
    // would black out the new scene.
    if (Existing() && Existing() != this)
        return;
    DisableLowPerformanceWarning();
    DarkenGlobals();
}

void RenderGlobals::PushPlainValues()
{
    using Self = RenderGlobals;
    // The last number divides the field before it is sent: a shimmerBias of 0.99 arrives as 0.099,
    // a shimmerPower of 2 stays 2. The tables are static, so the properties are made from their
    // names only on the first call.
    static const std::tuple<ShaderProperty, float Self::*, float> numbers[] = {
        {"_LMLightMultiply", &Self::lmLightMultiply, 1},
        {"_LMAmbientLevel", &Self::lmAmbientLevel, 1},
        {"_ShimmerBias", &Self::shimmerBias, 10},
        {"_ShimmerPower", &Self::shimmerPower, 1},
        {"_ShimmerSpeed", &Self::shimmerSpeed, 1},
        {"_ShimmerPosOffset", &Self::shimmerPosOffset, 1},
        {"_CharacterOutlineThickness", &Self::characterOutlineThickness, 10},
        {"_CheapFresnelIntensity", &Self::cheapFresnelIntensity, 1},
        {"_CheapFresnelPower", &Self::cheapFresnelPower, 1},
    };
    static const std::pair<ShaderProperty, Color Self::*> colors[] = {
        {"_CharacterOutlineColor", &Self::characterOutlineColor},
        {"_CheapFresnelColor", &Self::cheapFresnelColor},
        {"_DropShadowColor", &Self::dropShadowColor},
        {"_ParticleTint", &Self::particleTint},
        {"_FogColor", &Self::fogColor},
    };
    static const std::pair<ShaderProperty, glm::vec4 Self::*> vectors[] = {
        {"_ShadowParameters", &Self::shadowParameters},
        {"_FogParameters", &Self::fogParameters},
        {"_DuskArea", &Self::duskArea},
    };
    static const ShaderProperty GRID_INTENSITY("_GridIntensity");

    ShaderGlobals& globals = ShaderGlobals::Instance();
    for (const auto& [property, member, divisor] : numbers)
        globals.SetFloat(property, this->*member / divisor);
    for (const auto& [property, member] : colors)
        globals.SetColor(property, this->*member);
    for (const auto& [property, member] : vectors)
        globals.SetVector(property, this->*member);
    // With a gridMaxIntensity of 0.33 and a gridMix of 0.5 the shader gets 0.165.
    globals.SetFloat(GRID_INTENSITY, gridMaxIntensity * gridMix);
}

void RenderGlobals::PushComputedValues()
{
    static const ShaderProperty TEAM_SHIFTS[] = {"_TeamHueShiftRedVectors", "_TeamHueShiftGreenVectors",
                                                 "_TeamHueShiftBlueVectors"};
    static const ShaderProperty TO_SHADOW_PLANE("_WorldToShadowPlaneMatrix"),
        SHIMMER_POS_MULTIPLY("_ShimmerPosMultiply"), SHIMMER_POSITION("_ShimmerPosition"),
        DROP_SHADOW("_DropShadowParameters"), GLOBAL_LIGHT("_GlobalVertexLight"), SKYBOX_LIGHT("_SkyboxVertexLight"),
        UI_LIGHT("_UIVertexLight"), CAMERA_TO_WORLD("_Camera2World");
    ShaderGlobals& globals = ShaderGlobals::Instance();

    // One matrix for each colour channel, with a row for each team: row 0 is the friendly team,
    // row 1 the enemy. glm indexes columns, so the vectors are written as columns and transposed
    // when sent. Rows 2 and 3 stay zero, as there are two teams.
    std::array<glm::mat4, 3> rows{glm::mat4(0), glm::mat4(0), glm::mat4(0)};
    for (int team = 0; team < NumTeams; ++team) {
        const auto shift = HueShiftProcessor::GetHueShiftVectors(teamHue[team], teamSaturation[team], teamValue[team]);
        for (int channel = 0; channel < 3; ++channel)
            rows[channel][team] = shift[channel];
    }
    for (int channel = 0; channel < 3; ++channel)
        globals.SetMatrix(TEAM_SHIFTS[channel], glm::transpose(rows[channel]));

    if (const SceneObject* plane = shadowPlane.Get())
        globals.SetMatrix(TO_SHADOW_PLANE, plane->WorldToLocalMatrix());
    // A logarithm to base 6, scaled and shifted: a shimmerBias of 0.99 gives log6(3.29) = 0.665,
    // and so about 2.8. The bias must stay above -2.3, or the logarithm has no finite value.
    globals.SetFloat(SHIMMER_POS_MULTIPLY, std::log(shimmerBias + 2.3f) / std::log(6.f) * 2.4f + 1.2f);
    // 1.57 is just under half of pi, so the position runs from 0 to almost -1 and then jumps back
    // to 0. At a shimmerSpeed of 2.3 this repeats whenever RealTime has grown by about 0.68.
    const double phase = std::fmod(Clock::Instance().RealTime() * shimmerSpeed, 1.57);
    globals.SetFloat(SHIMMER_POSITION, static_cast<float>(-std::sin(phase)));
    // Only w comes from dropShadowParameters; its x, y and z are not used here. Direction 0 and
    // length 3 give (1, 0, 3, w).
    globals.SetVector(DROP_SHADOW, {std::cos(dropShadowDirectionRad), std::sin(dropShadowDirectionRad),
                                    dropShadowLength, dropShadowParameters.w});

    globals.SetColor(GLOBAL_LIGHT, globalVertexLightMixer.Evaluate(globalVertexLightColor, globalVertexLightMul));
    // The skybox light has no mixer, so the override channels don't touch it.
    globals.SetColor(SKYBOX_LIGHT, VertexLightMixer::Signed(skyboxVertexLightColor, skyboxVertexLightMul));
    globals.SetColor(UI_LIGHT, uiVertexLightMixer.Evaluate(uiVertexLightColor, uiVertexLightMul));
    if (const Camera* camera = mainCamera.Get())
        globals.SetMatrix(CAMERA_TO_WORLD, camera->CameraToWorld());
}

void RenderGlobals::PushPointLights()
{
    // Environment lights come first and character lights follow without a gap. With 2 and 3 of
    // them, slots 0 to 4 are taken, and the last character light is lane 0 of the second set.
    // Slots left over, and those of destroyed lights, are null.
    std::array<const PointLightController*, NUM_ENVIRONMENT_POINT_LIGHTS + NUM_CHARACTER_POINT_LIGHTS> slots{};
    auto next = slots.begin();
    for (const PointLights* lights : {&environmentPointLights, &characterPointLights})
        for (const Handle<PointLightController>& light : *lights)
            *next++ = light.Get();

    ShaderGlobals& globals = ShaderGlobals::Instance();
    next = slots.begin();
    for (const PointLightSet& set : PointLightSets()) {
        glm::mat4 positions(0), colors(0);
        glm::vec4 intensities(0), multipliers(0);
        for (int lane = 0; lane < 4; ++lane) {
            const PointLightController* light = *next++;
            // Set before the test, so that a lane without a usable light is black, with intensity
            // 0.
            colors[lane] = Color::Black().Rgba();
            if (!light || !light->IsActive() || light->multiplier == 0) // a light with multiplier 0 reaches nowhere
                continue;
            positions[lane] = {light->Object().WorldPosition(), 0};
            colors[lane] = light->currentColor.Rgba();
            intensities[lane] = light->currentIntensity;
            // The shader gets the reciprocal, 0.25 for a multiplier of 4. The test above keeps 0
            // from being divided by.
            multipliers[lane] = 1 / light->multiplier;
        }
        globals.SetMatrix(set.positions, glm::transpose(positions));
        globals.SetMatrix(set.colors, glm::transpose(colors));
        globals.SetVector(set.intensities, intensities);
        globals.SetVector(set.multipliers, multipliers);
    }
}

// Overwrites the controller's values in each late update, so a lasting change must go into the
// fields or mixers here. The bloom's colour and the vignette's centre and sharpness have no mixer
// and are copied as they are.
void RenderGlobals::PushPostEffects()
{
    PostEffectsController* effects = mainCameraPFXController.Get();
    if (!effects)
        return;
    effects->distortionScale = distortionMixer.Evaluate(distortionIntensity);
    effects->intensity = bloomMixer.Evaluate(bloomIntensity);
    effects->bloomColor = bloomColor;
    effects->darkness = vignetteMixer.Evaluate(vignetteDarkness);
    effects->center = vignetteCenter;
    effects->contrast = vignetteContrastMixer.Evaluate(vignetteContrast);
    effects->contrastCoeff = {vignetteContrastRMixer.Evaluate(vignetteContrastR),
                              vignetteContrastGMixer.Evaluate(vignetteContrastG),
                              vignetteContrastBMixer.Evaluate(vignetteContrastB)};
    effects->sharpness = vignetteSharpness;
}

// A value of 1.5 counts as 1. The keyword changes at once, but the intensity follows in the next
// PushPlainValues.
void RenderGlobals::SetGridMix(float value)
{
    gridMix = Clamp01(value);
    ShaderGlobals::Instance().keywords.Set("SHOW_GRID", gridMix > 0);
}

// ResetAllOverrideMixers and RampDownAllOverrides reach only the mixers listed here, so a new
// mixer must be added and the array's size raised in both places.
std::array<OverrideMixer*, 9> RenderGlobals::Mixers()
{
    return {&globalVertexLightMixer, &uiVertexLightMixer,    &vignetteMixer,          &bloomMixer,
            &distortionMixer,        &vignetteContrastMixer, &vignetteContrastRMixer, &vignetteContrastGMixer,
            &vignetteContrastBMixer};
}

void RenderGlobals::ResetAllOverrideMixers()
{
    for (OverrideMixer* mixer : Mixers())
        mixer->ClearOverrideMixes();
}

void RenderGlobals::RampDownAllOverrides(float seconds)
{
    for (OverrideMixer* mixer : Mixers())
        mixer->RampDown(seconds);
}

// Null is ignored and doesn't clear the controller that is already known.
void RenderGlobals::RegisterPostEffectsController(PostEffectsController* controller)
{
    if (controller)
        mainCameraPFXController = controller;
}

void RenderGlobals::SetupPointLight(EnvironmentPointLightController& light)
{
    AddPointLight(light, environmentPointLights, NUM_ENVIRONMENT_POINT_LIGHTS, PointLightBucket::ENVIRONMENT);
}

void RenderGlobals::SetupPointLight(CharacterPointLightController& light)
{
    AddPointLight(light, characterPointLights, NUM_CHARACTER_POINT_LIGHTS, PointLightBucket::CHARACTER);
}

// Adds the light at the end, which keeps the list ordered by age. A light that is already in the
// list keeps its place and doesn't become younger.
void RenderGlobals::AddPointLight(PointLightController& light, PointLights& lights, size_t most,
                                  PointLightBucket bucket)
{
    // Destroyed lights go first, so that they take up no slot and each handle below can be
    // dereferenced.
    std::erase_if(lights, [](const auto& other) { return !other; });
    if (std::ranges::count(lights, Handle(&light)) > 0)
        return;
    if (lights.size() >= most) {
        // An environment light replaces the oldest. A character light replaces the oldest without
        // the priority tag: if the list is A (tagged), B, C, D, E, then B goes. If all five are
        // tagged, the search finds nothing and the oldest, A, goes after all.
        const auto evicted = std::ranges::find_if(lights, [&](const auto& other) {
            return bucket == PointLightBucket::ENVIRONMENT || other.Get()->Object().tag != PRIORITY_LIGHT_TAG;
        });
        // Passes the light itself and not its handle in the list, because erasing moves the
        // handles.
        RemovePointLight(*(evicted != lights.end() ? *evicted : lights.front()).Get());
    }
    lights.emplace_back(&light);
    light.lightBucket = bucket;
    light.hasBeenSetup = true;
}

void RenderGlobals::RemovePointLight(PointLightController& light)
{
    // Searches both lists, so the caller needn't know the bucket. The sum makes sure that both
    // erasures run, which || would not. A light in neither list is left unchanged.
    if (std::erase(environmentPointLights, Handle(&light)) + std::erase(characterPointLights, Handle(&light)) > 0)
        light.lightBucket = PointLightBucket::NONE;
}

// Built at the first call and then kept, so shaders that can't be found at that moment stay out of
// the groups for good.
const RenderGlobals::ShaderDictionary& RenderGlobals::GetShaderDictionary()
{
    const auto find = [](std::string_view folder, std::initializer_list<std::string_view> names) {
        std::vector<Shader*> shaders;
        for (const std::string_view name : names)
            if (Shader* shader = Shader::Find(fmt::format("{}/{}", folder, name)))
                shaders.push_back(shader);
        return shaders;
    };
    static const ShaderDictionary dictionary{
        {"Character",
         find("Tzor/Character", {"Character Glass", "Character Ultimate", "Character Ultimate Transparent MasterAlpha",
                                 "Character Ultimate Transparent"})},
        {"Environment",
         find("Tzor/Environment", {"Environment No Lightmap", "Environment Playfield", "Environment Sway",
                                   "Environment Ultimate", "Environment Ultimate Transparent", "UnlitMobile",
                                   "Environment Water", "Environment Water Transparent"})},
        {"PostEffects", find("Tzor", {"Tzor_PostEffectsBg"})},
    };
    return dictionary;
}

// Started in OnStart, when there may be no active profile yet. Looks again at the end of each
// frame, and goes straight on if the profile is already there.
Routine RenderGlobals::ReplaceWaterOnceThereIsAProfile()
{
    while (!RenderProfileManager::GetActiveProfile())
        co_await EndOfFrame();
    CheckReplaceWaterShaderForLowEnd(RenderProfileManager::GetActiveProfile());
}

void RenderGlobals::CheckReplaceWaterShaderForLowEnd(const RenderProfile* profile)
{
    const SceneObject* level = World::Instance().Find("LevelContainer");
    // Only a profile with reflections and without generalLowest keeps the full water. A profile
    // with both still gets the cheap material.
    if (!profile || (profile->enviroReflections && !profile->generalLowest) || !level || !lowEndWaterMaterial)
        return;
    for (MeshRenderer* renderer : level->GetAllBelow<MeshRenderer>())
        for (AssetRef<Material>& material : renderer->materials)
            if (material && material.Get()->GetShader().Name() == WATER_SHADER_NAME)
                material = lowEndWaterMaterial;
}
