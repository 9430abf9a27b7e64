#pragma once
// The boot screen, on the boot scene's object "BootUI": the logo, the way to the storage permission that the expansion
// file needs, and the progress of the content's download where the scene has one. Start-up destroys it when it goes on
// to the title screen.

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
        INFO,               // the popup says why the game asks
        STORAGE_PERMISSION, // the system asks
        SHOW_WIFI,          // it is settled: the expansion file is mounted
    };

    // Preferences that are 1 or 0.
    static constexpr char WIFI_OK[] = "WifiOk"; // the permission has been asked for, or isn't needed
    static constexpr char PERMISSION_GRANTED[] = "StoragePermissionGranted";
    static constexpr char DENIED_GOOGLE_TWICE[] = "denied_google_twice";

    static bool MayUseStorage();

    void ShowLogo(bool shown);
    // Shows the button for it. For builds that wait for a tap before they go on.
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

        // Messages of the mount and of the download.
        f.Method("OpenBootDownloaderOBB", &BootScript::OpenBootDownloaderOBB);
        f.Method("OpenBootDownloader", &BootScript::OpenBootDownloader);
        f.Method("UpdateOverallDownloadStatus", &BootScript::UpdateOverallDownloadStatus);
        f.Method("ShowNoConnection", &BootScript::ShowNoConnection);
        f.Method("RetryRequired", &BootScript::RetryRequired);

        // Buttons.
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
    Engine::Handle<Engine::SceneObject> fxContainer; // what is shown while files are downloaded
    Engine::Handle<Engine::SceneObject> continueButton;
    Engine::Handle<Engine::SceneObject> logoSplash;
    Engine::Handle<Engine::Image> overallBar;
    Engine::Handle<Engine::Label> overallDownloadText;
    Engine::Handle<Engine::SceneObject> popupPermissions;
    Engine::Handle<Engine::SceneObject> popupNoConnection;
    Engine::Handle<Engine::SceneObject> popupMediaRequired; // after the second refusal

    PermissionFlow currentFlow = PermissionFlow::INFO;
    bool wasRefused = false;    // once in this run
    bool needsDownload = false; // it begins once the permission is settled
    bool retryRequired = false;
    std::function<void()> onContinue;
};

} // namespace Tzor::Trevane
