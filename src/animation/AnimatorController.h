#pragma once
// The states of an Animator and the transitions between them. In JSON (NAME.animator.yaml):
//
//     {"fade": 0.1, "parameters": {"attack_speed": 1},
//      "states": {
//        "idle":   {"to": [{"state": "walk", "when": "moving"}]},             the animator begins with the first one
//        "walk":   {"clip": "...", "to": [{"state": "idle", "when": "!moving"}]},
//        "attack": {"when": "attack, kind == 2", "speedParameter": "attack_speed", "next": "idle", "fade": 0.05,
//                   "behaviours": [{"type_name": "AnimationEventReceiver"}]}}}
//
// - A state without a "clip" takes the one of its own name, or of its "clipName", from the animator's clips.
// - A state's own "when" leads to it from any state; these are tried first. "next" is taken when the clip is over.
// - A transition in "to" needs its conditions to hold, and if it has an "after", that share of the clip to be over.
// - Conditions, all of which must hold, are NAME, !NAME, or NAME and a number with ==, !=, < or > between them.
//   A trigger holds until a transition has used it. Parameters need no declaration and begin at 0.
// - "fade" is in seconds: the transition's, else that of the state it leads to, else the controller's.
//
// A controller with a "base" has the states of that base. Its "overrides" replace clips of the base, by their names:
//
//     {"base": "...", "overrides": {"walk": "..."}}

#include "animation/Clip.h"
#include "animation/StateBehaviour.h"
#include "engine/scene/Codecs.h"

namespace Engine {

struct AnimatorCondition
{
    int parameter = 0;     // the hash of the parameter's name
    char comparison = '!'; // '=', '!', '<' or '>'
    float value = 0;

    bool Holds(float actual) const;
    bool operator==(const AnimatorCondition&) const = default;
};

struct AnimatorConditions
{
    std::string text;
    std::vector<AnimatorCondition> all;

    static AnimatorConditions Parse(std::string text); // throws Json::Error
    bool operator==(const AnimatorConditions&) const = default;
};

} // namespace Engine

template <> struct Json::Codec<Engine::AnimatorConditions>
{
    static void Read(const Value& json, Engine::AnimatorConditions& into, const ReadOptions& options);
    static Value Write(const Engine::AnimatorConditions& conditions, const WriteOptions& options);
};

namespace Engine {

struct AnimatorTransition
{
    std::string state;
    AnimatorConditions when;
    std::optional<float> after; // share of the clip that must be over; by default 0 with conditions, else 1
    std::optional<float> fade;

    template <class F> static void Fields(F& f)
    {
        f("state", &AnimatorTransition::state);
        f("when", &AnimatorTransition::when);
        f("after", &AnimatorTransition::after);
        f("fade", &AnimatorTransition::fade);
    }
};

struct AnimatorState
{
    AssetRef<Clip> clip;
    std::string clipName;
    WrapMode wrap = WrapMode::DEFAULT; // replaces that of the clip, unless it is DEFAULT
    float speed = 1;
    std::string speedParameter; // a parameter by which the speed is multiplied, once it has been set
    AnimatorConditions when;
    std::vector<AnimatorTransition> to;
    std::string next;
    std::optional<float> fade;
    std::vector<StateBehaviourDescription> behaviours;

    template <class F> static void Fields(F& f)
    {
        f("clip", &AnimatorState::clip);
        f("clipName", &AnimatorState::clipName);
        f("wrap", &AnimatorState::wrap);
        f("speed", &AnimatorState::speed);
        f("speedParameter", &AnimatorState::speedParameter);
        f("when", &AnimatorState::when);
        f("to", &AnimatorState::to);
        f("next", &AnimatorState::next);
        f("fade", &AnimatorState::fade);
        f("behaviours", &AnimatorState::behaviours);
    }
};

class AnimatorController : public Asset
{
public:
    static constexpr std::string_view KIND = "animator";

    Json::OrderedMap<std::string, AnimatorState> states;
    Json::OrderedMap<std::string, float> parameters; // only those that don't begin at 0
    float fade = 0;
    AssetRef<AnimatorController> base;
    Json::OrderedMap<std::string, AssetRef<Clip>> overrides; // by the name of the clip that is replaced

    // Also checks that every transition leads to a state.
    static std::shared_ptr<AnimatorController> FromJson(const Json::Value& json, const Json::ReadOptions& options = {});

    int IndexOf(std::string_view state) const; // -1 if there is none

    template <class F> static void Fields(F& f)
    {
        f("states", &AnimatorController::states);
        f("parameters", &AnimatorController::parameters);
        f("fade", &AnimatorController::fade);
        f("base", &AnimatorController::base);
        f("overrides", &AnimatorController::overrides);
    }
};

} // namespace Engine
