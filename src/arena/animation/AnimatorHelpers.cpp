#include "arena/animation/AnimatorHelpers.h"

#include "arena/actors/ActorEffects.h"
#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "foundation/Utils.h"

namespace Krel {

using Engine::Animator;
using Engine::AnimatorStateInfo;

static const Engine::ComponentClasses<AnimationEventController, KrelAnimatorOptimizer, LeanFromCamera>
    animatorHelperClasses;
static const Engine::StateBehaviourClass<KrelAnimatorStateBehaviour> moveSetBehaviourClass;
static const Engine::StateBehaviourClass<AnimationEventReceiver> receiverBehaviourClass;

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

void AnimationEventReceiver::OnStateEnter(Animator& animator, const AnimatorStateInfo& info, int layer)
{
    onStateStarted.Call({animator, info, layer});
}

void AnimationEventReceiver::OnStateExit(Animator& animator, const AnimatorStateInfo& info, int layer)
{
    onStateFinished.Call({animator, info, layer});
}

void AnimationEventController::PlayAnimAudio()
{
    if (AudioManager::Existing() && emitter && audioEvent.Get())
        emitter.Get()->Play(audioEvent.Get());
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
    timer += static_cast<float>(Engine::Clock::Instance().FrameTime());
    if (timer <= duration)
        return;
    Object().SetScale(glm::vec3(1));
    Destroy();
}

void KrelAnimatorPropDestroy::Set(float seconds, std::string effectId)
{
    StopRoutines();
    if (seconds > 0)
        StartRoutine(End(seconds, std::move(effectId)));
}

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

Engine::SceneObject* KrelAnimatorOptimizer::FindCachedBone(std::string_view name, Engine::SceneObject& object)
{
    if (const auto* optimizer = object.Get<KrelAnimatorOptimizer>())
        for (const auto& [listed, bone] : optimizer->bones)
            if (listed == name)
                return bone.Get();
    return Tzor::Trevane::Utils::FindGameObject(name, &object);
}

void LeanFromCamera::OnLateUpdate()
{
    const glm::quat facing = Object().Parent() ? Object().Parent()->Rotation() : Engine::NoRotation;
    if (std::exchange(leanedFor, facing) == facing)
        return;
    const glm::quat shown = facesPlayer ? Engine::AngleAxis(180, {0, 1, 0}) : facing;
    Object().SetWorldRotation(Engine::AngleAxis(degrees, {1, 0, 0}) * shown);
}

} // namespace Krel
