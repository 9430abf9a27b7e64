#pragma once
// For callers that play the reveal of a treasure's layout step by step. TreasureRevealController plays the whole
// reveal. Callbacks may be empty, and don't come if the layout is destroyed or skipped meanwhile.

#include "ui/store/reveal/TreasureRevealLayouts.h"

namespace Krel::UI {

using OnStepEnd = std::function<void()>;

void PlayAddAnimation(TreasureRevealLayoutBase& layout, int current, int target, OnStepEnd onComplete);
void PlayBarAnimation(TreasureRevealLayoutCard& layout, int current, int target, int required, OnStepEnd onComplete);
void PlayIdleAnim(TreasureRevealLayoutBase& layout);
void PlayHiddenAnim(TreasureRevealLayoutBase& layout);
void OnSequenceEnd(const OnStepEnd& onComplete);

} // namespace Krel::UI
