#include "ui/framework/widgets/InputLayerController.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<Krel::UI::InputLayerController> inputLayerClass;

namespace Krel::UI {

void InputLayerController::RemoveListener(IInputLayerListener* listener)
{
    if (const auto found = std::ranges::find(listeners, Engine::Handle(listener)); found != listeners.end())
        listeners.erase(found);
}

void InputLayerController::Relay(void (IInputLayerListener::*method)(Engine::PointerEvent&),
                                 Engine::PointerEvent& event)
{
    std::erase_if(listeners, [](const auto& listener) { return !listener; });
    for (const auto& listener : std::vector(listeners))
        if (listener)
            (listener.Get()->*method)(event);
}

} // namespace Krel::UI
