// Creates and removes an actor, and shows its agent's state. How it reacts to events is in KrelActorEvents.cpp, how it
// moves in KrelActorMotion.cpp.

#include "arena/actors/KrelActor.h"

#include "arena/actors/ActorEffects.h"
#include "arena/actors/ActorRegistry.h"
#include "arena/animation/KrelAnimator.h"
#include "arena/animation/KrelKeyframeAnimator.h"
#include "arena/healthbars/HealthBarController.h"
#include "arena/healthbars/HealthBars.h"
#include "audio/AudioManager.h"
#include "battle/clock/ActorManager.h"
#include "foundation/FindObject.h"
#include "fx/effects/FX.h"
#include "particles/ParticleSystem.h"
#include "render/Layers.h"
#include "render/lights/GroundDisc.h"
#include "render/materials/MaterialOverrideMixer.h"
#include "simulation/agents/AIAgent.h"
#include "simulation/agents/StatusEffects.h"

namespace Krel {

using namespace Tzor::Simulation;
using GameplayCommon::MovementTypes;
using KeyframeState = KrelKeyframeAnimator::KeyframeState;

void KrelActor::Init(AgentView shown)
{
    agent = shown;
    data = agent.SharedData();
    agentIndex = agent.AgentIndex();
    team = agent.Team();
    objective = agent.Objective();
    shownShield = agent.Shield();
    shownHealth = agent.Health();
    scaleFactor = data->actorSize != 0 ? static_cast<float>(data->actorSize) : Object().Scale().x;
    SetLocalScale(glm::vec3(1));
    UpdateActorPositionImmediate();

    if (data->GetMoveType() == MovementTypes::BUILDING)
        for (const char* name : {"cannonbase", "cannonpivot"})
            if (!cannonBase)
                cannonBase = Tzor::Trevane::Utils::FindGameObject(name, &Object());
    keyframeAnimator = Object().Get<KrelKeyframeAnimator>();
    if (KrelKeyframeAnimator* keyframes = KeyframeAnimator())
        keyframes->Initialize(data->dataID);
    animControl = Object().Get<KrelAnimator>();
    if (KrelAnimator* rules = AnimControl()) {
        rules->Init(*this);
        if (rules->rotateObjectOnTarget && rules->rotateObjectOnTarget.Get()->IsActive())
            cannonBase = rules->rotateObjectOnTarget;
    }
    InitializeActorRenderer(Object(), team, AnimControl());
    if (const auto* disc = IsSpell() ? nullptr : Object().GetBelow<GroundDisc>())
        radius = disc->radius * scaleFactor;
    if (data->GetMoveType() == MovementTypes::AIR) {
        flyingBody = Object().Find("Model");
        flightHeight = flyingBody ? flyingBody.Get()->Position().y : 0;
    }
    foot = Tzor::Trevane::Utils::FindGameObject("fx_Root", &Object(), true);
    head = Tzor::Trevane::Utils::FindGameObject("HealthBarLocation", &Object(), true);

    stateTracker = &Object().Add<KrelFXStateTracker>();
    stateTracker.Get()->Setup(team);
    if (IsSpell())
        return;
    AddHealthBar();
    if (team == 1) {
        agro = &Object().Add<KrelAgro>();
        if (objective > 0)
            agro.Get()->yOffset = -0.2f;
    }
}

void KrelActor::InitializeActorRenderer(Engine::SceneObject& object, int team, const KrelAnimator* animator)
{
    for (Engine::Renderer* renderer : object.GetAllBelow<Engine::Renderer>(Engine::Search::ALL)) {
        if (animator && animator->startHidden)
            renderer->SetEnabled(false);
        if (renderer->Object().Get<Engine::ParticleSystem>())
            continue;
        renderer->Object().layer = Layers::Character;
        MaterialOverrideMixer::SetTeam(renderer, team);
    }
}

void KrelActor::Kill()
{
    if (ActorRegistry* registry = ActorRegistry::Existing())
        registry->RemoveActor(*this);
    Object().Destroy();
}

void KrelActor::OnDestroy()
{
    RemoveHealthBar();
    StopPersistentFX();
}

bool KrelActor::IsSpell() const
{
    return data->GetMoveType() == MovementTypes::SPELL;
}

KrelActor* KrelActor::Target() const
{
    return ActorRegistry::Existing() ? ActorRegistry::Existing()->GetActor(agent.TargetID()) : nullptr;
}

void KrelActor::ToggleRenders(bool show)
{
    KrelUtils::ToggleRenders(Object(), show);
}

void KrelActor::FollowStatus()
{
    const int shield = agent.Shield(), health = agent.Health();
    if (shield != shownShield || health != shownHealth) {
        shownShield = shield;
        shownHealth = health;
        if (UI::HealthBarBaseController* shown = bar.Get())
            shown->OnHpUpdate(shield, health);
        if (animControl && data->health > 0)
            AnimControl()->OnAIEvent(
                {agentIndex, AIEventTypes::HEALTH_PERCENT, static_cast<int>(100LL * health / data->health)});
    }
    if (agent.ProgramIndex() == AIAgent::DEATH)
        RemoveHealthBar();
    if (heldStatus && agent.TicksLeft(*heldStatus) <= 0)
        StopPersistentFX();
    if (animControl && !ActorManager::IsCatchingUp())
        for (const CustomFXConfig& config : AnimControl()->statusConfigs)
            ApplyPersistent(config);
}

void KrelActor::ShowPresentState()
{
    UpdateActorPositionImmediate();
    isMoving = KrelAnimator::AgentIsMoving(agent);
    if (isMoving)
        StartMoving();
    if (!bar && !IsSpell() && agent.ProgramIndex() != AIAgent::DEATH)
        AddHealthBar();
    FollowStatus();
    KrelAnimator* rules = AnimControl();
    if (!rules)
        return;
    rules->StopPersistentEffects();
    if (rules->startSleeping && rules->Anim() && agent.ProgramIndex() == AIAgent::ACT && agent.AIState() != 0) {
        rules->Anim()->ResetTrigger("sleep");
        rules->Anim()->ResetTrigger("awake");
        rules->Anim()->Play("an_chr_idle_default");
        SetBool("awake_idle", true);
    }
    rules->OnAIEvent({agentIndex, AIEventTypes::RESTORE_ACTOR, agent.AIState()});
    for (const StatusEffect& status : StatusEffects::All())
        if (status.start && agent.TicksLeft(status) > 0)
            rules->OnAIEvent({agentIndex, *status.start, {}});
}

void KrelActor::SetAside()
{
    ToggleRenders(false);
    RemoveHealthBar();
    StopPersistentFX();
    if (animControl)
        AnimControl()->SetActive(false);
}

void KrelActor::AddHealthBar()
{
    if (UI::HealthBars* bars = UI::HealthBars::Existing())
        bar = bars->AddHealthBar(*this);
}

// The bar goes back to its pool and may serve another actor at once, so the handle is cleared first.
void KrelActor::RemoveHealthBar()
{
    UI::HealthBarBaseController* shown = std::exchange(bar, {}).Get();
    if (shown && UI::HealthBars::Existing())
        UI::HealthBars::Existing()->RemoveHpBar(*shown);
}

void KrelActor::ApplyPersistent(const CustomFXConfig& config)
{
    const StatusEffect* status = config.status;
    const int longest = heldStatus ? agent.TicksLeft(*heldStatus) : 0;
    if (IsSpell() || agent.ProgramIndex() != AIAgent::ACT ||
        (status && (status == heldStatus || agent.TicksLeft(*status) <= longest)))
        return;
    if (status)
        StopPersistentFX();
    FX* effect = stateTracker.Get()->PlayCustomHit(
        config.useTeamForEC && team == 0 ? OpponentsEffect(config.effect) : config.effect, status != nullptr);
    if (status) {
        persistentFX = effect;
        heldStatus = status;
    }
}

void KrelActor::StopPersistentFX()
{
    StopEffect(persistentFX);
    heldStatus = nullptr;
}

void KrelActor::StartAgro()
{
    if (!agro)
        return;
    agro.Get()->StartAgro();
    stateTracker.Get()->Play(KrelFXStateTracker::FXStateType::HIT);
}

void KrelActor::StartHighlight()
{
    if (stateTracker && !(agro && agro.Get()->IsShown()))
        stateTracker.Get()->Play(KrelFXStateTracker::FXStateType::HIGHLIGHT);
}

void KrelActor::FreezeAnimation()
{
    if (animControl)
        AnimControl()->FreezeAnimation();
    if (keyframeAnimator)
        KeyframeAnimator()->Stop();
}

void KrelActor::PlaySpawnAudio() const
{
    if (AudioManager::Existing() && !ActorManager::IsCatchingUp())
        AudioManager::Existing()->PlaySpawnAudio(data->dataID);
}

void KrelActor::Playfootstep() const
{
    if (AudioManager::Existing() && !ActorManager::IsCatchingUp())
        AudioManager::Existing()->PlayMovementAudio(data->dataID);
}

} // namespace Krel
