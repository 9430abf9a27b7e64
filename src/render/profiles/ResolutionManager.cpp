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

// The native size is read each time, since a window can be resized.
void ResolutionManager::CapResolution(float width)
{
    const glm::dvec2 native = Screen::NativeSize();
    if (width > 0 && std::ceil(width) < native.y)
        desired = glm::ceil(glm::dvec2(width, width * native.y / native.x));
}

void ResolutionManager::OriginalResolution()
{
    desired = Screen::NativeSize();
}

void ResolutionManager::OnUpdate()
{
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
