#pragma once
// Small components and state behaviours that connect clips, animator states and props to code.

#include "animation/Animator.h"
#include "animation/Curve.h"
#include "audio/AudioEmitter.h"

#include <map>

namespace Krel {

// Attached to a state of a unit's animator: tells the KrelAnimator when to play the move set of that state.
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

    std::string state; // the name of the move set; if empty, it is the animator state's name
    Engine::Listeners<const StateEvent&> onEvent;

    void OnStateEnter(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int) override;
    void OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int) override;
    void OnStateIK(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int) override;
    void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo& info, int) override;

    template <class F> static void Fields(F& f) { f("state", &KrelAnimatorStateBehaviour::state); }

private:
    void Post(StateEventTypes type, Engine::Animator& animator, const Engine::AnimatorStateInfo& info);
};

// Scales its object for some seconds, by a curve for each axis; then restores the scale 1 and removes itself.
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
    void Set(float seconds, std::string effectId); // with 0 seconds or less, the prop stays

private:
    Engine::Routine End(float seconds, std::string effectId);
};

// On a unit's model: leans it away from the camera whichever way the unit faces, so that its face is seen from above.
class LeanFromCamera : public Engine::Component
{
public:
    float degrees = 20;
    bool facesPlayer = false; // the model keeps facing the player and doesn't turn with the unit

    template <class F> static void Fields(F& f)
    {
        f("degrees", &LeanFromCamera::degrees);
        f("facesPlayer", &LeanFromCamera::facesPlayer);
    }

private:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;

    std::optional<glm::quat> leanedFor; // the unit's rotation when the model was last leaned
};

} // namespace Krel
