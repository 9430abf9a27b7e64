#pragma once
// Components that hand the pointer on to code elsewhere. Each needs a hit target on or below its object. Listeners are
// components, and are held weakly.

#include "canvas/pointer/PointerEvent.h"

namespace UI {

class ICanvasDragInputListener
{
public:
    virtual ~ICanvasDragInputListener() = default;
    virtual void OnDrag(const glm::vec3& delta) = 0; // pixels, against the way that the pointer went
};

// Reports each frame in which a pointer that was pressed on it has moved.
class CanvasInputController : public Engine::Component,
                              public Engine::IPointerDownHandler,
                              public Engine::IPointerUpHandler
{
public:
    Engine::Handle<ICanvasDragInputListener> dragDelegate;

    void OnPointerDown(Engine::PointerEvent& event) override { heldAt = event.position; }
    void OnPointerUp(Engine::PointerEvent&) override { heldAt.reset(); }

private:
    void OnUpdate() override;
    void OnDisable() override { heldAt.reset(); }

    std::optional<glm::vec2> heldAt;
};

} // namespace UI

namespace Krel::UI {

// An area, mostly the whole screen, whose presses and drags go to its listeners in the order in which they came.
class InputLayerController : public Engine::Component,
                             public Engine::IPointerDownHandler,
                             public Engine::IPointerUpHandler,
                             public Engine::IDragHandler
{
public:
    // Its methods are named apart from the handlers', so that one component can be both.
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
    void RemoveListener(IInputLayerListener* listener); // its first entry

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
