/*
 * Gives each load a window of its own and uses that window's handle to tell whether the load is
 * still the current one. FadeIn sets the older window aside and opens the next; OnCovered closes
 * the old ones when the new one covers the screen. Requests to uncover go through Ask, which waits
 * for the window's answer but also ends if the window disappears, so the caller isn't left
 * waiting.
 */
#include "ui/framework/loading/LoadingScreenManager.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "model/match/KrelData.h"
#include "modes/GameModeManager.h"
#include "ui/framework/loading/LoadingScreenController.h"
#include "ui/framework/windows/WindowsManager.h"

using Tzor::Client::Model::KrelData;
using Tzor::Trevane::GameModeManager;

namespace {

const Engine::ComponentClasses<LoadingScreenManager> loadingManagerClass;

} // namespace

void LoadingScreenManager::FadeIn(int count, Callback callback, bool forceFlashOverlay, std::string_view picture)
{
    totalCount = count;
    currentCount = 0;
    isUp = false;
    // The previous window stays open for now, so that the screen isn't bare while the new one
    // fades in.
    if (window)
        coveredWindows.push_back(window);
    window = Krel::UI::WindowsManager::Open<UI::LoadingScreenController>("Krel/0.0_Global/LoadingScreen",
                                                                         Krel::UI::UILayer::LOADING);
    const auto covered = [this, opened = window, callback = std::move(callback)] {
        // A later FadeIn has replaced the window, so this load's callback is dropped and isUp
        // stays false for the new one.
        if (opened != window)
            return;
        OnCovered();
        if (callback)
            callback();
    };
    // If no window could be opened, both handles are null and match, so the load goes on without a
    // screen.
    if (!window)
        return covered();
    window.Get()->Init(fmt::format("ui_bundle/krel/loading/loadimages/{}.png", picture.empty() ? VEKT_LOGO : picture),
                       covered, forceFlashOverlay);
}

// Closes the screens of earlier loads, since nothing else does. They had to stay until the new one covers everything.
void LoadingScreenManager::OnCovered()
{
    isUp = true;
    // The list is emptied before the first window closes, so the loop doesn't depend on what
    // closing one sets off.
    for (const auto& earlier : std::exchange(coveredWindows, {}))
        if (earlier)
            earlier.Get()->Close();
}

void LoadingScreenManager::LoadBattle(std::shared_ptr<KrelData> record, std::string_view picture,
                                      bool forceFlashOverlay)
{
    FadeIn(
        BATTLE_STEPS,
        [record = std::move(record)] {
            // The mode switches only under a covered screen. The lambda keeps the record alive
            // until then.
            GameModeManager::Instance().SetMode(GameModeManager::GameModeType::KrelMode, record, {}, true);
        },
        forceFlashOverlay, picture);
}

bool LoadingScreenManager::IsOpen() const
{
    return window && !window.Get()->IsClosing();
}

void LoadingScreenManager::Progress()
{
    // Extra steps leave the bar full instead of overshooting. Three steps of 12 give 0.25.
    currentCount = std::min(currentCount + 1, totalCount);
    if (totalCount > 0)
        UpdateProgress(static_cast<float>(currentCount) / static_cast<float>(totalCount));
}

void LoadingScreenManager::UpdateProgress(float share)
{
    if (IsOpen() && totalCount > 0)
        window.Get()->RefreshProgress(share);
}

void LoadingScreenManager::KillOverlay(Callback callback)
{
    Ask(&UI::LoadingScreenController::KillOverlay, std::move(callback));
}

void LoadingScreenManager::FadeOut(Callback callback)
{
    Ask(&UI::LoadingScreenController::Kill, std::move(callback));
}

void LoadingScreenManager::Ask(void (UI::LoadingScreenController::*request)(Callback), Callback callback)
{
    const Engine::Awaited<> answer;
    // While the window is still appearing, a request can only come from the earlier load. It isn't
    // passed on, since it would take away the new load's screen.
    const Engine::Handle asked = isUp && IsOpen() ? window : nullptr;
    if (asked)
        (asked.Get()->*request)(answer);
    StartRoutine(AwaitAnswer(asked, answer, std::move(callback)));
}

Engine::Routine LoadingScreenManager::AwaitAnswer(Engine::Handle<UI::LoadingScreenController> asked,
                                                  Engine::Awaited<> answer, Callback callback)
{
    // The handle turns empty when the window is gone. That also covers a FadeOut that stops a
    // running KillOverlay: the first answer never comes, and its caller hears back once the window
    // has closed.
    while (asked && !answer.IsThere())
        co_await Engine::NextFrame();
    if (callback)
        callback();
}
