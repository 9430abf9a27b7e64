#pragma once
// An effect that is neither a move nor a projectile, such as a hit or a burst on a screen. FXManager advances it. An FX
// that doesn't loop ends when its length is over and its particles are gone; its object is then destroyed or goes back
// to the pool.

#include "fx/effects/FXBase.h"

class FX : public FXBase
{
public:
    float length = -1; // seconds
    bool loop = true;

    void UpdateState(float dt) override;
    void Stop() override;
    void StopForGood(); // stops even an effect that loops; its particles may still fade
    void DestroyAssets() override;

    // True once the particles or the target are gone. If the target is gone, a looping effect also stops looping.
    bool HasFinished() override;

    void SetScale(float s); // divides the scale of what the tracks show by `s`

    template <class F> static void Fields(F& f)
    {
        FXBase::Fields(f);
        f("length", &FX::length);
        f("loop", &FX::loop);
    }

private:
    void OnCreate() override { fxLength = length; }
    float OwnLength() const override { return length; }
    bool StopsAtItsLength() const override { return !loop; }
    void End();
};
