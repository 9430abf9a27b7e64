/*
 * Shades the ground by scaling two strips and a border along z, and animates that shade with one
 * routine that fades it out and one for each half that shortens it. Toggle stores the caller's
 * wishes before it does anything else, so a request that comes while a half is shrinking isn't
 * lost: Grow applies it at its end. OnCreate has to run first, since it reads the full length from
 * the scene.
 */
#include "ui/battle/placement/DropZoneController.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/Renderer.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<DropZoneController> dropZoneClass;

void DropZoneController::OnCreate()
{
    fullHeight = leftZone.Get()->Scale().z;
    halves[0].height = halves[1].height = fullHeight;
    Arrange();
}

void DropZoneController::Toggle(bool enemyZone, bool grid)
{
    wantsEnemyZone = enemyZone;
    wantsGrid = grid;
    // The shade has to stay visible while a half draws back. The half that finishes last applies
    // the stored wishes.
    if (halves[0].growth.IsRunning() || halves[1].growth.IsRunning())
        return;
    if (enemyZone)
        ShowOverlay();
    else
        Hide();
    SafeSetActive(gridPreview, grid);
}

void DropZoneController::Hide()
{
    if (overlay.Get()->IsActiveSelf() && !fade.IsRunning())
        fade = StartRoutine(FadeOut());
}

void DropZoneController::ShowOverlay()
{
    // A fade that went on would lower the alpha again and switch the overlay off at its end.
    fade.Stop();
    overlay.Get()->SetActive(true);
    SetAlpha(1);
}

Engine::Routine DropZoneController::FadeOut()
{
    for (float time = 0; time < fadeOutTime; time += Engine::Clock::Instance().FrameTime()) {
        SetAlpha(1 - time / fadeOutTime);
        co_await Engine::NextFrame();
    }
    overlay.Get()->SetActive(false);
}

void DropZoneController::SetAlpha(float alpha)
{
    for (Engine::Renderer* renderer : overlay.Get()->GetAllBelow<Engine::Renderer>(Engine::Search::ALL))
        renderer->properties.SetColor("_Tint", Engine::Color::White().WithAlpha(alpha));
}

void DropZoneController::IncreaseDropZone(bool left)
{
    Half& half = halves[left ? 0 : 1];
    if (std::exchange(half.isOpen, true))
        return;
    ShowOverlay();
    half.growth = StartRoutine(Grow(half));
}

Engine::Routine DropZoneController::Grow(Half& half)
{
    for (float time = 0; time < animTime; co_await Engine::NextFrame()) {
        time += Engine::Clock::Instance().FrameTime();
        // With a full height of 15 and a target of 9, the half covers 12 tiles when half of the
        // time is over.
        half.height = Engine::Lerp(fullHeight, targetHeight, time / animTime);
        Arrange();
    }
    co_await Engine::Seconds(1);
    // The handle is cleared first, or Toggle would take this half for one that is still growing
    // and return.
    half.growth = {};
    Toggle(wantsEnemyZone, wantsGrid);
}

void DropZoneController::SetOpenSides(bool left, bool right)
{
    for (const auto& [half, isOpen] : {std::pair(&halves[0], left), std::pair(&halves[1], right)})
        if (half->isOpen != isOpen) {
            // A growth that kept running would overwrite the new height in the next frame.
            half->growth.Stop();
            *half = {isOpen ? targetHeight : fullHeight, isOpen, {}};
        }
    Arrange();
    Toggle(wantsEnemyZone, wantsGrid);
}

// If one half is longer than the other, centerBorder marks the inner edge of the part that juts out.
void DropZoneController::Arrange()
{
    // With heights of 15 and 9, the border starts at z = -9 and is 6 tiles long.
    const auto [shorter, longer] = std::minmax(halves[0].height, halves[1].height);
    leftZone.Get()->SetScale({1, 1, halves[0].height});
    rightZone.Get()->SetScale({1, 1, halves[1].height});
    centerBorder.Get()->SetActive(longer > shorter);
    centerBorder.Get()->SetPosition({0, 0, -shorter});
    centerBorder.Get()->SetScale({1, 1, longer - shorter});
}

} // namespace Krel::UI
