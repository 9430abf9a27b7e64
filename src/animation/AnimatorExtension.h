#pragma once
// Routines that start an animation and call back when it is over. The caller starts them on one of its own components,
// and they end if that component is destroyed:
//
//     StartRoutine(AnimatorExtension::PlayWithCallback(player, "Outro", [this] { Close(); }));
//
// Callbacks may be empty. An animator or player that is missing or is destroyed meanwhile counts as finished.

#include "animation/Animator.h"
#include "animation/ClipPlayer.h"

namespace Tzor::Trevane::AnimatorExtension {

using Callback = std::function<void()>;

// Sets the trigger `state`, and waits until the state of the same name has been entered and left again.
Engine::Routine TriggerWithCallback(Engine::Handle<Engine::Animator> animator, std::string state, Callback done = {});

// Waits, without any limit, until the state has been entered and left again.
Engine::Routine WaitThroughState(Engine::Handle<Engine::Animator> animator, std::string state, Callback done = {});

// Plays the clip and waits for its end. If IsAnimationValid is false for the clip, calls back at once instead. Without
// a name, plays the default clip and waits until the player plays no clip at all.
Engine::Routine PlayWithCallback(Engine::Handle<Engine::ClipPlayer> player, std::string clip, Callback done = {});
Engine::Routine PlayWithCallback(Engine::Handle<Engine::ClipPlayer> player, Callback done = {});

// Whether the clip is there and ends by itself. An empty name means the default clip.
bool IsAnimationValid(const Engine::ClipPlayer* player, std::string_view clip = {});

void SampleAtTime(Engine::ClipPlayer* player, std::string_view clip, float seconds);

} // namespace Tzor::Trevane::AnimatorExtension
