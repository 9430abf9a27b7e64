#include "extras/ui/store/RevealSteps.h"

#include "engine/scene/SceneObject.h"

namespace Krel::UI {

static Engine::Routine Then(Engine::Routine step, OnStepEnd onComplete)
{
    co_await step;
    OnSequenceEnd(onComplete);
}

void PlayAddAnimation(TreasureRevealLayoutBase& layout, int current, int target, OnStepEnd onComplete)
{
    layout.StartRoutine(Then(layout.CountAmount(current, target), std::move(onComplete)));
}

void PlayBarAnimation(TreasureRevealLayoutCard& layout, int current, int target, int required, OnStepEnd onComplete)
{
    layout.StartRoutine(Then(layout.CountDuplicates(current, target, required), std::move(onComplete)));
}

void PlayIdleAnim(TreasureRevealLayoutBase& layout)
{
    layout.Object().Get<Engine::ClipPlayer>()->Play("ChestOpeningLayoutIdle");
}

void PlayHiddenAnim(TreasureRevealLayoutBase& layout)
{
    layout.Object().Get<Engine::ClipPlayer>()->Play("ChestOpeningLayoutHidden");
}

void OnSequenceEnd(const OnStepEnd& onComplete)
{
    if (onComplete)
        onComplete();
}

} // namespace Krel::UI
