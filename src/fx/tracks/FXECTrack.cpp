/*
 * Starts child effects from events and keeps those with a name, so that they can be stopped later.
 * A spawn event finds a target, lets FXManager load the child on it, registers the child with the
 * track and plays it. The track holds handles only, since a child may end before it is stopped.
 * Stopping a child that has already ended does nothing.
 */
#include "fx/tracks/FXECTrack.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Setup.h"
#include "fx/FXManager.h"
#include "fx/projectiles/FXProjectile.h"

using namespace Engine;

namespace {

const ComponentClasses<FXECTrack> childTrackClass;
const FXEventRegistration<FXSpawnECEvent, FXECTrack> spawnChildEventClass;
const FXEventRegistration<FXStopECEvent, FXECTrack> stopChildEventClass;

// A pooled effect that has ended is still there, but switched off.
FX* RunningChild(const Handle<FX>& handle)
{
    return handle && handle.Get()->Object().IsActive() ? handle.Get() : nullptr;
}

void StopChild(const Handle<FX>& handle)
{
    if (FX* child = RunningChild(handle))
        child->StopForGood();
}

} // namespace

void FXECTrack::RegisterFXInstance(const std::string& instanceId, FX& child)
{
    // A new name gets an empty entry here, and one whose effect has ended counts as free. If the
    // name's effect is still running, the newcomer plays on without being listed, so neither a
    // stop event nor the end of the track stops it.
    if (Handle<FX>& entry = activeFX[instanceId]; !RunningChild(entry))
        entry = &child;
}

void FXECTrack::UnRegisterFXInstance(const std::string& instanceId)
{
    // The entry leaves the map before its effect is stopped, so the name is free again by then.
    if (const auto entry = activeFX.extract(instanceId))
        StopChild(entry.mapped());
}

void FXECTrack::ClearPrefab()
{
    FXTrack::ClearPrefab();
    // The map is emptied first, so the loop isn't disturbed if stopping a child reaches this track
    // again.
    for (const auto& [instanceId, child] : std::exchange(activeFX, {}))
        StopChild(child);
}

void FXECTrack::Preload()
{
    if (srcPrefab)
        FXManager::Instance().PreloadFX(srcPrefab.Get()->Root().name);
    for (const FXSpawnECEvent* event : GetEventsFromTrack<FXSpawnECEvent>())
        FXManager::Instance().PreloadFX(event->EC_ID);
}

SceneObject* FXSpawnECEvent::FindTarget(const FXBase& effect) const
{
    // TARGET matters only in a move. There it needs a projectile target, and without one, as in a
    // preview, no child starts. In other effects TARGET finds the same object as SOURCE.
    if (const auto* move = dynamic_cast<const Move*>(&effect); move && instanceTransform == EC_SOURCE::TARGET) {
        const FXHitData* hit = Setup::fromMenu ? move->ProjectileTarget() : nullptr;
        return hit ? hit->target.Get() : nullptr;
    }
    const auto* piece = dynamic_cast<const FXProjectile*>(&effect);
    return piece ? piece->userData.Get() : effect.targetEntity.Get();
}

void FXSpawnECEvent::StartEvent()
{
    const FXBase* effect = parentTrack->parentContainer.Get();
    if (EC_ID.empty() || !effect)
        return;
    if (effect->FXECStart)
        EC_ID = effect->FXECStart(EC_ID);
    SceneObject* target = FindTarget(*effect);
    FX* child = target ? FXManager::Instance().LoadFX(EC_ID, *target, Tzor::AssetStorage::TEMPORARY, true) : nullptr;
    if (!child)
        return;

    // A child of an FX is updated in the same way as its parent. This and the preview setting must
    // be in place before Play.
    if (dynamic_cast<const FX*>(effect))
        child->useStandardUpdate = effect->useStandardUpdate;
    if (auto* track = dynamic_cast<FXECTrack*>(parentTrack); track && !instanceId.empty())
        track->RegisterFXInstance(instanceId, *child);
    if (!Setup::fromMenu)
        child->EnablePreview(true);
    child->Play();
}

void FXStopECEvent::StartEvent()
{
    if (auto* track = dynamic_cast<FXECTrack*>(parentTrack))
        track->UnRegisterFXInstance(instanceId);
}
