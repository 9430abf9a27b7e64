#pragma once
// A plain button, without animation or sound.

#include "canvas/controls/Selectable.h"
#include "engine/events/Event.h"

namespace Engine {

class Button : public Selectable, public IPointerClickHandler
{
public:
    Event<> onClick;

    void OnPointerClick(PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        Selectable::Fields(f);
        f("onClick", &Button::onClick);
    }
};

} // namespace Engine
