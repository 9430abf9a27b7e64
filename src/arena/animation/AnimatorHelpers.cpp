/*
 * Reports animator states to listeners, scales an object by curves, ends spawned props and tilts
 * unit models. The four state callbacks go through Post to onEvent, where KrelAnimator listens for
 * ENTER. The scaler and the prop's end are started by Set, while the lean is renewed when the
 * unit's rotation has changed.
 */
#include "arena/animation/AnimatorHelpers.h"

#include "arena/actors/ActorEffects.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

namespace Krel {

using Engine::Animator;
using Engine::AnimatorStateInfo;

static const Engine::ComponentClasses<LeanFromCamera> leaningClass;
static const Engine::StateBehaviourClass<KrelAnimatorStateBehaviour> moveSetBehaviourClass;

void KrelAnimatorStateBehaviour::OnStateEnter(Animator& animator, const AnimatorStateInfo& info, int)
{
    Post(StateEventTypes::ENTER, animator, info);
}

void KrelAnimatorStateBehaviour::OnStateUpdate(Animator& animator, const AnimatorStateInfo& info, int)
{
    Post(StateEventTypes::UPDATE, animator, info);
}

void KrelAnimatorStateBehaviour::OnStateIK(Animator& animator, const AnimatorStateInfo& info, int)
{
    Post(StateEventTypes::IK, animator, info);
}

void KrelAnimatorStateBehaviour::OnStateExit(Animator& animator, const AnimatorStateInfo& info, int)
{
    Post(StateEventTypes::EXIT, animator, info);
}

void KrelAnimatorStateBehaviour::Post(StateEventTypes type, Animator& animator, const AnimatorStateInfo& info)
{
    onEvent.Call({type, state.empty() ? info.name : std::string_view(state), animator, info});
}

void KrelAnimatorScaler::Set(float seconds, const Engine::Curve& x, const Engine::Curve& y, const Engine::Curve& z)
{
    duration = seconds;
    curves = {x, y, z};
}

void KrelAnimatorScaler::OnUpdate()
{
    const float share = Engine::InverseLerp(0, duration, timer);
    Object().SetScale({curves[0].Evaluate(share), curves[1].Evaluate(share), curves[2].Evaluate(share)});
    // The time advances after the curves are read, so the first update shows their start. With a
    // duration of 1 and frames of 0.4, the shares are 0, 0.4 and 0.8; the third update then
    // reaches 1.2 and ends with scale 1.
    timer += static_cast<float>(Engine::Clock::Instance().FrameTime());
    if (timer <= duration)
        return;
    Object().SetScale(glm::vec3(1));
    Destroy();
}

void KrelAnimatorPropDestroy::Set(float seconds, std::string effectId)
{
    // A second call replaces the pending end, and one with 0 seconds cancels it.
    StopRoutines();
    if (seconds > 0)
        StartRoutine(End(seconds, std::move(effectId)));
}

// The id is taken by value because the coroutine outlives the call that starts it.
Engine::Routine KrelAnimatorPropDestroy::End(float seconds, std::string effectId)
{
    co_await Engine::Seconds(seconds);
    for (Engine::SceneObject* child : Object().Children())
        child->SetActive(false);
    if (!effectId.empty())
        KrelDeath::PlayAt(Object(), effectId, {});
    co_await Engine::Seconds(1);
    Object().Destroy();
}

void LeanFromCamera::OnLateUpdate()
{
    const glm::quat facing = Object().Parent() ? Object().Parent()->Rotation() : Engine::NO_ROTATION;
    // Empty before the first call, so that one always leans. Later, new values of degrees or
    // facesPlayer show only once the unit turns.
    if (std::exchange(leanedFor, facing) == facing)
        return;
    const glm::quat shown = facesPlayer ? Engine::AngleAxis(180, {0, 1, 0}) : facing;
    // The lean is the left factor, so it tilts about the world's x axis whatever the facing.
    Object().SetWorldRotation(Engine::AngleAxis(degrees, {1, 0, 0}) * shown);
}

} // namespace Krel
