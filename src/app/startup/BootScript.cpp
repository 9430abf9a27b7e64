/*
 * Steers the boot screen by stored flags and the system's answers until the expansion file can be
 * mounted or a download can start. A message from a downloader leads either straight to the mount
 * or through a fade to Enter, which carries out one step: a popup, the system's request, or the
 * mount. The system answers through two static callbacks, which can lead to Enter again. A
 * download isn't started on the spot: retryRequired is set, and OnUpdate picks it up. The three
 * stored flags outlast the run, while currentFlow, wasRefused and needsDownload don't.
 */
#include "app/startup/BootScript.h"

#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "particles/ParticleSystem.h"
#include "phone/PermissionGranter.h"
#include "phone/PlatformHelper.h"
#include "phone/downloads/DownloadObbExample.h"
#include "phone/downloads/DownloadObbOriginal.h"
#include "ui/framework/loading/Fading.h"

namespace Tzor::Trevane {

namespace {

const Engine::ComponentClasses<BootScript> bootScriptClass;

constexpr int FIRST_SDK_THAT_ASKS = 23;
constexpr float BOOT_FADE_SPEED = 2; // opacity per second
constexpr float WIDE_SCREEN = 1.7f;  // the ratio of width to height
constexpr auto STORAGE = PermissionGranter::AndroidPermission::WRITE_EXTERNAL_STORAGE;

bool IsSet(const char* key)
{
    return Engine::Preferences::Instance().GetInt(key) == 1;
}

void Store(const char* key, bool value)
{
    Engine::Preferences::Instance().SetInt(key, value);
}

} // namespace

bool BootScript::MayUseStorage()
{
    return AndroidHelper::getSDKInt() < FIRST_SDK_THAT_ASKS || IsSet(PERMISSION_GRANTED);
}

void BootScript::OnCreate()
{
    // Both callbacks are set before ShouldAskForPermission is called below, because its answer
    // arrives through them.
    PermissionGranter::PermissionRequestCallback = std::bind_front(&BootScript::OnPermissionResult, this);
    PermissionGranter::ShouldAskForPermissionCallback =
        std::bind_front(&BootScript::OnShouldAskForPermissionResult, this);
    if (continueButton)
        continueButton.Get()->SetActive(false);
    ShowOnly({});

    if (AndroidHelper::getSDKInt() < FIRST_SDK_THAT_ASKS) {
        Store(WIFI_OK, true);
        // Set directly, since Enter would put the request to the system. With WIFI_OK stored,
        // OpenBootDownloaderOBB mounts without a fade.
        currentFlow = PermissionFlow::STORAGE_PERMISSION;
    } else {
        PermissionGranter::ShouldAskForPermission(STORAGE);
    }
    // A screen of 1920 by 1080 has a ratio of 1.78 and gets full scale; one of 2048 by 1536 has
    // 1.33 and keeps the scene's own scale.
    if (fxContainer && Engine::Screen::Aspect() >= WIDE_SCREEN)
        fxContainer.Get()->SetScale({1, 1, 1});
}

void BootScript::OnDestroy()
{
    // The static callbacks hold a bare pointer to this object, so they must be emptied before it
    // goes.
    PermissionGranter::PermissionRequestCallback = {};
    PermissionGranter::ShouldAskForPermissionCallback = {};
}

void BootScript::ShowLogo(bool shown)
{
    logoSplash.Get()->SetActive(shown);
}

void BootScript::ShowOnly(const Engine::Handle<Engine::SceneObject>& popup)
{
    // An empty handle matches none of the popups and so hides all three. A popup makes the canvas
    // opaque at once, even if no fade has run.
    for (const auto& other : {popupPermissions, popupNoConnection, popupMediaRequired})
        other.Get()->SetActive(other == popup);
    if (popup)
        bootCanvas.Get()->SetAlpha(1);
}

void BootScript::OpenBootDownloaderOBB()
{
    // Builds that download the content have this object. It starts the game once the download is complete.
    if (DownloadObbExample::Existing())
        return;
    if (IsSet(WIFI_OK) || currentFlow == PermissionFlow::SHOW_WIFI)
        DownloadObbOriginal::Instance().BeginOBBMount();
    else
        StartRoutine(FadeIn());
}

Engine::Routine BootScript::FadeIn()
{
    co_await ::UI::FadeTo(bootCanvas, 1, BOOT_FADE_SPEED);
    // A fade from 0 to 1 takes half a second, and an answer may arrive meanwhile, so the flags are
    // read again.
    if (IsSet(WIFI_OK) || currentFlow == PermissionFlow::SHOW_WIFI)
        Enter(PermissionFlow::SHOW_WIFI);
    else
        Enter(IsSet(DENIED_GOOGLE_TWICE) ? PermissionFlow::STORAGE_PERMISSION : currentFlow);
}

void BootScript::OnShouldAskForPermissionResult(bool shouldAsk)
{
    // The player may have given or withdrawn the permission in the system's settings since the last run.
    Store(PERMISSION_GRANTED, !shouldAsk);
    Enter(shouldAsk ? PermissionFlow::INFO : PermissionFlow::SHOW_WIFI);
}

void BootScript::OnPermissionResult(bool granted)
{
    Store(PERMISSION_GRANTED, granted);
    // The first refusal sets wasRefused and explains again; the second stores DENIED_GOOGLE_TWICE
    // and shows popupMediaRequired. While that flag is stored, a single refusal in a later run is
    // enough.
    if (granted) {
        Store(DENIED_GOOGLE_TWICE, false);
        Enter(PermissionFlow::SHOW_WIFI);
    } else if (wasRefused || IsSet(DENIED_GOOGLE_TWICE)) {
        wasRefused = false;
        Store(DENIED_GOOGLE_TWICE, true);
        ShowOnly(popupMediaRequired);
    } else {
        wasRefused = true;
        Enter(PermissionFlow::INFO);
    }
}

void BootScript::Enter(PermissionFlow step)
{
    currentFlow = step;
    ShowOnly(step == PermissionFlow::INFO && !IsSet(PERMISSION_GRANTED) ? popupPermissions : nullptr);

    if (step == PermissionFlow::STORAGE_PERMISSION) {
        PermissionGranter::GrantPermission(STORAGE);
        // Stored whatever the answer will be: it records that the request was made, not that it
        // was granted.
        Store(WIFI_OK, true);
    } else if (step == PermissionFlow::SHOW_WIFI && DownloadObbExample::Existing()) {
        // Passes the wish for a download on to OnUpdate and clears it, so entering this step again
        // doesn't start a second one.
        retryRequired = std::exchange(needsDownload, false);
    } else if (step == PermissionFlow::SHOW_WIFI && DownloadObbOriginal::Existing()) {
        DownloadObbOriginal::Instance().BeginOBBMount();
    }
}

void BootScript::GoToSettings()
{
    // Without this, the next refusal would count as the second one again and skip the explanation.
    Store(DENIED_GOOGLE_TWICE, false);
    PermissionGranter::OpenAppSettings();
    Enter(PermissionFlow::INFO);
}

void BootScript::OpenBootDownloader()
{
    StartRoutine(DownloadObbExample::Instance().ValidateDLC(true, [this](bool isComplete) {
        // Remembered across the fade and a possible permission request, until Enter reaches
        // SHOW_WIFI.
        needsDownload = !isComplete;
        if (isComplete)
            DownloadObbExample::Instance().LaunchMain();
        else
            StartRoutine(FadeIn());
    }));
}

void BootScript::RetryDownload()
{
    ShowOnly({});
    RetryRequired();
}

void BootScript::OnUpdate()
{
    // Clearing the flag while reading it merges several requests before one update into a single
    // start.
    if (std::exchange(retryRequired, false))
        StartDownload();
}

void BootScript::StartDownload()
{
    ShowOnly({});
    if (Engine::SceneObject* effects = fxContainer.Get()) {
        effects->SetActive(true);
        if (auto* particles = effects->GetBelow<Engine::ParticleSystem>())
            particles->Play();
    }
    overallDownloadText.Get()->SetText(Localize("ID_BOOT_CHECKING_GAMEDATA"));
    if (DownloadObbExample* downloader = DownloadObbExample::Existing())
        downloader->KickOffDownload();
}

void BootScript::UpdateOverallDownloadStatus(int currentFile, int totalFiles)
{
    overallDownloadText.Get()->SetText(Localize("ID_BOOT_DOWNLOADED"));
    // 3 of 12 files fill a quarter of the bar. The casts matter, as whole numbers would give 0,
    // and a total of 0 leaves the bar empty.
    overallBar.Get()->SetFillAmount(totalFiles > 0 ? static_cast<float>(currentFile) / static_cast<float>(totalFiles)
                                                   : 0);
}

void BootScript::RegisterContinueCallback(std::function<void()> callback)
{
    onContinue = std::move(callback);
    if (continueButton)
        continueButton.Get()->SetActive(true);
}

void BootScript::OnClickContinue()
{
    if (onContinue)
        onContinue();
}

} // namespace Tzor::Trevane
