/*
 * Shows start-up's progress by polling static counters in OnUpdate, so code that loads something
 * can count without holding the window, even before it opens. Refresh fades the title in and then
 * triggers the automatic login; StartFadeOut reverses the fade and closes the window. Both fades
 * change the same opacity, so fadingIn is kept to stop the first before another starts. The mode
 * decides which bar and which pair of counters are shown.
 */
#include "ui/framework/loading/TitleScreenController.h"

#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/client/BuildInfo.h"
#include "ui/framework/loading/Fading.h"

namespace UI {

using Engine::CanvasGroup;

namespace {

const Engine::ComponentClasses<TitleScreenController> titleClass;

constexpr float TITLE_FADE_SPEED = 3;

} // namespace

void TitleScreenController::FadeOut(Callback callback)
{
    if (TitleScreenController* title = Existing())
        title->StartFadeOut(std::move(callback));
    else if (callback)
        callback();
}

void TitleScreenController::EnableDownloadMode(bool download)
{
    if (TitleScreenController* title = Existing())
        title->SetTitleMode(download ? ProgressBarMode::DOWNLOADING : ProgressBarMode::LOADING);
}

void TitleScreenController::OnCreate()
{
    WindowController::OnCreate();
    BecomeInstance(); // an earlier title may still be closing
    // Starts transparent so that the fade begun in OnStart has something to do.
    CanvasGroup::Of(Object()).SetAlpha(0);
    SetTitleMode(currentProgressMode);
}

void TitleScreenController::OnStart()
{
    WindowController::OnStart();
    Refresh();
}

void TitleScreenController::Refresh()
{
    if (AudioManager* audio = AudioManager::Existing()) {
        audio->StopMusic();
        audio->StopAmbience();
    }
    using Tzor::Client::BuildInfo;
    buildNumber.Get()->SetText(fmt::format("{} ({})", BuildInfo::APP_VERSION, BuildInfo::CL));
    // Without this, two fades would run side by side and the login listeners could be called
    // twice.
    fadingIn.Stop();
    fadingIn = StartRoutine(FadeInAndLogIn());
}

Engine::Routine TitleScreenController::FadeInAndLogIn()
{
    // If the title is already opaque, this ends at once and the login follows directly.
    co_await FadeTo(&CanvasGroup::Of(Object()), 1, TITLE_FADE_SPEED);
    if (autoLogin)
        onAutoLogin.Call();
}

void TitleScreenController::StartFadeOut(Callback callback)
{
    // The two fades have the same speed in opposite directions and would hold each other up.
    // Stopping the first also cancels a login that hasn't been triggered yet.
    fadingIn.Stop();
    StartRoutine(FadeOutAndClose(std::move(callback)));
}

Engine::Routine TitleScreenController::FadeOutAndClose(Callback callback)
{
    co_await FadeTo(&CanvasGroup::Of(Object()), 0, TITLE_FADE_SPEED);
    // Called before Close, so the next screen can get ready while the title still exists.
    if (callback)
        callback();
    Close();
}

void TitleScreenController::SetTitleMode(ProgressBarMode mode)
{
    currentProgressMode = mode;
    // Forces the next OnUpdate to write the label, even if the other bar happens to have the same
    // numbers.
    shownCounts.reset();
    // The download counter keeps its value, so switching back to DOWNLOADING continues where it
    // was.
    if (mode == ProgressBarMode::LOADING)
        currentLoadCount = 0;
    downloadProgress.Get()->SetActive(mode == ProgressBarMode::DOWNLOADING);
    loadingProgress.Get()->SetActive(mode == ProgressBarMode::LOADING);
}

void TitleScreenController::SetStatus(const std::string& text)
{
    status.Get()->SetPlainText(text);
}

void TitleScreenController::ShowLowPerformance()
{
    if (Engine::SceneObject* notice = lowPerformanceDevice.Get())
        notice->SetActive(true);
}

void TitleScreenController::OnUpdate()
{
    const bool isLoading = currentProgressMode == ProgressBarMode::LOADING;
    // Set in every frame, since the progress within a file changes while the counts stay the same.
    fileFill.Get()->SetFillAmount(currentfiledownload_progress);

    const std::pair counts =
        isLoading ? std::pair(currentLoadCount, totalLoadCount) : std::pair(currentdownloadCount, totalDownloadCount);
    // Stores the new counts and compares the old ones in one step, so texts are localized and
    // formatted only after a change. An empty shownCounts equals no pair.
    if (std::exchange(shownCounts, counts) == counts)
        return;

    // The battle and the hub may count beyond the total.
    const auto [done, total] = counts;
    // Whole-number division rounds down: 3 of 8 gives 37. A count of 7 of 5 is held at 100, and a
    // total of 0 gives 0 instead of a division by zero.
    const int percent = total > 0 ? std::min(done * 100 / total, 100) : 0;
    const auto caption = [](const char* id) { return Tzor::Trevane::ToUpper(Tzor::Trevane::Localize(id)); };
    (isLoading ? loadingFill : downloadFill).Get()->SetFillAmount(static_cast<float>(percent) / 100);
    if (isLoading)
        loadingText.Get()->SetText(fmt::format("{} {}%", caption("ID_BOOT_LOADING"), percent));
    else
        downloadText.Get()->SetText(fmt::format("{} ( {}/{} )", caption("ID_BOOT_DOWNLOADING_PROGRESS"), done, total));
}

} // namespace UI
