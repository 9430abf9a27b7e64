#pragma once
// More functions that set the parameters of a state machine. The rules of animation/AnimatorExtension.h hold here too.
// For games whose screens are moved by state machines; this game's screens play clips.

#include "animation/AnimatorExtension.h"

namespace Tzor::Trevane::AnimatorExtension {

// SetBoolIgnore and SetTriggerIgnore do nothing unless the animator is enabled and its own object is switched on.
void SetBoolIgnore(Engine::Animator* animator, std::string_view parameter, bool value);
void SetTriggerIgnore(Engine::Animator* animator, std::string_view parameter);

// Sets the parameter, and then waits and calls back as TriggerWithCallback does.
Engine::Routine SetBoolWithCallback(Engine::Handle<Engine::Animator> animator, std::string state, bool value,
                                    Callback done = {});

// Sets the trigger, and waits for the length of the state that is current at that moment, not of the next state.
Engine::Routine TriggerWithTimeout(Engine::Handle<Engine::Animator> animator, std::string state, Callback done = {});

Engine::Routine SetBoolForTime(Engine::Handle<Engine::Animator> animator, std::string parameter, float seconds,
                               Callback done = {});

} // namespace Tzor::Trevane::AnimatorExtension
