#pragma once
// Labels in the player's language. A template's `text: ID_BUTTON_CONTINUE` is translated without this component when
// the label is first shown. The component is needed if code changes the key. It also sets the font if the language has
// one of its own, in the bundle "Localization/LANGUAGE_Bundle".

#include "engine/scene/Component.h"

namespace Krel {

class Localization : public Engine::Component
{
public:
    std::string locId; // a key, or a text that contains keys; if empty, the label keeps its text

    void Refresh(); // also runs when the component starts

    // Translates all labels of the scene again, after the texts have changed.
    static void RefreshAll();

    template <class F> static void Fields(F& f) { f("locId", &Localization::locId); }

private:
    void OnStart() override { Refresh(); }
};

} // namespace Krel
