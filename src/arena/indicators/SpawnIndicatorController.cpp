/*
 * Puts a timer on the battle canvas above a point of the arena and runs it in a routine that
 * empties the image, plays a flash and destroys the object. The routine follows both the frame
 * time and the battle's tick count, so it needs no call from outside to end.
 */
#include "arena/indicators/SpawnIndicatorController.h"

#include "animation/AnimatorExtension.h"
#include "arena/KrelTickManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel {

static const Engine::ComponentClasses<SpawnIndicatorController> spawnIndicatorClass;

void SpawnIndicatorController::ShowAt(std::string_view path, const glm::vec3& point, float seconds, bool isOpponent)
{
    auto* timer = UIPrefabsManager::Load<SpawnIndicatorController>(path);
    if (!timer)
        return;
    UI::WindowsManager::AddToCanvas(timer->Object(), UI::UILayer::BATTLE);
    Engine::RectTransform::Of(timer->Object()).SetAnchoredPosition(UI::WindowsManager::SuperCamToUIRect(point));
    timer->ShowSpawn(seconds, ::UI::UIColorsHelper::SideColors(!isOpponent).imageColor);
}

void SpawnIndicatorController::ShowSpawn(float seconds, const Engine::Color& color)
{
    if (radial)
        radial.Get()->SetColor(color);
    // A second call replaces the running countdown; otherwise two routines would write to the same
    // image and the earlier one would destroy it too soon.
    StopRoutines();
    StartRoutine(Drain(seconds));
}

// Drains the timer in every frame, not only in every tick, so that it looks smooth. When the battle runs faster to
// catch up, so does the timer.
Engine::Routine SpawnIndicatorController::Drain(float seconds)
{
    const auto battleTime = [] {
        const KrelTickManager* ticks = KrelTickManager::Existing();
        return ticks ? static_cast<float>(ticks->TotalTicks()) * KrelTickManager::TICK_SECONDS : 0;
    };
    const float end = battleTime() + seconds;
    for (float left = seconds; left > 0;) {
        // The smaller value wins, so the timer never refills. With 1.5 s left and a frame of 0.02
        // s, it goes to 1.48; if the ticks leave only 1.2 s, it jumps to 1.2. Without a tick
        // manager, the frame time alone drains it. A duration of 0 skips the loop, and with it the
        // division.
        left = std::min(left - static_cast<float>(Engine::Clock::Instance().FrameTime()), end - battleTime());
        if (radial)
            radial.Get()->SetFillAmount(left / seconds);
        co_await Engine::NextFrame();
    }
    co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(anim, "UnitTimerFlash");
    Object().Destroy();
}

} // namespace Krel
