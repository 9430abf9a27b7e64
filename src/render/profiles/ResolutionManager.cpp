/*
 * Keeps the wanted resolution in `desired` until the next update hands it to the screen. The first
 * cap waits for a profile and for permission to change the resolution.
 */
#include "render/profiles/ResolutionManager.h"

#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "render/profiles/RenderProfileManager.h"

using namespace Engine;

static const ComponentClasses<ResolutionManager> resolutionClasses;

void ResolutionManager::OnCreate()
{
    constexpr double SECONDS_UNTIL_SAFE = 10;
    BecomeInstance();
    // ApplyFirstCap needs a profile, so the manager that provides it must exist.
    Object().GetOrAdd<RenderProfileManager>();
    StartRoutine(ApplyFirstCap());
    CallAfter(SECONDS_UNTIL_SAFE, &ResolutionManager::ForceSafeToChangeResolution);
}

Routine ResolutionManager::ApplyFirstCap()
{
    while (!RenderProfileManager::GetActiveProfile() || !safeToChangeResolution)
        co_await EndOfFrame();
    CapResolution(static_cast<float>(RenderProfileManager::GetActiveProfile()->ScreenWidth()));
    setupComplete = true;
}

void ResolutionManager::CapResolution(float width)
{
    // A fraction is rounded up, so 1279.2 becomes 1280. The height of 0 stands for one that
    // follows from the width.
    if (width > 0)
        desired = glm::ivec2(std::ceil(width), 0);
}

void ResolutionManager::OriginalResolution()
{
    desired = glm::ivec2(0);
}

void ResolutionManager::OnUpdate()
{
    // The exchange empties `desired`, so a request is applied once. Of several in one frame the
    // last wins.
    if (const auto size = std::exchange(desired, std::nullopt))
        Screen::SetResolution(*size);
}

const HardwareScreenMetrics& HardwareScreenMetrics::Get()
{
    static const HardwareScreenMetrics metrics{.heightPixels = Screen::NativeSize().y,
                                               .widthPixels = Screen::NativeSize().x,
                                               .xdpi = Screen::dpi,
                                               .ydpi = Screen::dpi};
    return metrics;
}
