/*
 * Creates a place's widget on first demand, be it from OnCreate or In(), stretches it over the
 * place and returns the same instance afterwards.
 */
#include "ui/hub/frame/WidgetPlace.h"

#include "canvas/RectTransform.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<WidgetPlace> widgetPlaceClass;

Engine::SceneObject* WidgetPlace::Widget()
{
    if (!widget && (widget = UIPrefabsManager::Load(path, &Object())))
        Engine::RectTransform::Of(*widget.Get()).FillParent();
    return widget.Get();
}

} // namespace Krel::UI
