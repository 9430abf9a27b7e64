#pragma once
// Lowers the screen's resolution to the width in the render profile, once the title screen fades out. Start-up adds it
// to the persistent object, after the RenderProfileManager. A change takes effect in the next frame, never goes above
// the screen's native size, and holds when the window is resized.

#include "engine/scene/Singleton.h"

#include <glm/vec2.hpp>

#include <optional>

class ResolutionManager : public Engine::Singleton<ResolutionManager>
{
public:
    bool safeToChangeResolution = false; // set when the title screen fades out, or after 10 seconds

    bool IsSetupComplete() const { return setupComplete; }

    void CapResolution(float width); // keeps the aspect; with 0 nothing happens
    void OriginalResolution();
    void ChangeResolution(int width, int height) { desired = {width, height}; } // for games that let players choose it
    void ForceSafeToChangeResolution() { safeToChangeResolution = true; }

private:
    void OnCreate() override;
    void OnUpdate() override;
    Engine::Routine ApplyFirstCap();

    std::optional<glm::ivec2> desired;
    bool setupComplete = false;
};

// The display as it was at the first call of Get. On a desktop, unknown values are 0.
struct HardwareScreenMetrics
{
    int heightPixels = 0;
    int widthPixels = 0;
    int densityDPI = 0;
    float xdpi = 0;
    float ydpi = 0;
    float density = 0;
    float scaledDensity = 0;

    static const HardwareScreenMetrics& Get();
};
