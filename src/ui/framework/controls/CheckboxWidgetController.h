#pragma once
// A check mark that code shows or hides.

#include "engine/scene/SceneObject.h"

class CheckboxWidgetController : public Engine::Component
{
public:
    bool Checked() const; // false while the widget itself is hidden
    void SetCheck(bool checked);

    template <class F> static void Fields(F& f) { f("mark", &CheckboxWidgetController::mark); }

private:
    Engine::Handle<Engine::SceneObject> mark;
};
