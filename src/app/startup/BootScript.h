#pragma once
// The boot screen, on the boot scene's object "BootUI". Shows the logo, asks for the storage permission that the
// expansion file needs, and shows the progress if content is downloaded. BootSequence destroys it before the title
// screen.

#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "engine/scene/Singleton.h"

namespace Tzor::Trevane {

class BootScript : public Engine::Singleton<BootScript>
{
public:
    enum class PermissionFlow
    {
        INFO,               // a popup explains why the game asks for the permission
        STORAGE_PERMISSION, // the operating system asks
        SHOW_WIFI,          // nothing is left to ask; the expansion file is mounted, or the content downloaded
    };

    // Keys of preferences, whose values are 1 or 0.
    static constexpr char WIFI_OK[] = "WifiOk"; // the permission has been asked for, or isn't needed
    static constexpr char PERMISSION_GRANTED[] = "StoragePermissionGranted";
    static constexpr char DENIED_GOOGLE_TWICE[] = "denied_google_twice";

    static bool MayUseStorage();

    void ShowLogo(bool shown);
    // Shows a button that calls back. For builds that wait for a tap before they go on.
    void RegisterContinueCallback(std::function<void()> callback);

    template <class F> static void Fields(F& f)
    {
        f("bootCanvas", &BootScript::bootCanvas);
        f("fxContainer", &BootScript::fxContainer);
        f("continueButton", &BootScript::continueButton);
        f("logoSplash", &BootScript::logoSplash);
        f("overallBar", &BootScript::overallBar);
        f("overallDownloadText", &BootScript::overallDownloadText);
        f("popupPermissions", &BootScript::popupPermissions);
        f("popupNoConnection", &BootScript::popupNoConnection);
        f("popupMediaRequired", &BootScript::popupMediaRequired);

        // -- Called through messages from DownloadObbOriginal and DownloadObbExample
        f.Method("OpenBootDownloaderOBB", &BootScript::OpenBootDownloaderOBB);
        f.Method("OpenBootDownloader", &BootScript::OpenBootDownloader);
        f.Method("UpdateOverallDownloadStatus", &BootScript::UpdateOverallDownloadStatus);
        f.Method("ShowNoConnection", &BootScript::ShowNoConnection);
        f.Method("RetryRequired", &BootScript::RetryRequired);

        // -- Called by buttons
        f.Method("PermissionInfoClicked", &BootScript::PermissionInfoClicked);
        f.Method("GoToSettings", &BootScript::GoToSettings);
        f.Method("RetryDownload", &BootScript::RetryDownload);
        f.Method("OnClickContinue", &BootScript::OnClickContinue);
    }

private:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

    void OpenBootDownloaderOBB();
    Engine::Routine FadeIn();
    void OnShouldAskForPermissionResult(bool shouldAsk);
    void OnPermissionResult(bool granted);
    void Enter(PermissionFlow step);
    void PermissionInfoClicked() { Enter(PermissionFlow::STORAGE_PERMISSION); }
    void GoToSettings();
    void ShowOnly(const Engine::Handle<Engine::SceneObject>& popup);

    void OpenBootDownloader();
    void StartDownload();
    void UpdateOverallDownloadStatus(int currentFile, int totalFiles);
    void ShowNoConnection() { ShowOnly(popupNoConnection); }
    void RetryRequired() { retryRequired = true; }
    void RetryDownload();
    void OnClickContinue();

    Engine::Handle<Engine::CanvasGroup> bootCanvas;
    Engine::Handle<Engine::SceneObject> fxContainer; // shown while files are downloaded
    Engine::Handle<Engine::SceneObject> continueButton;
    Engine::Handle<Engine::SceneObject> logoSplash;
    Engine::Handle<Engine::Image> overallBar;
    Engine::Handle<Engine::Label> overallDownloadText;
    Engine::Handle<Engine::SceneObject> popupPermissions;
    Engine::Handle<Engine::SceneObject> popupNoConnection;
    Engine::Handle<Engine::SceneObject> popupMediaRequired; // shown after the player has refused twice

    PermissionFlow currentFlow = PermissionFlow::INFO;
    bool wasRefused = false;    // the player has refused once in this run
    bool needsDownload = false; // a download will begin as soon as the permission is settled
    bool retryRequired = false;
    std::function<void()> onContinue;
};

} // namespace Tzor::Trevane
