#include "ui/framework/widgets/ProgressBarController.h"

#include "audio/AudioManager.h"
#include "canvas/Image.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/widgets/CountUp.h"

namespace Krel::UI {

static const Engine::ComponentClasses<ProgressBarController> progressBarClasses;

static float ShareOf(int amount, int max)
{
    return max != 0 ? static_cast<float>(amount) / static_cast<float>(max) : amount > 0;
}

static Engine::Image* FilledImageOf(const Engine::SceneObject* object)
{
    Engine::Image* image = object ? object->Get<Engine::Image>() : nullptr;
    return image && image->Type() == Engine::ImageType::FILLED ? image : nullptr;
}

float ProgressBarController::Fill() const
{
    if (const Engine::Image* image = FilledImageOf(bar.Get()))
        return image->FillAmount();
    return bar ? bar.Get()->Scale().x : 0;
}

void ProgressBarController::Set(float progress, std::string text)
{
    progress = progress > 0 ? std::min(progress, 1.f) : 0; // also 0 if the caller divided 0 by 0
    if (Engine::Image* image = FilledImageOf(bar.Get()))
        image->SetFillAmount(progress);
    else if (Engine::SceneObject* object = bar.Get())
        object->SetScale({progress, object->Scale().y, object->Scale().z});
    if (!text.empty())
        SetText(std::move(text));
}

void ProgressBarController::SetText(std::string text)
{
    if (!label)
        return;
    if (isPlaying && !audioBankId.empty() && text != label.Get()->Text())
        AudioManager::PlayTick(audioBankId);
    label.Get()->SetText(std::move(text));
}

void ProgressBarController::Animate(float target, Callback onComplete, float seconds)
{
    StartRoutine(AnimateRoutine(target, std::move(onComplete), seconds));
}

void ProgressBarController::AnimateWithText(int current, int target, int max, Callback onComplete, float seconds)
{
    Set(ShareOf(current, max), fmt::format("{}/{}", current, max));
    StartRoutine(AnimateWithTextRoutine(current, target, max, std::move(onComplete), seconds));
}

Engine::Routine ProgressBarController::AnimateRoutine(float target, Callback onComplete, float seconds)
{
    const Engine::Handle self = this; // the component that runs this routine may outlive the bar
    const float start = Fill();
    isPlaying = true;
    ::UI::CountUp count(seconds > 0 ? seconds : animationTime);
    while (self && count.Advance(std::exchange(skip, false))) {
        Set(Engine::Lerp(start, target, static_cast<float>(count.Progress())));
        co_await Engine::NextFrame();
    }
    if (self)
        Finish(onComplete);
}

Engine::Routine ProgressBarController::AnimateWithTextRoutine(int current, int target, int max, Callback onComplete,
                                                              float seconds)
{
    const Engine::Handle self = this;
    const float start = Fill();
    seconds = seconds > 0 ? seconds : animationTime;

    // If the target is beyond the maximum, the bar is full before the label reaches the target.
    const float barSeconds = target > max ? seconds - ShareOf(target - max, target - current) : seconds;
    isPlaying = true;
    ::UI::CountUp count(seconds);
    while (self && count.Advance(std::exchange(skip, false))) {
        const bool barHasArrived = count.Progress() >= 1 || barSeconds == 0;
        const float barProgress = barHasArrived ? 1 : static_cast<float>(count.Elapsed()) / barSeconds;
        Set(Engine::Lerp(start, ShareOf(target, max), barProgress),
            fmt::format("{}/{}", count.Between(current, target), max));
        co_await Engine::NextFrame();
    }
    if (self)
        Finish(onComplete);
}

void ProgressBarController::Finish(const Callback& onComplete)
{
    isPlaying = skip = false;
    if (onComplete)
        onComplete();
}

void ProgressBarController::OnDisable()
{
    if (!Object().IsActive())
        isPlaying = skip = false;
}

} // namespace Krel::UI
