#pragma once
// An area, usually the whole screen, whose presses and drags go to its listeners in the order in which they were added.
// It needs a hit target on or below its object. Listeners are components, and are held weakly.

#include "canvas/pointer/PointerEvent.h"

namespace Krel::UI {

class InputLayerController : public Engine::Component,
                             public Engine::IPointerDownHandler,
                             public Engine::IPointerUpHandler,
                             public Engine::IDragHandler
{
public:
    // The methods have other names than those of the pointer handlers, so that one component can implement both.
    class IInputLayerListener
    {
    public:
        virtual ~IInputLayerListener() = default;
        virtual void OnLayerPointerDown(Engine::PointerEvent&) {}
        virtual void OnLayerPointerUp(Engine::PointerEvent&) {}
        virtual void OnLayerBeginDrag(Engine::PointerEvent&) {}
        virtual void OnLayerDrag(Engine::PointerEvent&) {}
        virtual void OnLayerEndDrag(Engine::PointerEvent&) {}
    };

    void AddListener(IInputLayerListener* listener) { listeners.push_back(listener); }
    void RemoveListener(IInputLayerListener* listener); // one entry, if it was added several times

    void OnPointerDown(Engine::PointerEvent& event) override { Relay(&IInputLayerListener::OnLayerPointerDown, event); }
    void OnPointerUp(Engine::PointerEvent& event) override { Relay(&IInputLayerListener::OnLayerPointerUp, event); }
    void OnBeginDrag(Engine::PointerEvent& event) override { Relay(&IInputLayerListener::OnLayerBeginDrag, event); }
    void OnDrag(Engine::PointerEvent& event) override { Relay(&IInputLayerListener::OnLayerDrag, event); }
    void OnEndDrag(Engine::PointerEvent& event) override { Relay(&IInputLayerListener::OnLayerEndDrag, event); }

private:
    void Relay(void (IInputLayerListener::*method)(Engine::PointerEvent&), Engine::PointerEvent& event);

    std::vector<Engine::Handle<IInputLayerListener>> listeners;
};

} // namespace Krel::UI
