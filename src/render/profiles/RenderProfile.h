#pragma once
// A graphics quality: the server's record, the presets, and the steps that put one into effect. A plain value;
// RenderProfileManager holds the active one.

#include "model/player/RenderProfile.h"

#include <map>
#include <vector>

namespace Engine {
class Camera;
class Shader;
} // namespace Engine

// The first six presets have the numbers of the quality levels that players can choose.
enum class RenderPreset
{
    LOWEST,
    LOW,
    MEDIUM,
    HIGH,
    HIGHEST,
    ULTRA,
    UNSUPPORTED,
};

struct RenderProfile : Tzor::Client::Model::RenderProfile
{
    using ShaderTable = std::map<std::string, std::vector<Engine::Shader*>, std::less<>>;

    static constexpr int SHADER_LOD_LOWEST = 100;
    static constexpr int SHADER_LOD_REGULAR = 200;
    static constexpr int SHADER_LOD_SHADOWS = 400;
    static constexpr int SHADER_LOD_OUTLINE = 800;

    bool fxPointLights = true; // set by SetupShaders

    static RenderProfile Preset(RenderPreset preset);
    static RenderProfile BestGuess(); // chosen by the device's memory and graphics

    // `screenWidth` (in pixels) and `generalFpsTarget` as numbers; 0 if the text isn't a number.
    int ScreenWidth() const;
    int GeneralFpsTarget() const;

    int CurrentShaderLOD() const;

    void SetupShaders(const ShaderTable* shaders = nullptr);
    void SetupEveryCamera() const; // changes only cameras with post effects
    void SetupCamera(Engine::Camera& camera) const;
    void SetupScene() const;
    void SetupVsync() const; // only tells PerformanceStats which frame rate to expect
    void SetQualityLevel() const { SetQualityLevelByName(systemQuality); }
    static void SetQualityLevelByName(std::string_view name);
    static void SetShaderKeyword(std::string_view keyword, bool on);

    // The name of the object below a camera that holds its flares. Once switched off, the object stays off until its
    // scene is loaded again.
    static constexpr std::string_view FLARE_SETUP_NAME = "FlareSetup";
};
