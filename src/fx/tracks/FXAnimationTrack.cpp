/*
 * Plays a figure's clip in two ways. Initialize lets the ClipPlayer run it, while the event leaves
 * the player alone and samples its clip directly at the effect's time. The flag isAnimPlaying
 * joins event and track: StartEvent raises it, UpdateEvent lowers it at the clip's end, and
 * resetting or clearing lowers it early.
 */
#include "fx/tracks/FXAnimationTrack.h"

#include "animation/ClipPlayer.h"
#include "engine/scene/ComponentClass.h"
#include "fx/FXGlobals.h"
#include "particles/ParticleSystem.h"
#include "render/Layers.h"
#include "render/materials/MaterialOverrideMixer.h"

using namespace Engine;

static const ComponentClasses<FXAnimationTrack> animationTrackClass;
static const FXEventRegistration<FXPlayAnimationEvent, FXAnimationTrack> playAnimationEventClass;

void FXAnimationTrack::Initialize()
{
    FXTrack::Initialize();
    if (!prefabInstance)
        return;
    for (Renderer* renderer : prefabInstance.Get()->GetAllBelow<Renderer>(Search::ALL)) {
        // Objects with a particle system keep their own layer and get no team colour.
        if (renderer->Object().Get<ParticleSystem>())
            continue;
        renderer->Object().layer = Layers::Character;
        if (useActorRenderer != -1)
            MaterialOverrideMixer::SetTeam(renderer, useActorRenderer);
    }

    auto* player = OnInstance<ClipPlayer>();
    if (!player || !player->clip)
        return;
    player->autoPlay = false;
    player->SetWrap(WrapMode::ONCE);
    player->Replay();
    // While authoring, the figure stays after its clip, so that it can still be looked at and
    // sampled.
    if (destroyOnAnimFinish && !FXGlobals::isAuthoring)
        CallAfter(player->clip.Get()->length, &FXAnimationTrack::StopAndCleanUpAnimation);
}

void FXAnimationTrack::Reset()
{
    FXTrack::Reset();
    isAnimPlaying = false;
}

// Cancels the call that would end this instance's animation: by then the track may have another instance.
void FXAnimationTrack::ClearPrefab()
{
    StopTimedCalls();
    isAnimPlaying = false;
    FXTrack::ClearPrefab();
}

void FXAnimationTrack::StopAndCleanUpAnimation()
{
    if (auto* player = OnInstance<ClipPlayer>())
        player->Stop();
    isAnimPlaying = false;
    // ClearPrefab also cancels the timed calls, so an early call of this method leaves none
    // pending.
    if (!FXGlobals::isAuthoring)
        ClearPrefab();
}

void FXPlayAnimationEvent::StartEvent()
{
    if (const auto* player = parentTrack->OnInstance<ClipPlayer>(); player && player->clip && Track())
        Track()->isAnimPlaying = true;
}

void FXPlayAnimationEvent::UpdateEvent(float time)
{
    FXAnimationTrack* track = Track();
    if (!track || !track->isAnimPlaying)
        return;
    const auto* player = track->OnInstance<ClipPlayer>();
    const Clip* clip = player ? player->clip.Get() : nullptr;
    // With a trigger at 1.5 and the effect at 2.0, the clip is sampled at 0.5. Sampling comes
    // before the end is tested, so the update that reaches the end still poses the figure once.
    if (clip)
        clip->Sample(player->Object(), time - TriggerTime);
    track->isAnimPlaying = clip && time - TriggerTime < clip->length;
}

void FXPlayAnimationEvent::ResetEvent()
{
    if (FXAnimationTrack* track = Track())
        track->isAnimPlaying = false;
}
