#include "ui/cards/stats/StatsAnimationController.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"

namespace Krel::UI {

static const Engine::ComponentClasses<StatsAnimationController> statsAnimationClasses;

void StatsAnimationController::AnimateStatList(Widgets widgets, bool sequence, Callback onComplete)
{
    statList = std::move(widgets);
    if (sequence) {
        playing = StartRoutine(PlayInSequence(statList, std::move(onComplete)));
        return;
    }
    for (const auto& widget : statList)
        if (widget)
            widget.Get()->PlayIntro();
    if (onComplete)
        onComplete();
}

Engine::Routine StatsAnimationController::PlayInSequence(Widgets widgets, Callback onComplete)
{
    for (const auto& widget : widgets) {
        const Engine::Awaited<> intro;
        if (widget)
            widget.Get()->PlayIntro(intro);
        while (widget && !intro.IsThere() && !std::exchange(skip, false))
            co_await Engine::NextFrame();
    }
    if (onComplete)
        onComplete();
}

void StatsAnimationController::Skip()
{
    skip = true;
    for (const auto& widget : statList)
        if (const Engine::ClipPlayer* player = widget ? widget.Get()->animation.Get() : nullptr)
            if (Engine::ClipState* intro = player->State({}))
                intro->speed = 5;
}

} // namespace Krel::UI
