#pragma once
// The places in the hub's templates for what other features bring. Each hides itself if that template is missing.

#include "engine/SceneObject.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

// Is filled by a new instance of the template at this path.
class WidgetPlace : public Engine::Component
{
public:
    // Null if there is no widget, or if its root is no T.
    template <class T> static T* In(const Engine::Handle<WidgetPlace>& place)
    {
        const Engine::SceneObject* widget = place ? place.Get()->Widget() : nullptr;
        return widget ? widget->Get<T>() : nullptr;
    }

    template <class F> static void Fields(F& f) { f("path", &WidgetPlace::path); }

private:
    void OnCreate() override { Widget(); }
    void OnStart() override { Object().SetActive(static_cast<bool>(widget)); }
    Engine::SceneObject* Widget();

    std::string path;
    Engine::Handle<Engine::SceneObject> widget;
};

// Beside a button that is bound to "OpenWindow".
class OptionalWindowButton : public OpenWindowComponent
{
private:
    void OnStart() override;
};

} // namespace Krel::UI
