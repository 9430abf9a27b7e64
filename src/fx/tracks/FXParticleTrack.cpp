/*
 * Drives the particle system of a track's instance through events and through the end of its
 * effect. A spawn event places the instance, simulates a first moment and plays the system; a
 * reset event empties it or ends its emission. Stop changes settings on the instance, so
 * Initialize copies them back from the template before the next use. For beams, the target and the
 * stretch values go to the instance's placement, either when its info is finalized or later
 * through SetTargetTransform.
 */
#include "fx/tracks/FXParticleTrack.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"
#include "fx/effects/AttackEffect.h"
#include "fx/effects/FX.h"
#include "particles/ParticleSystem.h"

using namespace Engine;

namespace {

const ComponentClasses<FXParticleTrack> particleTrackClass;
const FXEventRegistration<FXSpawnParticleEvent, FXParticleTrack> spawnParticleEventClass;
const FXEventRegistration<FXResetParticleEvent, FXParticleTrack> resetParticleEventClass;

constexpr float FIRST_MOMENT = 0.001f; // seconds; simulating them emits the bursts at time 0

// Sets `emission` and `loop` of an instance from the pool back to its template's values, since stopping changes them.
void RestoreEmission(const SceneObject& instance, const SceneObject& original)
{
    auto* system = instance.GetExact<ParticleSystem>();
    if (const auto* authored = system ? original.GetExact<ParticleSystem>() : nullptr) {
        system->emission = authored->emission;
        system->loop = authored->loop;
    }
    // Children are paired by index, and only as far as both sides have them: with 3 in the
    // instance and 2 in the template, the third keeps its values.
    for (int i = 0; i < std::min(instance.ChildCount(), original.ChildCount()); i++)
        RestoreEmission(instance.Child(i), original.Child(i));
}

} // namespace

void FXParticleTrack::Initialize()
{
    FXTrack::Initialize();
    if (prefabInstance && srcPrefab)
        RestoreEmission(*prefabInstance.Get(), srcPrefab.Get()->Root());
}

void FXParticleTrack::Reset()
{
    FXTrack::Reset();
    if (auto* system = OnInstance<ParticleSystem>()) {
        // Stopping alone would leave the living particles in place, so they are cleared as well.
        system->Stop();
        system->Clear();
    }
}

void FXParticleTrack::Stop()
{
    auto* system = OnInstance<ParticleSystem>();
    // The class is compared exactly, so a parent of a class derived from FX doesn't count as an
    // FX, and stopOnExit decides.
    if (!system || !(stopOnExit || (parentContainer && parentContainer.Get()->Class() == typeid(FX))))
        return;
    // These are the two flags that RestoreEmission sets back when the instance is used again.
    system->ForEachLayer([](ParticleSystem& layer) { layer.loop = layer.emission = false; });
    system->Stop();
    if (clear)
        system->Clear();
}

bool FXParticleTrack::HasLiveParticles() const
{
    const auto* system = OnInstance<ParticleSystem>();
    return system && system->IsAlive();
}

bool FXParticleTrack::IsPlaying() const
{
    const auto* system = OnInstance<ParticleSystem>();
    // A stopped system still counts as playing while it has living particles, so after a Stop
    // without `clear` this stays true until they are gone.
    return system && (system->IsPlaying() || system->IsAlive());
}

FXTransform& FXParticleTrack::AddPlacement(SceneObject& instance) const
{
    // SetTargetTransform later looks up this component on the instance.
    return instance.Add<FXParticleTransform>();
}

void FXParticleTrack::FinalizeTransformInfo(FXTransformInfo& info)
{
    info.targetEnum = targetEnum;
    SetParticleTarget(info);
}

void FXParticleTrack::SetParticleTarget(FXTransformInfo& info) const
{
    // If the parent is missing or isn't a Move, the info receives only targetEnum here.
    const auto* move = dynamic_cast<const Move*>(parentContainer.Get());
    if (!move)
        return;
    if (Setup::fromMenu) {
        const FXHitData* hit = move->ProjectileTarget();
        // Without a hit, the stretch values aren't passed on either, because CopyStretch comes
        // after this return.
        if (!hit)
            return;
        if (SceneObject* aim = FindBone("target", hit->target.Get()))
            info.targetTransform = aim;
    }
    CopyStretch(info);
}

void FXParticleTrack::SetTargetTransform(SceneObject* target)
{
    auto* placement = OnInstance<FXParticleTransform>();
    if (targetEnum != FXTransformTarget::TARGET || !placement)
        return;
    placement->Info().targetTransform = target;
    // Copied here too, since a track without a Move didn't get these values from
    // SetParticleTarget.
    CopyStretch(placement->Info());
}

void FXParticleTrack::CopyStretch(FXTransformInfo& info) const
{
    info.autoScale = autoScale;
    info.scaleOffset = scaleOffset;
    info.scaleMultiplier = scaleMultiplier;
}

void FXSpawnParticleEvent::StartEvent()
{
    // Set before the early return, so that UpdateEvent measures from the trigger even if the
    // system is already playing.
    lastTime = TriggerTime;
    auto* system = parentTrack->OnInstance<ParticleSystem>();
    if (!system || system->IsPlaying())
        return;
    // The instance is placed before Simulate emits the first particles, since these may stay where they start.
    if (auto* placement = parentTrack->OnInstance<FXTransform>())
        placement->CheckLock();
    // Stop and ResetEvent switch emission off. It must be on again before Simulate, or the first
    // moment would emit nothing.
    system->emission = true;
    system->Simulate(FIRST_MOMENT);
    system->Play();
}

void FXSpawnParticleEvent::UpdateEvent(float time)
{
    // Only while authoring does the event advance the system itself, by the time since the last
    // call.
    if (!FXGlobals::isAuthoring)
        return;
    // Going from 0.5 to 0.6 simulates 0.1 seconds. Going back from 0.6 to 0.4 gives a step of 0
    // instead of a negative one, and lastTime follows to 0.4.
    if (auto* system = parentTrack->OnInstance<ParticleSystem>())
        system->Simulate(std::max(time - lastTime, 0.f), true, false);
    lastTime = time;
}

// The system is stopped and emptied: a paused burst would hang in the air, and keep its effect from ending.
void FXSpawnParticleEvent::ResetEvent()
{
    LogInfo("FXSpawnParticleEvent: Reset Event");
    if (auto* placement = parentTrack->OnInstance<FXTransform>())
        placement->Clear();
    if (auto* system = parentTrack->OnInstance<ParticleSystem>()) {
        system->emission = false;
        system->Stop();
        system->Clear();
    }
}

void FXResetParticleEvent::StartEvent()
{
    auto* system = parentTrack->OnInstance<ParticleSystem>();
    if (system && clearParticle)
        system->Clear();
    // Only emission ends: `loop` stays as it is, and living particles remain unless they were
    // cleared just above.
    if (system && stopParticle)
        system->ForEachLayer([](ParticleSystem& layer) { layer.emission = false; });
}
