#pragma once
// The player's language in labels. A label needs no component for that: the keys in what a template wrote, `text:
// ID_BUTTON_CONTINUE`, are translated when it is first shown. This one is for a key that code changes, and for the font
// of a language that brings its own, in the bundle "Localization/LANGUAGE_Bundle".

#include "engine/scene/Component.h"

namespace Krel {

class Localization : public Engine::Component
{
public:
    std::string locId; // a text with keys; empty leaves the label's text alone

    void Refresh(); // runs at its start

    // All labels of the scene, after the texts have changed.
    static void RefreshAll();

    template <class F> static void Fields(F& f) { f("locId", &Localization::locId); }

private:
    void OnStart() override { Refresh(); }
};

} // namespace Krel
