#pragma once
// Covers the way into a battle and back to the menu, and counts its steps:
//
//     LoadingScreenManager::Instance().FadeIn(12, [record] { modes.SetMode(GameModeType::KrelMode, record); });
//     LoadingScreenManager::Instance().Progress();      // whoever has loaded something
//
// Start-up adds it for the whole run. Callbacks may be empty.

#include "engine/scene/Singleton.h"

#include <functional>

namespace UI {
class LoadingScreenController;
}

class LoadingScreenManager : public Engine::Singleton<LoadingScreenManager>
{
public:
    using Callback = std::function<void()>;

    // Pictures in "ui_bundle/krel/loading/loadimages/".
    static constexpr char VEKT_LOGO[] = "loading_logo";
    static constexpr char SCIENTIST_TOASTER[] = "loading_scientist";     // back to the menu
    static constexpr char SCIENTIST_TV[] = "loading_scientist_spectate"; // watching a battle

    static constexpr int BATTLE_STEPS = 12;
    static constexpr int MENU_STEPS = 5;

    // Calls back once the screen is covered; not at all if the window is closed before that, as a lost connection does.
    void FadeIn(int count, Callback callback, bool forceFlashOverlay = false, std::string_view picture = {});

    void Progress();
    void UpdateProgress(float share);

    // These call back at once if no loading screen is up.
    void KillOverlay(Callback callback);
    void FadeOut(Callback callback = {});

    bool IsOpen() const;

private:
    // Calls back when the window has answered, or is gone.
    void Ask(void (UI::LoadingScreenController::*request)(Callback), Callback callback);
    Engine::Routine AwaitAnswer(Engine::Operation answer, Callback callback);

    Engine::Handle<UI::LoadingScreenController> window;
    int totalCount = 0;
    int currentCount = 0;
};
