/*
 * Small scene components driven by the engine's callbacks: two run routines that wait between
 * steps, the others act once per frame or when a clip or an animator's state calls them. Objects
 * that may vanish are held by handles, which the routines test again after a wait. Animator states
 * report through static listener lists, the pointer and the projectile through lists of their own
 * component.
 */
#include "extras/arena/SceneParts.h"

#include "animation/Tween.h"
#include "audio/AudioManager.h"
#include "engine/Random.h"
#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/FindObject.h"
#include "particles/ParticleSystem.h"

namespace Krel {

using Engine::Animator;
using Engine::AnimatorStateInfo;

static const Engine::ComponentClasses<SimpleAnimationPlayback, AnimationEventController, KrelAnimatorOptimizer,
                                      TargetPlacement, BattleInput, ProtoProjectile>
    scenePartClasses;
static const Engine::StateBehaviourClass<AnimationEventReceiver> receiverBehaviourClass;

Engine::Routine SimpleAnimationPlayback::Play()
{
    constexpr float SOUND_AT = 0.3f;    // as a share of the clip
    constexpr float SHORTEST_PAUSE = 5; // seconds
    const Engine::Handle animator = Object().Get<Engine::Animator>();
    // The inner lambda copies the handle and the share, because the parameter is gone by the time
    // the condition is tested. A vanished animator also ends the wait.
    const auto hasPlayed = [animator](float share) {
        return Engine::Until([=] { return !animator || animator.Get()->CurrentState().normalizedTime >= share; });
    };
    while (animator && animator.Get()->Play("Train_Loop")) {
        // The pause below leaves the speed at 0, at which the clip would stand still and the next
        // wait would not end.
        animator.Get()->speed = 1;
        co_await hasPlayed(SOUND_AT);
        AudioManager::PlayIfPresent(sound);
        co_await hasPlayed(1);
        if (animator)
            animator.Get()->speed = 0;
        co_await Engine::Seconds(Engine::Random::Range(SHORTEST_PAUSE, longestPause));
    }
}

void AnimationEventReceiver::OnStateEnter(Animator& animator, const AnimatorStateInfo& info, int layer)
{
    // The lists are static, so a listener hears of all animators and picks its own with
    // IsEventReceiver. The arguments hold references and are meant for use during the call.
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

// A listed name settles the search: if its bone is gone, the result is null, without a look below
// the object.
Engine::SceneObject* KrelAnimatorOptimizer::FindCachedBone(std::string_view name, Engine::SceneObject& object)
{
    if (const auto* optimizer = object.Get<KrelAnimatorOptimizer>())
        for (const auto& [listed, bone] : optimizer->bones)
            if (listed == name)
                return bone.Get();
    return Tzor::Trevane::Utils::FindGameObject(name, &object);
}

std::vector<std::string> KrelAnimatorOptimizer::GetBoneList() const
{
    std::vector<std::string> names;
    for (const auto& [name, bone] : bones)
        names.push_back(name);
    return names;
}

void TargetPlacement::OnCreate()
{
    target = Tzor::Trevane::Utils::FindGameObject("target", &Object());
}

// Done in the late update, so that this position replaces the one a clip gave the child in the
// same frame.
void TargetPlacement::OnLateUpdate()
{
    if (target)
        target.Get()->SetPosition(storedPosition);
}

void BattleInput::OnUpdate()
{
    using Engine::Input;
    // The frame of the press reports only the press, not a hold as well. The release is tested
    // apart, so a short tap can report both in one frame.
    if (Input::WasPointerPressed())
        onScreenInputDown.Call(Input::PointerPosition());
    else if (Input::IsPointerDown())
        onScreenInput.Call(Input::PointerPosition());
    if (Input::WasPointerReleased())
        onScreenInputUp.Call(Input::PointerPosition());
}

void ProtoProjectile::Init(const glm::vec3& start, const glm::vec3& end, float seconds)
{
    if (std::exchange(isLaunched, true))
        return;
    Object().SetWorldPosition(start);
    StartRoutine(Fly(end, seconds));
}

// Takes `end` by value, since the caller's vector may be gone while the routine waits.
Engine::Routine ProtoProjectile::Fly(glm::vec3 end, float seconds)
{
    for (const auto* effect : {&startFX, &idleFX})
        if (*effect)
            effect->Get()->SetActive(true);
    co_await Engine::Tween::Move(Object(), end, seconds);
    // Listeners are called on arrival, while the object still exists and before the burst begins.
    onComplete.Call();
    for (const auto* effect : {&startFX, &idleFX})
        if (auto* particles = *effect ? effect->Get()->GetBelow<Engine::ParticleSystem>() : nullptr)
            particles->Stop();
    if (deathFX)
        deathFX.Get()->SetActive(true);
    co_await Engine::Seconds(deathTime);
    Object().Destroy();
}

} // namespace Krel
