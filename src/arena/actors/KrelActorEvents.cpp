// How an actor reacts to the events of its agent.

#include "arena/actors/KrelActor.h"
#include "arena/animation/KrelAnimator.h"
#include "audio/AudioManager.h"
#include "battle/events/Reactions.h"
#include "battle/game/IBattleHud.h"
#include "foundation/Neighbour.h"

namespace Krel {

using namespace Tzor::Simulation;
using KeyframeState = KrelKeyframeAnimator::KeyframeState;

// The actor reacts first, then the rules of its template.
void KrelActor::OnAIEvent(const AIEvent& event)
{
    using enum AIEventTypes;
    static constexpr Reaction<KrelActor> REACTIONS[] = {
        {DEPLOY, &KrelActor::OnDeploy},
        {SPAWN, &KrelActor::OnSpawn},
        {ACT, &KrelActor::OnAct, ReactsWhen::SEEN},
        {AWAKE, &KrelActor::OnAwake},
        {IDLE, &KrelActor::OnIdle},
        {MOVE, &KrelActor::OnMove},
        {JUMP_START, &KrelActor::OnJump},
        {JUMP_END, &KrelActor::OnJump},
        {CHARGE_START, &KrelActor::OnCharge},
        {CHARGE_END, &KrelActor::OnCharge},
        {STEALTH_START, &KrelActor::OnStealth},
        {STEALTH_END, &KrelActor::OnStealth},
        {ATTACK, &KrelActor::OnAttack},
        {CHARGE_HIT, &KrelActor::OnAttack},
        {ATTACK_END, &KrelActor::OnAttackEnd},
        {ATTACK_COMPLETE, &KrelActor::OnAttackEnd},
        {CANCEL_ATTACK, &KrelActor::OnCancelAttack},
        {THROW, &KrelActor::OnThrow},
        {CATCH, &KrelActor::OnThrow},
        {STUN_END, &KrelActor::OnStunEnd},
        {MANA_GENERATION, &KrelActor::OnManaGeneration, ReactsWhen::SEEN},
        {SELF_PROJECTILE, &KrelActor::OnSelfProjectile},
        {DEATH, &KrelActor::OnDeath, ReactsWhen::SEEN},
    };
    React(*this, REACTIONS, event);
    if (KrelAnimator* rules = AnimControl())
        rules->OnAIEvent(event);
    onAgentEvent.Call(event);
}

void KrelActor::OnDeploy(const AIEvent&)
{
    PlayKeyframes(KeyframeState::INTRO);
}

void KrelActor::OnSpawn(const AIEvent&)
{
    PlayKeyframes(KeyframeState::RUN);
}

void KrelActor::OnAct(const AIEvent&)
{
    if (KrelAnimator* rules = AnimControl())
        rules->PlayIntroAnimation(KrelAnimator::IntroStates::ACT);
}

void KrelActor::OnAwake(const AIEvent&)
{
    SetBool("awake_idle", true);
    SetTrigger("awake");
}

void KrelActor::OnIdle(const AIEvent&)
{
    PlayKeyframes(KeyframeState::IDLE);
}

void KrelActor::OnMove(const AIEvent&)
{
    StartMoving();
}

void KrelActor::OnJump(const AIEvent& event)
{
    SetBool("jump", event.eventType == AIEventTypes::JUMP_START);
}

void KrelActor::OnCharge(const AIEvent& event)
{
    const bool begins = event.eventType == AIEventTypes::CHARGE_START;
    SetBool("charge", begins);
    isMoving |= begins;
}

void KrelActor::OnStealth(const AIEvent& event)
{
    const bool begins = event.eventType == AIEventTypes::STEALTH_START;
    SetBool("charge", begins);
    SetBool("stealth", begins);
    isMoving |= begins;
}

void KrelActor::OnAttack(const AIEvent&)
{
    isAttacking = true;
    isMoving = false;
}

void KrelActor::OnAttackEnd(const AIEvent&)
{
    isAttacking = false;
}

void KrelActor::OnCancelAttack(const AIEvent&)
{
    if (KrelAnimator* rules = AnimControl())
        rules->StopAllMoves();
}

// The unit is empty-handed until what it has thrown comes back.
void KrelActor::OnThrow(const AIEvent& event)
{
    SetBool("attack_idle", event.eventType == AIEventTypes::THROW);
}

void KrelActor::OnStunEnd(const AIEvent&)
{
    SetBool("loop", false);
    if (std::exchange(isAttacking, false))
        SetTrigger("stop");
}

void KrelActor::OnManaGeneration(const AIEvent& event)
{
    Tzor::Client::Neighbour<IBattleHud>().ShowManaGenerated(Object().WorldPosition(), event.Number());
}

// The unit itself is the projectile, and flies without a health bar.
void KrelActor::OnSelfProjectile(const AIEvent&)
{
    RemoveHealthBar();
}

void KrelActor::OnDeath(const AIEvent&)
{
    if (AudioManager::Existing() && !IsSpell())
        AudioManager::Existing()->PlayDeathAudio(data->dataID);
}

void KrelActor::StartMoving()
{
    isMoving = true;
    isAttacking = false;
    PlayKeyframes(KeyframeState::RUN);
}

void KrelActor::PlayKeyframes(KeyframeState state)
{
    if (KrelKeyframeAnimator* keyframes = KeyframeAnimator())
        keyframes->PlayState(state);
}

void KrelActor::SetBool(const char* parameter, bool value)
{
    if (animControl && AnimControl()->Anim())
        AnimControl()->Anim()->SetBool(parameter, value);
}

void KrelActor::SetTrigger(const char* parameter)
{
    if (animControl && AnimControl()->Anim())
        AnimControl()->Anim()->SetTrigger(parameter);
}

} // namespace Krel
