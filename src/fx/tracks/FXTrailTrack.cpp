/*
 * Lets events switch a trail on and off, while Initialize empties it and Stop, Reset and
 * ClearPrefab end its emission.
 */
#include "fx/tracks/FXTrailTrack.h"

#include "engine/scene/ComponentClass.h"
#include "fx/tracks/ProfileGate.h"
#include "particles/TrailRenderer.h"

using Engine::TrailRenderer;

static const Engine::ComponentClasses<FXTrailTrack> trailTrackClass;
static const FXEventRegistration<FXTrailEvent, FXTrailTrack> trailEventClass;

void FXTrailTrack::OnCreate()
{
    FXTrack::OnCreate();
    // The search is case-sensitive and finds "Low" anywhere in the text, so "VeryLow" also turns
    // the track off.
    GateByProfile(*this,
                  [](const RenderProfile& profile) { return profile.fxTrails.find("Low") == std::string::npos; });
}

void FXTrailTrack::Initialize()
{
    FXTrack::Initialize();
    if (auto* trail = OnInstance<TrailRenderer>())
        trail->Clear();
}

void FXTrailTrack::Reset()
{
    FXTrack::Reset();
    Stop();
}

void FXTrailTrack::Stop()
{
    // The points already laid aren't cleared here; Initialize does that.
    if (auto* trail = OnInstance<TrailRenderer>())
        trail->emit = false;
}

void FXTrailTrack::ClearPrefab()
{
    Stop();
    FXTrack::ClearPrefab();
}

void FXTrailEvent::StartEvent()
{
    auto* trail = parentTrack->OnInstance<TrailRenderer>();
    if (!trail)
        return;
    trail->emit = emit;
    // Switching the trail off leaves its lifetime as it is.
    if (emit)
        trail->lifetime = lifeTime;
}
