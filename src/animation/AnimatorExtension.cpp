#include "animation/AnimatorExtension.h"

namespace Tzor::Trevane::AnimatorExtension {

using namespace Engine;

namespace {

bool TakesParameters(const Animator* animator)
{
    return animator && animator->IsEnabled() && animator->Object().IsActiveSelf();
}

Routine ThroughState(Handle<Animator> animator, std::string state, Callback done)
{
    while (animator && !animator.Get()->IsInState(state))
        co_await NextFrame();
    while (animator && animator.Get()->IsInState(state))
        co_await NextFrame();
    if (done)
        done();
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

Routine TriggerWithCallback(Handle<Animator> animator, std::string state, Callback done)
{
    if (animator)
        animator.Get()->SetTrigger(state);
    co_await ThroughState(animator, state, done);
}

Routine SetBoolWithCallback(Handle<Animator> animator, std::string state, bool value, Callback done)
{
    if (animator)
        animator.Get()->SetBool(state, value);
    co_await ThroughState(animator, state, done);
}

Routine TriggerWithTimeout(Handle<Animator> animator, std::string state, Callback done)
{
    if (animator) {
        animator.Get()->SetTrigger(state);
        const float length = animator.Get()->CurrentState().length;
        co_await Seconds(length);
    }
    if (done)
        done();
}

Routine SetBoolForTime(Handle<Animator> animator, std::string parameter, float seconds, Callback done)
{
    if (animator) {
        animator.Get()->SetBool(parameter, true);
        co_await Seconds(seconds);
    }
    if (animator)
        animator.Get()->SetBool(parameter, false);
    if (done)
        done();
}

Routine PlayWithCallback(Handle<ClipPlayer> player, std::string clip, Callback done)
{
    if (IsAnimationValid(player.Get(), clip)) {
        player.Get()->Play(clip);
        while (player && (clip.empty() ? player.Get()->IsPlaying() : player.Get()->IsPlaying(clip)))
            co_await NextFrame();
    }
    if (done)
        done();
}

Routine PlayWithCallback(Handle<ClipPlayer> player, Callback done)
{
    return PlayWithCallback(std::move(player), std::string(), std::move(done));
}

bool IsAnimationValid(const ClipPlayer* player, std::string_view clip)
{
    const ClipState* state = player ? player->State(clip) : nullptr;
    return state && state->PlaysOnce();
}

void SampleAtTime(ClipPlayer* player, std::string_view clip, float seconds)
{
    ClipState* state = player ? player->State(clip) : nullptr;
    if (!state)
        return;
    state->time = seconds;
    state->enabled = true;
    state->weight = 1;
    player->Sample();
    state->enabled = false;
}

} // namespace Tzor::Trevane::AnimatorExtension
