#pragma once
// A switch or a box to tick. onValueChanged is raised by a tap and by SetOn.

#include "canvas/controls/Selectable.h"
#include "engine/events/Event.h"

namespace Engine {

class Toggle : public Selectable, public IPointerClickHandler
{
public:
    Event<bool> onValueChanged;

    bool IsOn() const { return isOn; }
    void SetOn(bool value);
    void SetOnSilently(bool value);

    void OnPointerClick(PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        Selectable::Fields(f);
        f("isOn", &Toggle::isOn);
        f("whenOn", &Toggle::whenOn);
        f("whenOff", &Toggle::whenOff);
        f("onValueChanged", &Toggle::onValueChanged);
    }

protected:
    void ShowState() override;

private:
    bool isOn = false;
    Handle<SceneObject> whenOn; // active only while the toggle is on; may be none, like whenOff
    Handle<SceneObject> whenOff;
};

} // namespace Engine
