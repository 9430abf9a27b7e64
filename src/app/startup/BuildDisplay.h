#pragma once
// A label with the build's name. A tap in its corner of the boot scene shows or hides it. It stays across scenes.

#include "canvas/text/Label.h"

namespace Tzor::Trevane {

class BuildDisplay : public Engine::Component
{
public:
    void Toggle();

    template <class F> static void Fields(F& f)
    {
        f("label", &BuildDisplay::label);
        f.Method("Toggle", &BuildDisplay::Toggle);
    }

private:
    void OnCreate() override { Object().keptAcrossScenes = true; }

    Engine::Handle<Engine::Label> label; // on a canvas whose units are pixels
};

} // namespace Tzor::Trevane
