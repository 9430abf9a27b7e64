#pragma once
// Small components and state behaviours that connect clips, animator states and props to code.

#include "animation/Animator.h"
#include "animation/Curve.h"
#include "audio/AudioEmitter.h"

#include <map>

namespace Krel {

// On a state of a unit's animator: tells the unit's move set of that state when to play.
class KrelAnimatorStateBehaviour : public Engine::StateBehaviour
{
public:
    enum class StateEventTypes
    {
        ENTER,
        EXIT,
        UPDATE,
        IK,
    };

    struct StateEvent
    {
        StateEventTypes eventType;
        std::string_view state;
        Engine::Animator& animator;
        const Engine::AnimatorStateInfo& info;
    };

    std::string state; // of the move set; empty: the name of the animator's state
    Engine::Listeners<const StateEvent&> onEvent;

    void OnStateEnter(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int) override;
    void OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int) override;
    void OnStateIK(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int) override;
    void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int) override;

    template <class F> static void Fields(F& f) { f("state", &KrelAnimatorStateBehaviour::state); }

private:
    void Post(StateEventTypes type, Engine::Animator& animator, const Engine::AnimatorStateInfo& info);
};

// On a state of any animator: announces its start and its end to everybody.
class AnimationEventReceiver : public Engine::StateBehaviour
{
public:
    struct AnimationEventArgs
    {
        Engine::Animator& animator;
        const Engine::AnimatorStateInfo& stateInfo;
        int layerIndex;
    };

    static inline Engine::Listeners<const AnimationEventArgs&> onStateStarted;
    static inline Engine::Listeners<const AnimationEventArgs&> onStateFinished;

    void OnStateEnter(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int layer) override;
    void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int layer) override;
};

// Plays a sound at the clip event "PlayAnimAudio".
class AnimationEventController : public Engine::Component
{
public:
    AudioEventRef audioEvent;
    Engine::Handle<AudioEmitter> emitter;

    void PlayAnimAudio();

    template <class F> static void Fields(F& f)
    {
        f("audioEvent", &AnimationEventController::audioEvent);
        f("emitter", &AnimationEventController::emitter);
        f.Method("PlayAnimAudio", &AnimationEventController::PlayAnimAudio);
    }
};

// Scales its object by a curve for each axis, over the times 0 to 1; then leaves it at scale 1 and takes itself off.
class KrelAnimatorScaler : public Engine::Component
{
public:
    void Set(float seconds, const Engine::Curve& x, const Engine::Curve& y, const Engine::Curve& z);

private:
    void OnUpdate() override;

    std::array<Engine::Curve, 3> curves;
    float duration = 0;
    float timer = 0;
};

// Hides a spawned prop after its time, plays its last effect, and destroys it a second later.
class KrelAnimatorPropDestroy : public Engine::Component
{
public:
    void Set(float seconds, std::string effectId); // with 0 seconds or less it stays

private:
    Engine::Routine End(float seconds, std::string effectId);
};

// Keeps chosen bones of a model at hand by their names.
class KrelAnimatorOptimizer : public Engine::Component
{
public:
    Json::OrderedMap<std::string, Engine::Handle<Engine::SceneObject>> bones;

    // Searches below the object for one that isn't listed. Null if there is none.
    static Engine::SceneObject* FindCachedBone(std::string_view name, Engine::SceneObject& object);

    template <class F> static void Fields(F& f) { f("bones", &KrelAnimatorOptimizer::bones); }
};

// On a unit's model: leans it away from the camera whichever way the unit faces, so that faces show from above.
class LeanFromCamera : public Engine::Component
{
public:
    float degrees = 20;
    bool facesPlayer = false; // and doesn't turn with the unit

    template <class F> static void Fields(F& f)
    {
        f("degrees", &LeanFromCamera::degrees);
        f("facesPlayer", &LeanFromCamera::facesPlayer);
    }

private:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;

    std::optional<glm::quat> leanedFor; // the unit's rotation
};

} // namespace Krel
