#include "ui/framework/loading/LoadingScreenManager.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/loading/LoadingScreenController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace {

const Engine::ComponentClasses<LoadingScreenManager> loadingManagerClass;

} // namespace

void LoadingScreenManager::FadeIn(int count, Callback callback, bool forceFlashOverlay, std::string_view picture)
{
    totalCount = count;
    currentCount = 0;

    // One that is still up would never be taken away, so it goes once the new one covers it.
    const auto covered = [callback = std::move(callback), older = window] {
        if (older)
            older.Get()->Close();
        if (callback)
            callback();
    };
    window = Krel::UI::WindowsManager::Open<UI::LoadingScreenController>("Krel/0.0_Global/LoadingScreen",
                                                                         Krel::UI::UILayer::LOADING);
    if (!window)
        return covered();
    window.Get()->Init(fmt::format("ui_bundle/krel/loading/loadimages/{}.png", picture.empty() ? VEKT_LOGO : picture),
                       covered, forceFlashOverlay);
}

bool LoadingScreenManager::IsOpen() const
{
    return window && !window.Get()->IsClosing();
}

void LoadingScreenManager::Progress()
{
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
    const Engine::Operation answer;
    if (IsOpen())
        (window.Get()->*request)([answer] { answer.Finish(); });
    StartRoutine(AwaitAnswer(answer, std::move(callback)));
}

Engine::Routine LoadingScreenManager::AwaitAnswer(Engine::Operation answer, Callback callback)
{
    const Engine::Handle asked = IsOpen() ? window : nullptr;
    while (asked && !answer.IsFinished())
        co_await Engine::NextFrame();
    if (callback)
        callback();
}
