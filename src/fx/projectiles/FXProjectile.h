#pragma once
// The effect of a projectile's flight or of its impact ("flight piece" and "hit piece"), on the root of a template in
// fx_bundle/Projectiles/. The projectile itself is an FXProjectileTest, which plays and advances this effect, and
// removes it when it has finished.

#include "fx/effects/FXBase.h"

class FXProjectile final : public FXBase
{
public:
    float projectileLength = -1;                  // seconds, or -1 for none; for a flight piece, the time of flight
    Engine::Handle<Engine::SceneObject> userData; // for a hit piece: the unit that was hit

    void SetTarget(Engine::SceneObject* target, Engine::SceneObject* data);

    void SetFXState(FXState state) override;
    void UpdateState(float dt) override;
    bool HasFinished() override; // true once projectileLength is over and no clip or particle system plays

    template <class F> static void Fields(F& f)
    {
        FXBase::Fields(f);
        f("projectileLength", &FXProjectile::projectileLength);
    }
};
