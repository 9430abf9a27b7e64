#pragma once
// Plays the states of a controller (animation/AnimatorController.h) on its object and those below it. Parameters take
// effect at the next animation step, and each step changes the state at most once. A new state counts as the current
// one from the moment at which it begins to fade in.
//
// Switching the component off pauses it. Switching the object off forgets the triggers and goes back to the first
// state; other parameters stay.

#include "animation/AnimatorController.h"
#include "engine/scene/Component.h"

namespace Engine {

class Poser;

// A parameter, by its name or the name's NameHash.
struct AnimatorParameter
{
    int hash;

    constexpr AnimatorParameter(int hash) : hash(hash) {}
    constexpr AnimatorParameter(const char* name) : hash(NameHash(name)) {}
    constexpr AnimatorParameter(std::string_view name) : hash(NameHash(name)) {}
    AnimatorParameter(const std::string& name) : hash(NameHash(name)) {}
};

class Animator : public Component
{
public:
    float speed = 1;
    bool realTime = false; // goes on while the game is paused

    Animator();
    ~Animator() override;

    // If both controllers share their states through a `base`, the current state and the behaviours are kept.
    void SetController(AssetRef<AnimatorController> value);

    // States find their clips here by name. Clips that are missing here are taken from the first ClipPlayer on or below
    // the object, such as a model's, which is then switched off.
    const std::vector<AssetRef<Clip>>& Clips() const { return clips; }
    void SetClips(std::vector<AssetRef<Clip>> value);

    // The clips that the states play, after all overrides. The keys are the clips' names before any override.
    Json::OrderedMap<std::string, std::shared_ptr<Clip>> ClipsInUse();

    void SetBool(AnimatorParameter parameter, bool value) { SetFloat(parameter, value); }
    void SetInt(AnimatorParameter parameter, int value) { SetFloat(parameter, static_cast<float>(value)); }
    void SetFloat(AnimatorParameter parameter, float value);
    void SetTrigger(AnimatorParameter parameter);
    void ResetTrigger(AnimatorParameter parameter) { SetFloat(parameter, 0); }
    bool GetBool(AnimatorParameter parameter) { return GetFloat(parameter) != 0; }
    int GetInt(AnimatorParameter parameter) { return static_cast<int>(GetFloat(parameter)); }
    float GetFloat(AnimatorParameter parameter);

    AnimatorStateInfo CurrentState(); // without a name if there is no controller
    bool IsInState(std::string_view name) { return CurrentState().IsName(name); }

    // Goes to the state now; the pose follows at the next step. False if no state has this name.
    bool Play(std::string_view state, float normalizedTime = 0, float fadeSeconds = 0);

    // Makes one animation step, as every frame does while the component is active. Not scaled by `speed`.
    void Advance(float seconds);

    template <class T> std::vector<T*> Behaviours()
    {
        std::vector<T*> found;
        for (StateBehaviour* behaviour : AllBehaviours())
            if (T* match = dynamic_cast<T*>(behaviour))
                found.push_back(match);
        return found;
    }

    template <class F> static void Fields(F& f)
    {
        f("controller", &Animator::controller);
        f("clips", &Animator::clips);
        f("speed", &Animator::speed);
        f("realTime", &Animator::realTime);
        f.Method("SetTrigger", &Animator::SetTriggerNamed);
    }

private:
    using Hook = void (StateBehaviour::*)(Animator&, const AnimatorStateInfo&, int);

    struct Parameter
    {
        int hash;
        float value = 0;
        bool isTrigger = false;
    };

    // The clip and the behaviours that this animator has for a state.
    struct BoundState
    {
        std::string clipName;
        std::shared_ptr<Clip> clip;
        std::vector<std::shared_ptr<StateBehaviour>> behaviours;
    };

    void OnEnable() override;
    void OnDisable() override;
    void OnAnimationPhase();
    void SetTriggerNamed(const std::string& name) { SetTrigger(name); }

    bool Prepare();
    void Bind();
    std::shared_ptr<Clip> ClipFor(const AnimatorState& state, const std::string& clipName) const;
    std::vector<StateBehaviour*> AllBehaviours();
    Parameter* FindParameter(int hash);
    Parameter& ParameterOf(int hash);
    bool Take(const AnimatorConditions& conditions);
    bool IsTriggered(const AnimatorConditions& conditions);
    void FollowTransitions();
    void Enter(int state, float normalizedTime, std::optional<float> fadeSeconds);
    void Tell(Hook hook);
    WrapMode CurrentWrap() const;
    void Pose(float seconds);

    AssetRef<AnimatorController> controller;
    std::vector<AssetRef<Clip>> clips;

    std::shared_ptr<AnimatorController> machine; // `controller`, or the base that has its states
    std::vector<BoundState> states;
    std::vector<Parameter> parameters;
    std::unique_ptr<Poser> poser;
    bool isBound = false;
    int current = 0;
    bool hasEntered = false; // whether the current state's behaviours have got OnStateEnter
    bool hasAdvanced = false;
    float time = 0; // seconds since the current clip began
    bool isFading = false;
    float fadeLength = 0;
    float fadeTime = 0;
    // The time of the pose that is shown, so that nothing is posed again while the time stays the same.
    std::optional<float> shownTime;
};

} // namespace Engine
