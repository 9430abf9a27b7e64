/*
 * Gives an effect a minimum length: it is taken over when playing starts, and time runs on after
 * playing so that it can pass.
 */
#include "fx/projectiles/FXProjectile.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<FXProjectile> projectileClass;

void FXProjectile::SetTarget(Engine::SceneObject* target, Engine::SceneObject* data)
{
    targetEntity = target;
    userData = data;
}

void FXProjectile::SetFXState(FXState state)
{
    if (state == FXState::PLAYING)
        fxLength = projectileLength;
    FXBase::SetFXState(state);
}

void FXProjectile::UpdateState(float dt)
{
    if (currentState == FXState::PLAYING)
        Advance(dt);
    else if (currentState == FXState::WAIT_AFTER_PLAYING)
        currentTime += dt;
}

bool FXProjectile::HasFinished()
{
    // A negative fxLength sets no minimum, so the tracks alone decide.
    return !(fxLength >= 0 && currentTime < fxLength) && !AnyActiveTrack(&FXTrack::IsPlaying);
}
