#pragma once
// The single steps of a treasure's reveal, for callers that don't want the whole reveal of TreasureRevealController.
// Callbacks may be empty, and aren't called if the layout is destroyed or skipped meanwhile.

#include "ui/store/reveal/TreasureViews.h"

namespace Krel::UI {

using OnStepEnd = std::function<void()>;

void PlayAddAnimation(TreasureRevealLayoutBase& layout, int current, int target, OnStepEnd onComplete);
void PlayBarAnimation(TreasureRevealLayoutCard& layout, int current, int target, int required, OnStepEnd onComplete);
void PlayIdleAnim(TreasureRevealLayoutBase& layout);
void PlayHiddenAnim(TreasureRevealLayoutBase& layout);
void OnSequenceEnd(const OnStepEnd& onComplete);

} // namespace Krel::UI
