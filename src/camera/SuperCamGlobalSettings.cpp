/*
 * Sorts the camera's picture into one of three screen shapes and looks up the settings for that
 * shape; the first entry with a matching ratio wins.
 */
#include "camera/SuperCamGlobalSettings.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/cameras/Camera.h"

static const Engine::ComponentClasses<SuperCamGlobalSettings> globalSettingsClass;

SuperCamGlobalSettings::ScreenRatio SuperCamGlobalSettings::GetRatio() const
{
    const auto* camera = Object().GetBelow<Engine::Camera>(Engine::Search::ALL);
    if (!camera) {
        Engine::LogError("Could not find super camera for screen ratio!");
        return ScreenRatio::RATIO_4_3;
    }
    const float aspect = camera->Aspect();
    // The higher limit is tested first, so 1920 by 1080 (1.78) gives RATIO_16_9, 1.6 gives
    // RATIO_3_2 and 1.33 falls through to RATIO_4_3.
    return aspect >= 1.7f ? ScreenRatio::RATIO_16_9 : aspect >= 1.5f ? ScreenRatio::RATIO_3_2 : ScreenRatio::RATIO_4_3;
}

const SuperCamGlobalSettings::CamSettings* SuperCamGlobalSettings::GetActiveSettings() const
{
    const ScreenRatio ratio = GetRatio();
    if (const auto found = std::ranges::find(settings, ratio, &CamSettings::ratio); found != settings.end())
        return &*found;
    Engine::LogError("Could not find super cam global settings for: {}",
                     EnumNames(ratio)[static_cast<size_t>(ratio)].name);
    return nullptr;
}
