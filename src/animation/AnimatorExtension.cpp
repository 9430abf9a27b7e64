/*
 * Follows animators and clip players frame by frame, in coroutines that call back at the end. The
 * waiting loops test the handle again in each frame, since its object may be destroyed in between,
 * and `done` is called in that case too.
 */
#include "animation/AnimatorExtension.h"

namespace Tzor::Trevane::AnimatorExtension {

using namespace Engine;

Routine WaitThroughState(Handle<Animator> animator, std::string state, Callback done)
{
    // An animator that is already in the state passes this loop at once.
    while (animator && !animator.Get()->IsInState(state))
        co_await NextFrame();
    while (animator && animator.Get()->IsInState(state))
        co_await NextFrame();
    if (done)
        done();
}

Routine TriggerWithCallback(Handle<Animator> animator, std::string state, Callback done)
{
    if (animator)
        animator.Get()->SetTrigger(state);
    co_await WaitThroughState(animator, state, done);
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
    // Sample shows only states that are enabled and have a weight above 0. Disabling the state
    // afterwards leaves the pose, and its time stays at `seconds`.
    state->time = seconds;
    state->enabled = true;
    state->weight = 1;
    player->Sample();
    state->enabled = false;
}

} // namespace Tzor::Trevane::AnimatorExtension
