#pragma once
// A piece of a projectile, in flight or at the impact: the root of a template in fx_bundle/Projectiles/. Its flight
// (FXProjectileTest) plays and advances it, and takes it away once it has finished.

#include "fx/effects/FXBase.h"

class FXProjectile final : public FXBase
{
public:
    float projectileLength = -1;                  // seconds, or -1 for none; for a flight piece, the time of flight
    Engine::Handle<Engine::SceneObject> userData; // for a hit piece: the unit that was hit

    void SetTarget(Engine::SceneObject* target, Engine::SceneObject* data);

    void SetFXState(FXState state) override;
    void UpdateState(float dt) override;
    bool HasFinished() override; // true when its length is over, and no clip or particle system plays

    template <class F> static void Fields(F& f)
    {
        FXBase::Fields(f);
        f("projectileLength", &FXProjectile::projectileLength);
    }
};
