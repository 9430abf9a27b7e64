/*
 * Sets parameters of animators that may be switched off or destroyed. The two Ignore functions
 * test this and return at once. The routines take handles and strings by value, because they go on
 * after the caller has returned, and they report their end through an optional callback.
 */
#include "extras/animation/AnimatorParameters.h"

namespace Tzor::Trevane::AnimatorExtension {

using namespace Engine;

namespace {

bool TakesParameters(const Animator* animator)
{
    return animator && animator->IsEnabled() && animator->Object().IsActiveSelf();
}

} // namespace

void SetBoolIgnore(Animator* animator, std::string_view parameter, bool value)
{
    if (TakesParameters(animator))
        animator->SetBool(parameter, value);
}

void SetTriggerIgnore(Animator* animator, std::string_view parameter)
{
    if (TakesParameters(animator))
        animator->SetTrigger(parameter);
}

Routine SetBoolWithCallback(Handle<Animator> animator, std::string state, bool value, Callback done)
{
    if (animator)
        animator.Get()->SetBool(state, value);
    co_await WaitThroughState(animator, state, done);
}

Routine TriggerWithTimeout(Handle<Animator> animator, std::string state, Callback done)
{
    if (animator) {
        animator.Get()->SetTrigger(state);
        const float length = animator.Get()->CurrentState().length;
        co_await Seconds(length);
    }
    // Also reached without an animator, and then at once, so a caller that waits for `done` isn't
    // left hanging.
    if (done)
        done();
}

Routine SetBoolForTime(Handle<Animator> animator, std::string parameter, float seconds, Callback done)
{
    if (animator) {
        animator.Get()->SetBool(parameter, true);
        co_await Seconds(seconds);
    }
    // Tested again, because the animator may have been destroyed during the wait.
    if (animator)
        animator.Get()->SetBool(parameter, false);
    if (done)
        done();
}

} // namespace Tzor::Trevane::AnimatorExtension
