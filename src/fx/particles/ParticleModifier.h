#pragma once
// Switches the particle system on its object off at some levels of detail. It checks the device's level once, when it
// is created.

#include "engine/scene/Component.h"

class ParticleModifier final : public Engine::Component
{
public:
    bool high = true; // whether the system is shown on devices of this level
    bool medium = true;
    bool low = true;

    void Refresh();

    template <class F> static void Fields(F& f)
    {
        f("high", &ParticleModifier::high);
        f("medium", &ParticleModifier::medium);
        f("low", &ParticleModifier::low);
        f.Method("Refresh", &ParticleModifier::Refresh);
    }

private:
    void OnCreate() override { Refresh(); }
    void Remove();
};
