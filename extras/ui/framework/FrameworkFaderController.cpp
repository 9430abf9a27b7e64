/*
 * Runs the fades and reports when they end. FadeOut and FadeIn set the state, count themselves in
 * `pending` and hand their ending to TriggerAnimator, which runs it after the animation or at
 * once. `fading` stays set while the screen is covered, until a FadeIn ends with no other fade
 * pending.
 */
#include "extras/ui/framework/FrameworkFaderController.h"

#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<FaderController> frameworkFaderClasses;

void FaderController::Init(bool skipAnimation)
{
    skip = skipAnimation;
    if (skip && animator)
        animator.Get()->SetEnabled(false);
    Object().SetActive(false);
}

void FaderController::FadeOut(bool hasThrobber, std::function<void()> callback)
{
    // With 5 children the fader gets index 3 below a throbber, or else 4. The lower bound matters
    // if it is the only child.
    if (const Engine::SceneObject* parent = Object().Parent())
        Object().SetSiblingIndex(std::max(parent->ChildCount() - (hasThrobber ? 2 : 1), 0));
    // Must come before TriggerAnimator, which skips the animation of an inactive object.
    Object().SetActive(true);
    state = State::FADING_OUT;
    fading = true;
    ++pending;
    TriggerAnimator("FadeOut", [this, callback] {
        state = State::FADE_OUT_IDLE;
        --pending;
        if (callback)
            callback();
    });
}

void FaderController::FadeIn(std::function<void(bool)> callback)
{
    state = State::FADING_IN;
    ++pending;
    TriggerAnimator("FadeIn", [this, callback] {
        state = State::FADE_IN_IDLE;
        // If a FadeOut starts during this fade, `pending` is 2 and drops to 1 here, so the fader
        // stays visible.
        const bool isLast = --pending == 0;
        if (isLast) {
            fading = false;
            // Hidden before the callback runs, so that a FadeOut started there isn't undone.
            Object().SetActive(false);
        }
        if (callback)
            callback(isLast);
    });
}

// Jumps to the animation's end if animations are skipped, or if the fader is hidden and so can run no routine.
void FaderController::TriggerAnimator(const std::string& trigger, std::function<void()> callback)
{
    if (!skip && Object().IsActive()) {
        StartRoutine(AnimatorExtension::TriggerWithCallback(animator, trigger, std::move(callback)));
        return;
    }
    ToggleTransparency(trigger != "FadeOut");
    callback();
}

void FaderController::ToggleTransparency(bool transparent)
{
    if (Engine::Image* cover = image.Get())
        cover->SetAlpha(transparent ? 0 : 1);
}

} // namespace Tzor::Trevane::UI
