#pragma once
// Owns the values that all shaders of a scene use: lights, shadows, fog, team colours, the grid, and the values of the
// post effects. Game code and effects write its fields and its mixers' channels; after the frame's updates it passes
// everything to the shaders.
//
// A scene without a RenderGlobals is dark, because each RenderGlobals sets the shaders' lights to black when it is
// destroyed. The piece `render_globals` has the glade's light. Callers check RenderGlobals::Existing().

#include "engine/scene/Codecs.h"
#include "engine/scene/Singleton.h"
#include "graphics/cameras/Camera.h"
#include "graphics/materials/Material.h"
#include "render/lights/DirectionalLightController.h"
#include "render/lights/PointLightController.h"
#include "render/post/SceneOverrideMixers.h"

class PostEffectsController;
struct RenderProfile;

class RenderGlobals : public Engine::Singleton<RenderGlobals>
{
public:
    // The channels of every mixer. Later ones are blended over earlier ones.
    enum OverrideChannel
    {
        MOVE,
        HIT,
        AILMENT,
        NUM_CHANNELS,
    };
    using ShaderDictionary = std::map<std::string, std::vector<Engine::Shader*>, std::less<>>;

    static constexpr int NumTeams = 2;
    static constexpr size_t NUM_ENVIRONMENT_POINT_LIGHTS = 3;
    static constexpr size_t NUM_CHARACTER_POINT_LIGHTS = 5;
    // Among the point lights for characters, those with this tag are replaced last.
    static constexpr std::string_view PRIORITY_LIGHT_TAG = "Point Light Priority";
    static constexpr std::string_view FLARE_MARKER = "Flare"; // in the name of the camera that draws LensFlares
    static constexpr float BottomCullPercentage = 0.176f;     // the share of the screen's height that the HUD covers

    float lmLightMultiply = 2.5f;
    float lmAmbientLevel = 0.25f;
    float shimmerBias = 0.99f;
    float shimmerPower = 2;
    float shimmerSpeed = 2.3f;
    float shimmerPosOffset = 0.25f;
    float characterOutlineThickness = 0.25f;
    Engine::Color characterOutlineColor{0.4f, 0.4f, 0.4f, 1};
    float cheapFresnelIntensity = 1; // the strength of the rim light
    float cheapFresnelPower = 2;
    Engine::Color cheapFresnelColor;

    // How the colours of the friendly team (x) and the enemy team (y) are shifted. The hue is in degrees.
    glm::vec4 teamHue{0};
    glm::vec4 teamSaturation{1};
    glm::vec4 teamValue{1};

    float dropShadowDirectionRad = 0; // radians from +x towards +z
    float dropShadowLength = 3;       // in tenths of the radius of a unit's GroundDisc
    glm::vec4 dropShadowParameters{0};
    Engine::Color dropShadowColor = Engine::Color::Black();
    Engine::Handle<Engine::SceneObject> shadowPlane; // where shadows fall; none: the plane y = 0
    glm::vec4 shadowParameters{0.6f, 0, 0, 0};       // x: the darkness; y: the height above the plane
    float lightProbesMultiplier = 1;
    Engine::Color particleTint;
    Engine::Color fogColor{0.5f, 0.5f, 0.5f, 1};
    glm::vec4 fogParameters{10, 100, 100, 0};        // x, y: the distances where fog begins and is full; z: its height
    glm::vec4 duskArea{1000, 2000, 1000, 2000};      // dusk grows from |x| = .x to .y, and from |z| = .z to .w
    Engine::AssetRef<Engine::Texture> reflectionMap; // a cube map
    Engine::AssetRef<Engine::Material> lowEndWaterMaterial;
    Engine::AssetRef<Engine::Texture> gridTex;
    float gridMaxIntensity = 0.33f;
    glm::vec2 gridOffset{16, 9};

    // A grey light changes nothing. The multiplier scales a colour's distance from grey.
    Engine::Color globalVertexLightColor{0.5f, 0.5f, 0.5f, 1};
    float globalVertexLightMul = 0;
    Engine::Color uiVertexLightColor{0.5f, 0.5f, 0.5f, 1};
    float uiVertexLightMul = 0;
    Engine::Color skyboxVertexLightColor{0.5f, 0.5f, 0.5f, 1};
    float skyboxVertexLightMul = 0;

    float vignetteDarkness = 20.1f;
    float vignetteSharpness = 32;
    glm::vec2 vignetteCenter{0.5f, 0.5f};
    float vignetteContrast = 0;
    float vignetteContrastR = 0.5f;
    float vignetteContrastG = 0.5f;
    float vignetteContrastB = 0.5f;
    float bloomIntensity = 0.28f;
    Engine::Color bloomColor;
    float distortionIntensity = 50;

    VertexLightMixer globalVertexLightMixer{"GlobalVertexLightMixer", NUM_CHANNELS};
    VertexLightMixer uiVertexLightMixer{"UIVertexLightMixer", NUM_CHANNELS};
    PostEffectsMixer vignetteMixer{"VignetteMixer", NUM_CHANNELS};
    PostEffectsMixer bloomMixer{"BloomMixer", NUM_CHANNELS};
    PostEffectsMixer distortionMixer{"DistortionMixer", NUM_CHANNELS};
    PostEffectsMixer vignetteContrastMixer{"VignetteContrastMixer", NUM_CHANNELS};
    PostEffectsMixer vignetteContrastRMixer{"VignetteContrastRMixer", NUM_CHANNELS};
    PostEffectsMixer vignetteContrastGMixer{"VignetteContrastGMixer", NUM_CHANNELS};
    PostEffectsMixer vignetteContrastBMixer{"VignetteContrastBMixer", NUM_CHANNELS};

    // The lights are children with these names, which are made if the scene lacks them: "Environment Light", "Character
    // Light 1", "Character Light 2", "Particle Light", "UI Light" and "Shadow Light".
    Engine::Handle<DirectionalLightController> environmentDirectionalLight, characterDirectionalLight1,
        characterDirectionalLight2, particleDirectionalLight, uiDirectionalLight, shadowDirectionalLight;

    Engine::Handle<Engine::SceneObject> skyboxObject;

    // How strongly the grid for placing cards is shown, from 0 to 1.
    float GridMix() const { return gridMix; }
    void SetGridMix(float value);

    void ResetAllOverrideMixers();
    void RampDownAllOverrides(float seconds); // in real time; the overrides stay off for the rest of the scene
    void RegisterPostEffectsController(PostEffectsController* controller);

    // Gives the light a slot. If all are taken, it gets that of the oldest light.
    void SetupPointLight(EnvironmentPointLightController& light);
    void SetupPointLight(CharacterPointLightController& light);
    void RemovePointLight(PointLightController& light);

    static const ShaderDictionary& GetShaderDictionary(); // in groups: "Character", "Environment", "PostEffects"
    void CheckReplaceWaterShaderForLowEnd(const RenderProfile* profile);

    // The camera that draws the scene. Null if there is none.
    static Engine::Camera* FindMainCamera();
    template <class T> static T* FindMainCameraComponent()
    {
        Engine::Camera* main = Engine::Camera::Main();
        T* found = main ? main->Object().Get<T>() : nullptr;
        Engine::Camera* named = found ? nullptr : FindCameraNamed("SuperCam");
        return named ? named->Object().Get<T>() : found;
    }

    // To be called when the battle's HUD appears or disappears. While the HUD is up, the part of the scene behind it
    // isn't drawn, nor is the fog. If the battle's camera is fixed, the sky isn't drawn either.
    static void HudIsUp(bool up);
    static void PauseHudOptimizations(bool pause);
    void SetupHudOptimizations();
    void RemoveHudOptimizations();
    void CullBottomPercentOfScreen(float percent, bool cameraIsFixed);

    // Lets the camera draw only this part of the screen, as it would look in the whole picture.
    static void SetScissorRectForCamera(Engine::Rect rect, Engine::Camera* camera);
    static void RemoveScissorRectForCamera(Engine::Camera* camera);

    void EnableLowPerformanceWarning();
    void DisableLowPerformanceWarning();

    template <class F> static void Fields(F& f)
    {
        f("lmLightMultiply", &RenderGlobals::lmLightMultiply);
        f("lmAmbientLevel", &RenderGlobals::lmAmbientLevel);
        f("shimmerBias", &RenderGlobals::shimmerBias);
        f("shimmerPower", &RenderGlobals::shimmerPower);
        f("shimmerSpeed", &RenderGlobals::shimmerSpeed);
        f("shimmerPosOffset", &RenderGlobals::shimmerPosOffset);
        f("characterOutlineThickness", &RenderGlobals::characterOutlineThickness);
        f("characterOutlineColor", &RenderGlobals::characterOutlineColor);
        f("cheapFresnelIntensity", &RenderGlobals::cheapFresnelIntensity);
        f("cheapFresnelPower", &RenderGlobals::cheapFresnelPower);
        f("cheapFresnelColor", &RenderGlobals::cheapFresnelColor);
        f("teamHue", &RenderGlobals::teamHue);
        f("teamSaturation", &RenderGlobals::teamSaturation);
        f("teamValue", &RenderGlobals::teamValue);
        f("dropShadowDirectionRad", &RenderGlobals::dropShadowDirectionRad);
        f("dropShadowLength", &RenderGlobals::dropShadowLength);
        f("dropShadowParameters", &RenderGlobals::dropShadowParameters);
        f("dropShadowColor", &RenderGlobals::dropShadowColor);
        f("shadowPlane", &RenderGlobals::shadowPlane);
        f("shadowParameters", &RenderGlobals::shadowParameters);
        f("lightProbesMultiplier", &RenderGlobals::lightProbesMultiplier);
        f("particleTint", &RenderGlobals::particleTint);
        f("fogColor", &RenderGlobals::fogColor);
        f("fogParameters", &RenderGlobals::fogParameters);
        f("duskArea", &RenderGlobals::duskArea);
        f("reflectionMap", &RenderGlobals::reflectionMap);
        f("lowEndWaterMaterial", &RenderGlobals::lowEndWaterMaterial);
        f("gridTex", &RenderGlobals::gridTex);
        f("gridMaxIntensity", &RenderGlobals::gridMaxIntensity);
        f("gridOffset", &RenderGlobals::gridOffset);
        f("globalVertexLightColor", &RenderGlobals::globalVertexLightColor);
        f("globalVertexLightMul", &RenderGlobals::globalVertexLightMul);
        f("uiVertexLightColor", &RenderGlobals::uiVertexLightColor);
        f("uiVertexLightMul", &RenderGlobals::uiVertexLightMul);
        f("skyboxVertexLightColor", &RenderGlobals::skyboxVertexLightColor);
        f("skyboxVertexLightMul", &RenderGlobals::skyboxVertexLightMul);
        f("vignetteDarkness", &RenderGlobals::vignetteDarkness);
        f("vignetteSharpness", &RenderGlobals::vignetteSharpness);
        f("vignetteCenter", &RenderGlobals::vignetteCenter);
        f("vignetteContrast", &RenderGlobals::vignetteContrast);
        f("vignetteContrastR", &RenderGlobals::vignetteContrastR);
        f("vignetteContrastG", &RenderGlobals::vignetteContrastG);
        f("vignetteContrastB", &RenderGlobals::vignetteContrastB);
        f("bloomIntensity", &RenderGlobals::bloomIntensity);
        f("bloomColor", &RenderGlobals::bloomColor);
        f("distortionIntensity", &RenderGlobals::distortionIntensity);
        f("skyboxObject", &RenderGlobals::skyboxObject);
    }

private:
    using PointLights = std::vector<Engine::Handle<PointLightController>>; // the oldest first

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

    Engine::Routine ReplaceWaterOnceThereIsAProfile();
    std::array<OverrideMixer*, 9> Mixers();
    void AddPointLight(PointLightController& light, PointLights& lights, size_t most, PointLightBucket bucket);
    void PushPlainValues();
    void PushComputedValues();
    void PushPointLights();
    void PushPostEffects();

    static Engine::Camera* FindCameraNamed(std::string_view part);
    void PointFlaresAtWholeView();
    void RefreshScissor();

    static inline bool isHudUp = false;

    float gridMix = 0;
    PointLights environmentPointLights;
    PointLights characterPointLights;
    Engine::Handle<PostEffectsController> mainCameraPFXController;
    Engine::Handle<Engine::Camera> mainCamera;
    Engine::Handle<Engine::Camera> flareCamera;
    std::optional<Engine::Rect> scissorRect;
    glm::vec4 scissoredLens{0}; // the field of view, the aspect and the clip planes when scissorRect was set
};
