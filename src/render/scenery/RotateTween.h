#pragma once
// Spins its object clockwise about its own z axis.

#include "animation/Curve.h"
#include "engine/scene/Codecs.h"
#include "render/lights/LoopMode.h"

class RotateTween : public Engine::Component
{
public:
    float rotateSpeed = 1;                            // degrees in each second while the curve is 1
    Engine::Curve curve = Engine::Curve::Constant(1); // a factor on the speed; the curve lasts one second and repeats

    template <class F> static void Fields(F& f)
    {
        f("rotateSpeed", &RotateTween::rotateSpeed);
        f("curve", &RotateTween::curve);
    }

private:
    void OnUpdate() override;

    LoopTimer cycle;
};
