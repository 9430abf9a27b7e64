#pragma once
// Spins its object clockwise about its own z axis.

#include "animation/Curve.h"
#include "engine/scene/Codecs.h"
#include "render/lights/LoopMode.h"

class RotateTween : public Engine::Component
{
public:
    float rotateSpeed = 1;                            // degrees a second where the curve is 1
    Engine::Curve curve = Engine::Curve::Constant(1); // over one second, again and again

    template <class F> static void Fields(F& f)
    {
        f("rotateSpeed", &RotateTween::rotateSpeed);
        f("curve", &RotateTween::curve);
    }

private:
    void OnUpdate() override;

    LoopTimer cycle;
};
