/*
 * Loads a ring, scales it to a reach and moves it below the object it follows in each late update.
 * Once it is registered with an actor, the actor's events decide its end: a spawn turns it into a
 * timer or removes it, damage plays a last animation, and death or deactivation removes it at
 * once. A ring that has only followed a ghost stays where it is when the ghost vanishes, until its
 * holder cleans it up.
 */
#include "arena/indicators/UnitRangeIndicatorController.h"

#include "animation/AnimatorExtension.h"
#include "arena/actors/KrelActor.h"
#include "battle/clock/ActorManager.h"
#include "engine/scene/ComponentClass.h"
#include "graphics/cameras/Renderer.h"
#include "simulation/agents/AIAgent.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel {

using namespace Tzor::Simulation;

static const Engine::ComponentClasses<UnitRangeIndicatorController> rangeIndicatorClass;

UnitRangeIndicatorController* UnitRangeIndicatorController::Create(std::string_view name, std::optional<int> team)
{
    auto* ring = UIPrefabsManager::Load<UnitRangeIndicatorController>(
        fmt::format("Krel/1.0_Battle/Indicators/pf_ui_indicator_{}", name.empty() ? "spell_base" : name));
    if (ring && team)
        for (auto* renderer : ring->Object().GetAllBelow<Engine::Renderer>(Engine::Search::ALL))
            renderer->properties.SetColor("_Tint", ::UI::UIColorsHelper::SideColors(*team == 0).textColor);
    return ring;
}

void UnitRangeIndicatorController::Init(float diameter, bool spawnPreview)
{
    if (!adjust || !indicatorRect)
        return;
    // The rect is one tile wide at scale 1, so the diameter serves directly as the scale: 5 makes
    // it five tiles wide. The height stays at 1.
    indicatorRect.Get()->SetScale({diameter, 1, diameter});
    if (spawnPreview)
        indicatorRect.Get()->SetRotation(Engine::NO_ROTATION);
}

void UnitRangeIndicatorController::Follow(Engine::SceneObject& object)
{
    followed = &object;
    // Moves the ring at once, so that it doesn't wait for the next late update at its old place.
    OnLateUpdate();
}

void UnitRangeIndicatorController::OnLateUpdate()
{
    // The factor sets the height to 0 and keeps the rest: an object at (3, 2, 5) puts the ring at
    // (3, 0, 5). If the object is gone, a ring with an actor ends too, unless its last animation
    // is running and will end it.
    if (followed)
        Object().SetWorldPosition(followed.Get()->WorldPosition() * glm::vec3(1, 0, 1));
    else if (hasActor && !isPlayingOut)
        CleanUp();
}

void UnitRangeIndicatorController::Toggle(bool on)
{
    if (indicatorRect)
        indicatorRect.Get()->SetActive(on);
}

void UnitRangeIndicatorController::RegisterRangeIndicator(KrelActor& owner)
{
    actor = &owner;
    hasActor = true;
    owner.onAgentEvent.Add({this, &UnitRangeIndicatorController::OnAIEvent});
    Follow(owner.Object());
    // The ring may come from a placement preview that had hidden it.
    Toggle(true);
    if (owner.Team() == 1)
        Object().SetEulerAngles({0, 180, 0});
}

void UnitRangeIndicatorController::OnAIEvent(const AIEvent& event)
{
    using enum AIEventTypes;
    const AIEventTypes type = event.eventType;
    // Only a spell whose ring isn't marked for removal on deploy gets the chance of a timer. For
    // other actors, the spawn ends the ring.
    if (type == SPAWN && actor && actor.Get()->Data().agentType == AgentData::SPELL && !removeOnDeploy)
        ValidateSpellTimer();
    else if (type == SPAWN || type == DEATH || type == DEACTIVATE)
        CleanUp();
    else if (type == DAMAGE)
        StartPlayOutToDeath();
}

void UnitRangeIndicatorController::ValidateSpellTimer()
{
    const KrelActor* owner = actor.Get();
    // During catching up, or without any lifetime, the ring stays as it is.
    if (!owner || ActorManager::IsCatchingUp() || (owner->Data().lifetime < 1 && owner->Data().instantLifetime < 1))
        return;
    if (spellDropArea)
        spellDropArea.Get()->SetActive(false);
    if (!showClock)
        return;
    // The lifetime of a unit begins when it has been deployed.
    if (owner->Agent().ProgramIndex() == AIAgent::DEPLOY)
        return;
    // Lifetimes are in milliseconds: 4500 gives 4.5 s.
    const float seconds = owner->Data().lifetime / 1000.f;
    // With its own timer the ring lives on, and clearing showClock keeps a later call from
    // starting the countdown again. Otherwise a separate timer takes over at the actor's position
    // and the ring is removed.
    if (SpawnIndicatorController* own = radialTimer.Get()) {
        own->Object().SetActive(true);
        own->ShowSpawn(seconds, Engine::Color::White());
        showClock = false;
        return;
    }
    SpawnIndicatorController::ShowAt(SpawnIndicatorController::SPELL_TIMER, owner->Object().WorldPosition(), seconds,
                                     owner->Team() == 1);
    CleanUp();
}

void UnitRangeIndicatorController::StartPlayOutToDeath()
{
    // An actor can deal damage repeatedly; only the first event starts the animation.
    if (!std::exchange(isPlayingOut, true))
        StartRoutine(PlayOut());
}

Engine::Routine UnitRangeIndicatorController::PlayOut()
{
    co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(anim, "SpellDropCast");
    CleanUp();
}

} // namespace Krel
