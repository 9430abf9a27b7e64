/*
 * Plays single steps of a reveal on a given layout. The two counting steps start a routine on the
 * layout that awaits its count and then reports the end; the idle and hidden steps play a clip and
 * report nothing.
 */
#include "extras/ui/store/RevealSteps.h"

#include "engine/scene/SceneObject.h"

namespace Krel::UI {

// Takes both arguments by value, because the routine outlives the call that started it and
// references could dangle after co_await.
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

static void PlayClip(const TreasureRevealLayoutBase& layout, std::string_view clip)
{
    if (auto* clips = layout.Object().Get<Engine::ClipPlayer>())
        clips->Play(clip);
}

void PlayIdleAnim(TreasureRevealLayoutBase& layout)
{
    PlayClip(layout, "ChestOpeningLayoutIdle");
}

void PlayHiddenAnim(TreasureRevealLayoutBase& layout)
{
    PlayClip(layout, "ChestOpeningLayoutHidden");
}

void OnSequenceEnd(const OnStepEnd& onComplete)
{
    if (onComplete)
        onComplete();
}

} // namespace Krel::UI
