#include "ui/common/hud/UserStatBaseController.h"

#include "audio/AudioManager.h"
#include "engine/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<UserStatBaseController> userStatClass;

void UserStatBaseController::FinishCount()
{
    if (!std::exchange(animating, false))
        return;
    label.Get()->Stop();
    label.Get()->Animate(value, value, {}, 0); // ends the count, at its target
    if (const auto onComplete = std::exchange(completion, nullptr))
        onComplete();
}

void UserStatBaseController::Set(int newValue, bool pulse, bool fromAnimation)
{
    FinishCount();
    if (newValue != value && fromAnimation)
        AudioManager::PlayIdFromAudioBank("ui_progress");
    value = newValue;
    if (label)
        label.Get()->SetText(std::to_string(value), pulse);
}

void UserStatBaseController::SetAnimated(int newValue, float seconds, float delay, std::function<void()> onComplete)
{
    while (animating) // a completion may begin the next count
        FinishCount();
    if (newValue <= value || !label || !IsActive()) {
        Set(newValue, false, true);
        if (onComplete)
            onComplete();
        return;
    }
    animating = true;
    completion = std::move(onComplete);
    label.Get()->PulseLoop();
    label.Get()->Animate(
        std::exchange(value, newValue), newValue, [this] { FinishCount(); }, seconds, delay);
}

} // namespace Krel::UI
