/*
 * Plays a move on its targets and keeps two counts: the hits fired and the projectiles in flight.
 * Play rewinds the first, and each hit takes the next index from it. HasFinished waits for the
 * second and for the particles.
 */
#include "fx/effects/AttackEffect.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"

static const Engine::ComponentClasses<Move> moveClass;

float Move::OwnLength() const
{
    return targetAnim ? targetAnim.Get()->length : 0;
}

const FXHitData* Move::ProjectileTarget() const
{
    return ProjectileIndex() < std::ssize(targetList) ? &targetList[ProjectileIndex()] : nullptr;
}

void Move::Play()
{
    currentHitEventIndex = 0;
    if (!targetList.empty() || !AnyActiveTrack(&FXTrack::NeedsHitTargets))
        FXBase::Play();
}

void Move::Play(float delaySeconds)
{
    StartRoutine(PlayDelayed(static_cast<int>(delaySeconds * FXEvent::FRAMES_PER_SECOND)));
}

Engine::Routine Move::PlayDelayed(int fixedSteps)
{
    for (int step = 0; step < fixedSteps; step++)
        co_await Engine::NextFixedStep();
    Play();
}

void Move::UpdateState(float dt)
{
    // Outside the game no animator poses the unit, so the move does it.
    if ((FXGlobals::isAuthoring || !Setup::fromMenu) && targetAnim && targetEntity)
        targetAnim.Get()->Sample(*targetEntity.Get(), currentTime);
    // Unlike in the base class, an idle move updates no tracks, even in a preview.
    if (currentState != FXState::IDLE)
        FXBase::UpdateState(dt);
}

bool Move::HasFinished()
{
    return projectilesInFlight < 1 && !AnyActiveTrack(&FXTrack::HasLiveParticles);
}

void Move::FireHitEvent()
{
    // Without a listener the hit still counts, so that later hits keep their own targets.
    if (listener && currentHitEventIndex < std::ssize(targetList))
        FireHitEvent(targetList[currentHitEventIndex]);
    else
        currentHitEventIndex++;
}

void Move::FireHitEvent(FXHitData& hit)
{
    // The index is set before the payload copies the hit; the first hit gets 0.
    hit.hitEventIndex = currentHitEventIndex++;
    Tell("OnFXHitEvent", {FXEventType::HIT, hit});
}
