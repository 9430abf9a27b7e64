// How the registry reacts to the events of the simulation.

#include "arena/actors/ActorEffects.h"
#include "arena/actors/ActorRegistry.h"
#include "arena/animation/KrelAnimator.h"
#include "arena/indicators/PlacementGhosts.h"
#include "arena/indicators/SpawnIndicatorController.h"
#include "arena/indicators/UnitRangeIndicatorController.h"
#include "battle/Coordinates.h"
#include "battle/events/Reactions.h"
#include "battle/game/KrelGame.h"
#include "foundation/ConstantWrapper.h"
#include "simulation/agents/AIAgentFactory.h"
#include "simulation/agents/StatusEffects.h"

namespace Krel {

using namespace Tzor::Simulation;

void ActorRegistry::OnAIEvent(const AIEvent& event)
{
    using enum AIEventTypes;
    static constexpr Reaction<ActorRegistry> REACTIONS[] = {
        {TICK, &ActorRegistry::OnTick},
        {DEPLOY, &ActorRegistry::OnDeploy},
        {SPAWN, &ActorRegistry::OnSpawn},
        {RESTORE_ACTOR, &ActorRegistry::OnRestoreActor},
        {TRANSFORM, &ActorRegistry::OnTransform},
        {TRANSFORM_REVERT, &ActorRegistry::OnTransformRevert},
        {DAMAGE_ORDER, &ActorRegistry::OnDamageOrder},
        {DEPLOY_SUCCESSFUL, &ActorRegistry::OnDeploySuccessful, ReactsWhen::SEEN},
        {SPLASH_INDICATOR, &ActorRegistry::OnSplash, ReactsWhen::SEEN},
    };
    if (!simulation)
        return;
    React(*this, REACTIONS, event);
    if (KrelActor* actor = GetActor(event.agentIndex))
        actor->OnAIEvent(event);
}

void ActorRegistry::OnDeploy(const AIEvent& event)
{
    KrelActor* actor = CreateActor(event.agentIndex);
    if (!actor || ActorManager::IsCatchingUp())
        return;
    KrelAnimator* rules = actor->AnimControl();
    if (rules)
        rules->PlayIntroAnimation(KrelAnimator::IntroStates::DEPLOY);
    if (!rules || rules->lerpIn)
        actor->SpawnLerp(rules && rules->buildingLerp);
    else
        actor->PlaySpawnAudio();

    // The player's own spell needs no ring: the player has seen it while placing the card.
    const AgentData& data = actor->Data();
    if (data.GetMoveType() == GameplayCommon::MovementTypes::SPELL && data.lifetime > 0 &&
        (actor->Team() == 1 || KrelGame::Instance().IsWatched()))
        AttachRangeIndicator(*actor);
}

void ActorRegistry::OnSpawn(const AIEvent& event)
{
    KrelActor* actor = CreateActor(event.agentIndex);
    if (!actor)
        return;
    KrelAnimator* rules = actor->AnimControl();
    if (rules)
        rules->PlayIntroAnimation(KrelAnimator::IntroStates::SPAWN);
    AttachRangeIndicator(*actor);
    if (rules && rules->lerpInOnSpawn)
        actor->SpawnLerp(actor->Data().GetMoveType() == GameplayCommon::MovementTypes::SPELL);
    else
        actor->PlaySpawnAudio();
}

void ActorRegistry::OnRestoreActor(const AIEvent& event)
{
    if (KrelActor* actor = CreateActor(event.agentIndex))
        AttachRangeIndicator(*actor);
}

// Adds a range indicator to the actor if game data names one for its unit.
void ActorRegistry::AttachRangeIndicator(KrelActor& actor)
{
    const std::string name = simulation->GameDataProvider().GetUnitModel(actor.Data().dataID)->rangeIndicatorPrefab;
    UnitRangeIndicatorController* ring =
        name.empty() ? nullptr : UnitRangeIndicatorController::Create(name, actor.Team());
    if (!ring)
        return;
    ring->Init(PlacementGhosts::GetRangeDiameter(actor.Data()), false);
    ring->RegisterRangeIndicator(actor);
    ring->ValidateSpellTimer();
}

void ActorRegistry::OnDeploySuccessful(const AIEvent& event)
{
    const auto* request = std::get_if<const AgentSpawnRequest*>(&event.arg);
    if (request && (*request)->showTimer && (*request)->deployTime > 0 &&
        Tzor::Client::Gamedata::ConstantWrapper().ShowsSpawnTimer())
        SpawnIndicatorController::ShowAt(SpawnIndicatorController::SPAWN_TIMER, PositionToWorld((*request)->origin),
                                         (*request)->deployTime / 1000.f,
                                         simulation->SlotToTeam((*request)->slot) == 1);
}

void ActorRegistry::OnSplash(const AIEvent& event)
{
    const auto* splash = std::get_if<const AIConfig_Splash*>(&event.arg);
    UnitRangeIndicatorController* ring = splash ? UnitRangeIndicatorController::Create({}, {}) : nullptr;
    if (!ring)
        return;
    ring->Init(static_cast<float>((*splash)->size), false);
    ring->Object().SetWorldPosition(PositionToWorld({(*splash)->x, (*splash)->y}));
    ring->StartPlayOutToDeath();
}

void ActorRegistry::OnTransform(const AIEvent& event)
{
    KrelActor* former = GetActor(event.agentIndex);
    if (!former)
        return;
    const glm::quat facing = former->Object().Rotation();
    actors.erase(event.agentIndex);
    // A unit that is transformed again still turns back into its first form.
    if (transformedPool.try_emplace(event.agentIndex, former).second)
        former->SetAside();
    else
        former->Kill();
    if (KrelActor* actor = CreateActor(event.agentIndex)) {
        actor->Object().SetRotation(facing);
        actor->PlaySpawnAudio();
        actor->OnAIEvent({event.agentIndex, AIEventTypes::SPAWN, {}});
    }
}

void ActorRegistry::OnTransformRevert(const AIEvent& event)
{
    if (KrelActor* transformed = GetActor(event.agentIndex)) {
        if (KrelAnimator* rules = transformed->AnimControl())
            rules->OnAIEvent({event.agentIndex, AIEventTypes::DEATH, {}});
        transformed->Kill();
    }
    const auto setAside = transformedPool.extract(event.agentIndex);
    if (KrelActor* former = setAside ? setAside.mapped().Get() : nullptr) {
        actors[event.agentIndex] = former;
        former->ToggleRenders(!isHidden);
        if (KrelAnimator* rules = former->AnimControl())
            rules->SetActive(true);
        former->ShowPresentState();
    } else if (KrelActor* actor = CreateActor(event.agentIndex)) {
        actor->OnAIEvent({event.agentIndex, AIEventTypes::SPAWN, {}});
    }
}

void ActorRegistry::OnDamageOrder(const AIEvent& event)
{
    const auto* order = std::get_if<const AIDamageOrder*>(&event.arg);
    const KrelActor* source = order ? GetActor((*order)->sourceID) : nullptr;
    const KrelAnimator* rules = source ? source->AnimControl() : nullptr;
    if (!rules)
        return;
    const int number = (*order)->number;
    for (const CustomFXConfig& config : rules->fxConfigs) {
        if (config.status && source->Agent().Combo() < config.status->ComboNeeded(source->Data()))
            return;
        hitEffects[number].effect = config;
    }
    if (rules->scaleConfig) {
        hitEffects[number].scale = rules->scaleConfig;
        hitEffects[number].scale->durationMs = (*order)->damageConfig.stunDuration;
    }
}

// Damage orders that this tick has executed can still be read: the simulation drops them when its next tick begins.
void ActorRegistry::OnTick(const AIEvent&)
{
    for (const auto& [index, actor] : actors)
        if (actor)
            actor.Get()->FollowTick();
    hasMoved = true;
    const bool isSeen = !ActorManager::IsCatchingUp();
    if (!isSeen && hitEffects.empty())
        return;
    for (const AIDamageOrder& order : simulation->DamageOrders()) {
        if (order.wasExecuted && isSeen)
            ShowHit(order);
        if (order.IsRetired())
            hitEffects.erase(order.number);
    }
}

// Shows what a hit does to its targets. On the main target, the attacker's Move already shows an ordinary hit.
void ActorRegistry::ShowHit(const AIDamageOrder& order)
{
    const auto found = hitEffects.find(order.number);
    const HitEffects left = found == hitEffects.end() ? HitEffects() : found->second;
    const auto show = [&](int agentIndex, bool isMainTarget) {
        KrelActor* target = GetActor(agentIndex);
        if (!target)
            return;
        if (left.effect && !(isMainTarget && agentIndex == order.sourceID))
            target->ApplyPersistent(*left.effect);
        else if (!left.effect && !isMainTarget && order.damageConfig.damage > 0)
            target->FXStateTracker()->PlayRealHit();
        if (left.scale)
            target->ApplyScaleConfig(*left.scale);
    };
    show(order.targetID, true);
    for (const AgentIndexList* others : {&order.secondaryTargetIDs, &order.splashTargetIDs})
        for (const int agentIndex : *others)
            show(agentIndex, false);
}

} // namespace Krel
