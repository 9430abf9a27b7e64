#include "ui/framework/widgets/InputRelays.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<UI::CanvasInputController, Krel::UI::InputLayerController> inputRelayClasses;

void UI::CanvasInputController::OnUpdate()
{
    const glm::vec2 position = Engine::Input::PointerPosition();
    if (!heldAt || *heldAt == position)
        return;
    if (dragDelegate)
        dragDelegate.Get()->OnDrag({std::exchange(*heldAt, position) - position, 0});
    else
        Engine::LogError("CanvasInputController.DragDelegate not set!");
}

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
