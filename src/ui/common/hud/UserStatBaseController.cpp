/*
 * Counts a shown number up to a new value. SetAnimated stores the final value at once and lets a
 * tween move only the label; FinishCount ends the count, whether the tween is done or another
 * change interrupts it.
 */
#include "ui/common/hud/UserStatBaseController.h"

#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<UserStatBaseController> userStatClass;

void UserStatBaseController::FinishCount()
{
    // Cleared first, so that a completion that calls Set or SetAnimated doesn't end the same count
    // twice.
    if (!std::exchange(animating, false))
        return;
    label.Get()->Stop();
    count.Cancel();
    Show(value);
    if (const auto onComplete = std::exchange(completion, nullptr))
        onComplete();
}

void UserStatBaseController::Set(int newValue, bool pulse, bool fromAnimation)
{
    FinishCount();
    if (newValue != value && fromAnimation)
        AudioManager::PlayIdFromAudioBank("ui_progress");
    value = newValue;
    Show(value, pulse);
}

void UserStatBaseController::Show(int number, bool pulse)
{
    if (label)
        label.Get()->SetText(std::to_string(number), pulse);
}

void UserStatBaseController::SetAnimated(int newValue, float seconds, float delay, std::function<void()> onComplete)
{
    while (animating) // a completion may begin the next count
        FinishCount();
    // A number that doesn't grow, or that nobody can see, changes at once, and the completion
    // still runs.
    if (newValue <= value || !label || !IsActive()) {
        Set(newValue, false, true);
        if (onComplete)
            onComplete();
        return;
    }
    animating = true;
    completion = std::move(onComplete);
    label.Get()->PulseLoop();
    // From 100 to 130, a progress of 0.5 shows 115, while Value() already returns 130.
    const auto step = [this, from = std::exchange(value, newValue)](float progress) {
        Show(static_cast<int>(std::lerp(from, value, progress)));
    };
    count = Engine::Tween::Value(Object(), 0, 1, seconds, step).After(delay).Then([this] { FinishCount(); });
}

} // namespace Krel::UI
