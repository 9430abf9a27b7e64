/*
 * Fills a WidgetPlace from its template, and hides an OptionalWindowButton whose window has no
 * template.
 */
#include "ui/hub/frame/OptionalParts.h"

#include "canvas/RectTransform.h"
#include "engine/ComponentClass.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<WidgetPlace, OptionalWindowButton> optionalPartClasses;

Engine::SceneObject* WidgetPlace::Widget()
{
    // Loads only while there is no widget, so repeated calls share one instance.
    if (!widget && (widget = UIPrefabsManager::Load(path, &Object())))
        Engine::RectTransform::Of(*widget.Get()).FillParent();
    return widget.Get();
}

void OptionalWindowButton::OnStart()
{
    Object().SetActive(HasTemplate(path));
}

} // namespace Krel::UI
