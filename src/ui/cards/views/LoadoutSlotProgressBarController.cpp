/*
 * Turns card progress into a fill, a text and a coloured, animated look. Set(CardProgress) chooses
 * the state and the numbers, the second Set writes them to the progress bar, and the Animate
 * methods move the bar over time. They all change the look through SetState, which remembers the
 * state so that OnEnable can apply it again.
 */
#include "ui/cards/views/LoadoutSlotProgressBarController.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/images/KrelSpriteManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<LoadoutSlotProgressBarController> duplicatesBarClasses;

static float DuplicatesFill(int current, int required)
{
    // Guards the division: with 0 duplicates or nothing required the bar is empty. 3 of 4 gives
    // 0.75, and 6 of 4 gives 1.5, which is passed on without a limit.
    return current >= 1 && required >= 1 ? static_cast<float>(current) / static_cast<float>(required) : 0;
}

void LoadoutSlotProgressBarController::Set(const CardProgress& progress)
{
    // The maximum is tested first, since there the overdraft takes the place of the required
    // amount.
    if (progress.IsMax())
        Set(progress.accumulated, progress.overdraft, BarState::MAX);
    else if (progress.IsUpgradable())
        Set(progress.accumulated, progress.required,
            progress.CanPay() ? BarState::UPGRADABLE_LOOP : BarState::UPGRADABLE);
    else
        Set(progress.accumulated, progress.required, BarState::IDLE);
}

void LoadoutSlotProgressBarController::Set(int current, int required, BarState newState)
{
    if (!progressBar)
        return;
    progressBar.Get()->Set(DuplicatesFill(current, required), fmt::format("{}/{}", current, required));
    // Skipped for an unchanged state, so that frequent updates of the numbers don't restart the
    // looping clip.
    if (newState != state)
        SetState(newState);
}

void LoadoutSlotProgressBarController::Animate(int target, int required, BarState newState, Callback onComplete,
                                               float seconds)
{
    // The look changes when the animation starts, not when it ends. Unlike in Set, passing the
    // current state restarts its clip.
    if (newState != BarState::NONE)
        SetState(newState);
    if (progressBar)
        progressBar.Get()->Animate(DuplicatesFill(target, required), std::move(onComplete), seconds);
}

void LoadoutSlotProgressBarController::AnimateWithText(int current, int target, int required, BarState newState,
                                                       Callback onComplete, float seconds)
{
    if (newState != BarState::NONE)
        SetState(newState);
    if (progressBar)
        progressBar.Get()->AnimateWithText(current, target, required, std::move(onComplete), seconds);
}

void LoadoutSlotProgressBarController::SetText(std::string text)
{
    if (progressBar)
        progressBar.Get()->SetText(std::move(text));
}

void LoadoutSlotProgressBarController::Stop()
{
    if (progressBar)
        progressBar.Get()->StopRoutines();
}

void LoadoutSlotProgressBarController::SetState(BarState newState)
{
    struct Look
    {
        std::string_view sprite;
        std::string_view clip;
    };
    // The entries follow the order of BarState from IDLE, 0, to MAX, 3, so a new state needs its
    // entry at the same position. The table is built on each call because readyClip can differ
    // between templates.
    const std::array<Look, 4> looks{{{"bar_blue", "LevelBarIdle"},
                                     {"bar_green", "LevelBarGreen"},
                                     {"bar_green", readyClip},
                                     {"bar_orange", "LevelBarMax"}}};
    state = newState;
    const auto index = static_cast<size_t>(state);
    // NONE is -1 and becomes a huge number as size_t, so it fails the range test and gets the IDLE
    // look.
    const Look& look = looks[index < looks.size() ? index : 0];
    if (stateAnimation)
        stateAnimation.Get()->Replay(look.clip);
    if (const auto* sprites = KrelSpriteManager::Existing(); sprites && barImage)
        barImage.Get()->SetSprite(sprites->GetSprite("KrelAtlas_Global", look.sprite));
}

} // namespace Krel::UI
