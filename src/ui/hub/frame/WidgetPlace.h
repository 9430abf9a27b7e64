#pragma once
// A place in the hub's templates for a widget that another feature brings. Makes the widget from the template at
// `path`.

#include "engine/scene/SceneObject.h"

namespace Krel::UI {

class WidgetPlace : public Engine::Component
{
public:
    // The widget's component T. Null if there is no widget, or if its root has no T.
    template <class T> static T* In(const Engine::Handle<WidgetPlace>& place)
    {
        const Engine::SceneObject* widget = place ? place.Get()->Widget() : nullptr;
        return widget ? widget->Get<T>() : nullptr;
    }

    template <class F> static void Fields(F& f) { f("path", &WidgetPlace::path); }

private:
    void OnCreate() override { Widget(); }
    Engine::SceneObject* Widget();

    std::string path;
    Engine::Handle<Engine::SceneObject> widget;
};

} // namespace Krel::UI
