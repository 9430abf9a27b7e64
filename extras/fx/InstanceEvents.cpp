/*
 * Runs events on their track's instance, which they reach through parentTrack; without an
 * instance, or without an FXTransform for FXAttachEvent, they do nothing. Each registration names
 * the event's class together with the track classes it goes with.
 */
#include "extras/fx/InstanceEvents.h"

#include "foundation/FindObject.h"
#include "fx/tracks/FXLightTracks.h"
#include "fx/tracks/FXParticleTrack.h"
#include "fx/tracks/FXTrailTrack.h"

static const FXEventRegistration<FXAttachEvent, FXParticleTrack, FXDynamicLightTrack> attachEventClass;
static const FXEventRegistration<FXSetLayerEvent, FXParticleTrack, FXTrailTrack> setLayerEventClass;

void FXAttachEvent::StartEvent()
{
    if (auto* placement = parentTrack->OnInstance<FXTransform>())
        placement->SetEnabled(attach);
}

void FXSetLayerEvent::StartEvent()
{
    if (Engine::SceneObject* instance = parentTrack->prefabInstance.Get())
        Tzor::Trevane::Utils::SetLayer(*instance, layer, includeChildren);
}
