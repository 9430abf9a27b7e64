/*
 * Carries out a unit's rules when an event comes. Run first checks the limits on repetition, then
 * starts the move, props, state, effect and sounds that the rule names, leaving out those that are
 * empty. currentFx links the calls: PlayEffect sets it, Run reads it to avoid a second start, and
 * Stop ends the effect through it. Props check the unit's stats on their own, so one rule can
 * change different props for different units.
 */
#include "arena/animation/AIEventResponder.h"

#include "arena/actors/ActorEffects.h"
#include "arena/actors/KrelActor.h"
#include "arena/animation/AnimatorHelpers.h"
#include "arena/animation/KrelAnimator.h"
#include "arena/animation/KrelKeyframeAnimator.h"
#include "foundation/FindObject.h"
#include "fx/FXManager.h"
#include "fx/tracks/FXParticleTrack.h"
#include "simulation/agents/AgentUtility.h"

namespace Krel {

using namespace Tzor::Simulation;

bool AnimProp::Check(const AgentData& data) const
{
    const auto passes = [&](const PropCondition& test) {
        return Compare(AgentUtility::GetAgentDataAttribute(static_cast<StatTypes>(test.statType), data),
                       test.comparison, test.value);
    };
    // The empty case needs its own test, since any_of is false for an empty list.
    return conditions.empty() ||
           (needsAll ? std::ranges::all_of(conditions, passes) : std::ranges::any_of(conditions, passes));
}

void AnimProp::Run(KrelActor& actor) const
{
    if (!Check(actor.Data()))
        return;
    if (action != PropAction::SPAWN_DESTROY) {
        if (prop)
            prop.Get()->SetActive(action == PropAction::SHOW);
        return;
    }
    if (!spawned)
        return;
    // The copy becomes a sibling of the unit, not its child, so it stays behind when the unit
    // moves on.
    Engine::SceneObject& copy = spawned.Get()->Instantiate(actor.Object().Parent());
    copy.SetWorldPosition(actor.Object().WorldPosition());
    copy.SetWorldRotation(actor.Object().WorldRotation());
    // A template without an animator is left as a plain model.
    if (auto* animator = copy.Get<KrelAnimator>()) {
        KrelActor::InitializeActorRenderer(copy, actor.Team(), animator);
        animator->PlayAsProp();
    }
    // The copy is still made when effects are off, but it isn't drawn.
    if (!FXManager::FXSystemEnabled())
        KrelUtils::ToggleRenders(copy, false);
    copy.Add<KrelAnimatorPropDestroy>().Set(duration, destroyEffect);
}

void AIEventResponder::Run(const AIEvent& event, KrelActor& actor)
{
    // With a limit of 2, the counts 0 and 1 let the rule run and 2 stops it. A persistent rule
    // whose effect is still set returns before counting, so repeated events don't use up its
    // limit.
    if ((maxActivationCount >= 0 && activationCount >= maxActivationCount) || (persistent && currentFx))
        return;
    ++activationCount;
    // Dereferenced without a test, so a rule may run only for an actor that has an animator.
    KrelAnimator& animator = *actor.AnimControl();
    if (!move.empty())
        animator.PlayMove(move);
    for (const AnimProp& prop : props)
        prop.Run(actor);
    if (!state.empty())
        PlayState(event, actor);
    // A rule that isn't persistent can run again while its effect is set, but then it leaves that
    // effect alone and does the rest.
    if (!effect.empty() && !currentFx)
        PlayEffect(event, actor);
    if (audioToTrigger.Get())
        animator.PlayCustomAudio(playAudioId, audioToTrigger.Get());
    if (!stopAudioId.empty())
        animator.StopCustomAudio(stopAudioId);
}

void AIEventResponder::PlayState(const AIEvent& event, KrelActor& actor) const
{
    using KeyframeState = KrelKeyframeAnimator::KeyframeState;
    KrelAnimator& animator = *actor.AnimControl();
    // Keyframe models know just these two cases here; any other state leaves their animation as it
    // is. A name with both words counts as an attack.
    if (KrelKeyframeAnimator* keyframes = actor.KeyframeAnimator()) {
        if (state.find("ability0") != std::string::npos)
            keyframes->PlayState(KeyframeState::ATTACK);
        else if (state.find("move") != std::string::npos)
            keyframes->PlayState(KeyframeState::RUN);
    }
    // Except in these two cases, a KrelAnimatorStateBehaviour starts the move when the animator enters the state.
    if (!animator.Anim() || event.eventType == AIEventTypes::ACTIVATE_SPECIAL)
        animator.PlayMoveSetAfterTick(state);
    animator.PlayState(state, 0);
}

void AIEventResponder::PlayEffect(const AIEvent& event, KrelActor& actor)
{
    // Without a target the effect falls back to the unit itself.
    const KrelActor* victim = playECOnTarget ? actor.Target() : nullptr;
    Engine::SceneObject& target = victim ? victim->Object() : actor.Object();
    const std::string id = useTeamForEC && actor.Team() == 1 ? OpponentsEffect(effect) : effect;
    const std::optional<int> team = useActorRendererForEC ? std::optional(actor.Team()) : std::nullopt;
    // Death effects go another way and never reach currentFx, so Stop can't end them and
    // persistent has no influence.
    if (event.eventType == AIEventTypes::DEATH || event.eventType == AIEventTypes::DEATH_DAMAGE) {
        KrelDeath::PlayAt(target, id, team);
        return;
    }
    FX* fx = FXManager::Instance().LoadFX(id, invertECAttachment ? actor.Object() : target,
                                          Tzor::AssetStorage::TEMPORARY, !invertECAttachment, team);
    // Stored even if loading failed: the empty handle lets a later event try again.
    currentFx = fx;
    if (!fx)
        return;
    fx->useStandardUpdate = false;
    fx->loop = persistent;
    fx->Play();
    if (!invertECAttachment)
        return;
    // The particles fly to the child named "target" if there is one, otherwise to the object
    // itself.
    Engine::SceneObject* bone = Tzor::Trevane::Utils::FindGameObject("target", &target);
    for (FXParticleTrack* track : fx->GetTracksOfType<FXParticleTrack>())
        track->SetTargetTransform(bone ? bone : &target);
}

// Stops the effect and forgets it, so that another event can start it again while its last particles still fade.
void AIEventResponder::Stop()
{
    // With stopOnDeath off this does nothing at all, whatever the reason for the call: currentFx
    // stays set and goes on blocking a persistent rule.
    if (stopOnDeath)
        StopEffect(currentFx);
}

} // namespace Krel
