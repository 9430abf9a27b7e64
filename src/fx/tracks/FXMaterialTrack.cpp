/*
 * Gives the meshes of an effect's target another look by registering one shared property list with
 * a mixer on their objects. Initialize collects the mixers, UpdateTrack sends them the curve's
 * value, and UnRegisterMixers withdraws the list and forgets them. The track's own address is the
 * key by which a mixer knows this override.
 */
#include "fx/tracks/FXMaterialTrack.h"

#include "engine/scene/ComponentClass.h"
#include "fx/effects/FXBase.h"
#include "particles/ParticleSystem.h"
#include "render/RenderGlobals.h"

using namespace Engine;

static const ComponentClasses<FXMaterialTrack> materialTrackClass;

void FXMaterialTrack::Initialize()
{
    // Withdraws the registrations of an earlier run first, since the target may be another one
    // now.
    UnRegisterMixers();
    const SceneObject* target = parentContainer ? parentContainer.Get()->targetEntity.Get() : nullptr;
    if (!target)
        return;
    for (const Renderer* renderer : target->GetAllBelow<Renderer>()) {
        if (renderer->Object().Get<ParticleSystem>())
            continue;
        auto& mixer = renderer->Object().GetOrAdd<MaterialOverrideMixer>();
        mixer.RegisterNewOverride(this, propertyList);
        mixers.emplace_back(&mixer);
    }
    // Applies the curve's start at once instead of waiting for the next update.
    UpdateTrack(0);
}

void FXMaterialTrack::UpdateTrack(float time)
{
    FXTrack::UpdateTrack(time);
    const auto progress = Progress(time);
    if (!isActive || !progress || !RenderGlobals::Existing())
        return;
    // A progress of 1.2 counts as 1, so the curve is read at its end.
    const float n = Clamp01(*progress), mix = overrideMix.Evaluate(n);
    for (const auto& handle : mixers)
        if (MaterialOverrideMixer* mixer = handle.Get())
            mixer->SetOverrideMixAndNormalizedTime(this, mix, n);
}

void FXMaterialTrack::UnRegisterMixers()
{
    for (const auto& handle : mixers)
        if (MaterialOverrideMixer* mixer = handle.Get())
            mixer->UnregisterOverride(this, propertyList, fadeOutTime);
    mixers.clear();
}
