/*
 * Drives point lights and lens flares on a track's instance. Both start dark, are switched by
 * events and go dark again on a reset. A light runs on its own controller once it is enabled,
 * whereas a flare is recomputed in each UpdateTrack from the track's curves. Both kinds of track
 * are tied to a setting of the render profile when they are created.
 */
#include "fx/tracks/FXLightTracks.h"

#include "engine/scene/ComponentClass.h"
#include "fx/FXGlobals.h"
#include "fx/effects/FXBase.h"
#include "fx/tracks/ProfileGate.h"
#include "particles/LensFlare.h"
#include "render/RenderGlobals.h"
#include "render/lights/PointLightController.h"

using Engine::LensFlare;

namespace {

const Engine::ComponentClasses<FXDynamicLightTrack, FXFlareTrack> lightTrackClasses;
const FXEventRegistration<FXDynamicLightEvent, FXDynamicLightTrack> lightEventClass;
const FXEventRegistration<FXEnableFlareEvent, FXFlareTrack> flareEventClass;

void EnableFlare(const FXTrack& track, bool enabled)
{
    if (auto* flare = track.OnInstance<LensFlare>())
        flare->SetEnabled(enabled);
}

} // namespace

void FXDynamicLightTrack::OnCreate()
{
    FXTrack::OnCreate();
    GateByProfile(*this, &RenderProfile::fxPointLights);
}

void FXDynamicLightTrack::Initialize()
{
    FXTrack::Initialize();
    auto* light = OnInstance<PointLightController>();
    if (!light)
        return;
    // An instance may come back from the pool with old values, so its timers and intensity are
    // cleared, and it stands still until an event enables it.
    light->updateLight = false;
    light->ResetTimers();
    light->currentIntensity = 0;

    // A light from the pool may have lost its slot to a newer one while it waited, so it asks for a slot again.
    if (light->lightBucket == PointLightBucket::NONE) {
        light->hasBeenSetup = false;
        light->Setup();
    }
}

void FXDynamicLightTrack::Reset()
{
    FXTrack::Reset();
    Stop();
}

void FXDynamicLightTrack::Stop()
{
    if (auto* light = OnInstance<PointLightController>())
        light->SetEnabled(false);
}

void FXDynamicLightEvent::StartEvent()
{
    if (auto* light = parentTrack->OnInstance<PointLightController>()) {
        light->SetEnabled(lightEnabled);
        // The light's own update is switched together with the light, so a disabled light doesn't
        // run on through its timers.
        light->updateLight = lightEnabled;
    }
}

void FXDynamicLightEvent::UpdateEvent(float time)
{
    // While authoring, the light follows the effect's time, so it can be set to any moment: with a
    // trigger at 2 and the effect at 3 it is simulated at 1.
    if (auto* light = FXGlobals::isAuthoring ? parentTrack->OnInstance<PointLightController>() : nullptr)
        light->Simulate(time - TriggerTime);
}

void FXFlareTrack::OnCreate()
{
    FXTrack::OnCreate();
    GateByProfile(*this, &RenderProfile::fxFlare);
}

void FXFlareTrack::Initialize()
{
    // The old instance goes first, since a new one is made on each call. It is requested by the
    // name of the effect's object, or of the track's own object if there is no effect.
    ClearPrefab();
    MakeInstance((parentContainer ? parentContainer.Get()->Object() : Object()).name);
    EnableFlare(*this, false);
}

void FXFlareTrack::Reset()
{
    FXTrack::Reset();
    Stop();
}

void FXFlareTrack::UpdateTrack(float time)
{
    if (!isActive || !prefabInstance)
        return;
    FXTrack::UpdateTrack(time);
    auto* flare = OnInstance<LensFlare>();
    // Progress may give no value; the flare then keeps its last look.
    const auto progress = Progress(time);
    if (!flare || !progress || !RenderGlobals::Existing())
        return;
    // All three curves are read at the same point, held between 0 and 1.
    const float n = Engine::Clamp01(*progress);
    flare->globalScale = scaleContribution.Evaluate(n);
    flare->globalBrightness = brightnessContribution.Evaluate(n);
    // The brightness replaces the gradient's own alpha: at brightness 0.5 the tint has alpha 0.5,
    // whatever the gradient says.
    flare->globalTint = tintGradient.Evaluate(n).WithAlpha(flare->globalBrightness);
}

void FXFlareTrack::Stop()
{
    EnableFlare(*this, false);
}

void FXFlareTrack::ClearPrefab()
{
    // The flare can only be reached through the instance, so it is switched off before the base
    // class clears that.
    Stop();
    FXTrack::ClearPrefab();
}

void FXEnableFlareEvent::StartEvent()
{
    EnableFlare(*parentTrack, flareEnabled);
}

void FXEnableFlareEvent::ResetEvent()
{
    // A reset darkens the flare whatever flareEnabled says.
    EnableFlare(*parentTrack, false);
}
