#pragma once
// Leaves the particle system on its object out on devices of some levels of detail. It decides once, when it is
// created.

#include "engine/scene/Component.h"

class ParticleModifier final : public Engine::Component
{
public:
    bool high = true; // whether it is shown at that level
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
