#pragma once
// The window that shows start-up's progress, "Krel/0.0_Global/TitleScreen". The title mode opens it. It stays above the
// next mode until that has loaded and fades it out. The code that loads something advances the counters.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "engine/scene/Singleton.h"
#include "ui/framework/windows/WindowController.h"

namespace UI {

class TitleScreenController : public Engine::Singleton<TitleScreenController, Krel::UI::WindowController>
{
public:
    enum class ProgressBarMode
    {
        DOWNLOADING,
        LOADING,
    };

    // With autoLogin, the listeners are called whenever the title has faded in.
    static inline bool autoLogin = false;
    static inline Engine::Listeners<> onAutoLogin;

    static inline int totalDownloadCount = 1;
    static inline int currentdownloadCount = 0;
    static inline float currentfiledownload_progress = 0; // from 0 to 1
    static inline int totalLoadCount = 1;
    static inline int currentLoadCount = 0;

    // Without a title screen, FadeOut only calls back and EnableDownloadMode does nothing.
    static void FadeOut(Callback callback = {});
    static void EnableDownloadMode(bool download);

    void SetTitleMode(ProgressBarMode mode); // LOADING also sets its counter back to 0
    void SetStatus(const std::string& text); // tells the player what the login is doing
    void ShowLowPerformance();
    void StartFadeOut(Callback callback);
    void Refresh() override; // lets the title fade in again

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("lowPerformanceDevice", &TitleScreenController::lowPerformanceDevice);
        f("downloadProgress", &TitleScreenController::downloadProgress);
        f("loadingProgress", &TitleScreenController::loadingProgress);
        f("downloadFill", &TitleScreenController::downloadFill);
        f("fileFill", &TitleScreenController::fileFill);
        f("loadingFill", &TitleScreenController::loadingFill);
        f("downloadText", &TitleScreenController::downloadText);
        f("loadingText", &TitleScreenController::loadingText);
        f("status", &TitleScreenController::status);
        f("buildNumber", &TitleScreenController::buildNumber);
    }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    Engine::Routine FadeInAndLogIn();
    Engine::Routine FadeOutAndClose(Callback callback);

    Engine::Handle<Engine::SceneObject> lowPerformanceDevice;
    Engine::Handle<Engine::SceneObject> downloadProgress;
    Engine::Handle<Engine::SceneObject> loadingProgress;
    Engine::Handle<Engine::Image> downloadFill;
    Engine::Handle<Engine::Image> fileFill;
    Engine::Handle<Engine::Image> loadingFill;
    Engine::Handle<Engine::Label> downloadText;
    Engine::Handle<Engine::Label> loadingText;
    Engine::Handle<Engine::Label> status;
    Engine::Handle<Engine::Label> buildNumber;

    ProgressBarMode currentProgressMode = ProgressBarMode::LOADING; // the default, since most starts download nothing
    std::optional<std::pair<int, int>> shownCounts;                 // done and total, as the label shows them
    Engine::RoutineHandle fadingIn;
};

} // namespace UI
