/*
 * Takes one loading window through its life: Init makes it appear, KillOverlay lifts the flash,
 * and Kill fades it out and closes it. Each step is a routine that changes an opacity with FadeTo
 * and calls back when done. requireOverlay, set by Init, decides whether the flash or the content
 * covers the screen first, so Init has to come before the other steps.
 */
#include "ui/framework/loading/LoadingScreenController.h"

#include "assets/AssetManager.h"
#include "audio/AudioManager.h"
#include "canvas/Canvas.h"
#include "engine/scene/ComponentClass.h"
#include "graphics/images/Sprite.h"
#include "ui/framework/loading/Fading.h"

namespace UI {

namespace {

const Engine::ComponentClasses<LoadingScreenController> loadingScreenClass;

// By how much the opacity changes per second.
constexpr float CONTENT_FADE_SPEED = 3;
constexpr float FLASH_SPEED = 10;
// The flash leaves far more slowly than it comes: about 0.67 seconds against 0.1.
constexpr float AFTERGLOW_SPEED = 1.5f;

constexpr double FLASH_DELAY = 0.4; // seconds from the start of the flash's sound to the flash
constexpr int OVERLAY_ORDER = 20;

} // namespace

// The routines call the callback without a check, so it must not be empty. The same holds for
// KillOverlay and Kill.
void LoadingScreenController::Init(const std::string& imageAssetId, Callback callback, bool useOverlay)
{
    RefreshProgress(0);
    if (auto texture =
            Tzor::AssetManager::Instance().LoadAsset<Engine::Texture>(imageAssetId, Tzor::AssetStorage::TEMPORARY)) {
        brandImage.Get()->SetSprite(Engine::Sprite::Whole(std::move(texture)));
        brandImage.Get()->SetPreserveAspect(true);
    }

    requireOverlay = useOverlay;
    // Both groups start transparent, since FadeTo continues from the current opacity and would end
    // at once if the goal were already reached.
    content.Get()->SetAlpha(0);
    overlay.Get()->SetAlpha(0);
    if (useOverlay) {
        auto& canvas = overlay.Get()->Object().GetOrAdd<Engine::Canvas>();
        canvas.SetOverrideSorting(true);
        canvas.SetSortingOrder(OVERLAY_ORDER);
    }
    StartRoutine(Appear(std::move(callback)));
}

Engine::Routine LoadingScreenController::Appear(Callback callback)
{
    if (requireOverlay) {
        AudioManager::PlayIdFromAudioBank("ui_teleport");
        co_await Engine::Seconds(FLASH_DELAY);
        // The content stays transparent under the flash until FadeOverlayOut shows it.
        co_await FadeTo(overlay, 1, FLASH_SPEED);
    } else {
        co_await FadeTo(content, 1, CONTENT_FADE_SPEED);
    }
    callback();
}

void LoadingScreenController::RefreshProgress(float progress)
{
    overallProgress.Get()->SetFillAmount(progress);
    // The cast cuts off the fraction, so 0.999 reads "99 %" and 100 appears only when the load is
    // complete.
    loadingText.Get()->SetText(fmt::format("{} %", static_cast<int>(progress * 100)));
}

void LoadingScreenController::KillOverlay(Callback callback)
{
    StartRoutine(FadeOverlayOut(std::move(callback)));
}

Engine::Routine LoadingScreenController::FadeOverlayOut(Callback callback)
{
    if (requireOverlay) {
        // Happens in one step while the flash still hides it, so the picture emerges as the flash
        // fades.
        content.Get()->SetAlpha(1);
        co_await FadeTo(overlay, 0, AFTERGLOW_SPEED);
    }
    callback();
}

void LoadingScreenController::Kill(Callback callback)
{
    // Ends fades that would work against this one. Their callbacks are then not called. It must
    // come before StartRoutine, or it would stop the new fade as well.
    StopRoutines();
    overlay.Get()->SetAlpha(0);
    StartRoutine(Disappear(std::move(callback)));
}

Engine::Routine LoadingScreenController::Disappear(Callback callback)
{
    co_await FadeTo(content, 0, CONTENT_FADE_SPEED);
    callback();
    Close();
}

} // namespace UI
