#pragma once
// Shows the loading screen on the way into a battle and back to the menu, and counts the steps that are done:
//
//     LoadingScreenManager::Instance().LoadBattle(record);
//     LoadingScreenManager::Instance().Progress(); // after each step
//
// If two loads overlap, the later one ends the earlier one, which then can't close the new screen. Start-up adds the
// manager for the whole run. Callbacks may be empty.

#include "engine/scene/Singleton.h"
#include "engine/time/Awaited.h"

#include <functional>

namespace Tzor::Client::Model {
struct KrelData;
}

namespace UI {
class LoadingScreenController;
}

class LoadingScreenManager : public Engine::Singleton<LoadingScreenManager>
{
public:
    using Callback = std::function<void()>;

    // Pictures in "ui_bundle/krel/loading/loadimages/".
    static constexpr char VEKT_LOGO[] = "loading_logo";
    static constexpr char SCIENTIST_TOASTER[] = "loading_scientist";     // on the way back to the menu
    static constexpr char SCIENTIST_TV[] = "loading_scientist_spectate"; // before a battle that the player watches

    static constexpr int BATTLE_STEPS = 12;
    static constexpr int MENU_STEPS = 5;

    // Calls back once the screen is covered; not at all if the window is closed before that, as after a lost
    // connection, or if another load begins.
    void FadeIn(int count, Callback callback, bool forceFlashOverlay = false, std::string_view picture = {});

    // Covers the screen and switches to the battle, even if something else is loading.
    void LoadBattle(std::shared_ptr<Tzor::Client::Model::KrelData> record, std::string_view picture = {},
                    bool forceFlashOverlay = false);

    void Progress();
    void UpdateProgress(float share);

    // The loaded mode calls these to uncover the screen. They call back at once if there is no loading screen, or if
    // the screen of a later load is about to cover this one.
    void KillOverlay(Callback callback);
    void FadeOut(Callback callback = {});

    bool IsOpen() const;

private:
    // Sends a request to the window, and calls back when the window has answered or is gone.
    void Ask(void (UI::LoadingScreenController::*request)(Callback), Callback callback);
    static Engine::Routine AwaitAnswer(Engine::Handle<UI::LoadingScreenController> asked, Engine::Awaited<> answer,
                                       Callback callback);
    void OnCovered();

    Engine::Handle<UI::LoadingScreenController> window;
    std::vector<Engine::Handle<UI::LoadingScreenController>> coveredWindows; // of earlier loads, until `window` is up
    bool isUp = false;                                                       // the window covers the screen
    int totalCount = 0;
    int currentCount = 0;
};
