/*
 * Takes an effect through its states until its object is destroyed or pooled. A looping effect
 * stays in WAIT_AFTER_PLAYING after its first pass, where only its time wraps; its tracks don't
 * begin again. Clearing `loop` is what lets it end.
 */
#include "fx/effects/FX.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Setup.h"
#include "fx/FXManager.h"
#include "fx/FXPoolManager.h"

static const Engine::ComponentClasses<FX> fxClass;

void FX::UpdateState(float dt)
{
    switch (currentState) {
    case FXState::IDLE:
        UpdateIdle(dt);
        break;
    case FXState::PLAYING:
        Advance(dt);
        if (fxLength <= currentTime)
            SetFXState(FXState::WAIT_AFTER_PLAYING);
        break;
    case FXState::WAIT_AFTER_PLAYING:
        if (HasFinished()) {
            Tell("OnFXEvent", {});
            if (!loop && Setup::fromMenu) {
                End();
                return;
            }
        }
        Advance(dt);
        // With a length of 2, a time of 2.1 becomes 0.1. A length of -1 gives 0.
        if (loop && currentTime >= fxLength)
            currentTime = std::max(std::min(currentTime - fxLength, fxLength), 0.f);
        break;
    }
}

void FX::End()
{
    if (!Listens()) // a listener of the last event may have destroyed the effect
        return;
    if (!isPooled) {
        Object().Destroy();
        return;
    }
    // Also removes the effect from FXManager's list, before the pool can hand it to another target.
    DestroyAssets();
    FXPoolManager::GiveBack(&Object());
}

bool FX::HasFinished()
{
    if (!targetEntity && currentState != FXState::IDLE) {
        // UpdateState tests `loop` after this call, so an effect without a target ends in the same
        // update.
        loop = false;
        return true;
    }
    return !AnyActiveTrack(&FXTrack::HasLiveParticles);
}

void FX::Stop()
{
    FXBase::Stop();
    SetFXState(FXState::WAIT_AFTER_PLAYING);
}

void FX::StopForGood()
{
    // Comes before Stop, which would otherwise leave the effect looping.
    loop = false;
    Stop();
    if (FXManager* manager = FXManager::Existing())
        manager->LetReplace(*this);
}

void FX::DestroyAssets()
{
    if (FXManager* manager = FXManager::Existing())
        manager->ClearActiveFXReference(*this);
    FXBase::DestroyAssets();
}

void FX::SetScale(float s)
{
    // Calls add up: dividing by 2 twice leaves a quarter of the scale.
    ForEachTrack([s](FXTrack& track) {
        if (track.prefabInstance)
            track.transformInfo.scale /= s;
    });
}
