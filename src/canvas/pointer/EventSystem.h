#pragma once
// Turns what engine/device/Input.h knows of fingers and the mouse into the events of pointer/PointerEvent.h, at the
// start of each frame. A world gets one with its first canvas.

#include "canvas/pointer/PointerEvent.h"

#include <vector>

namespace Engine {

class Graphic;

class EventSystem final : public Tracked
{
public:
    int dragThreshold = 10;  // pixels that a press must move to become a drag
    bool multiTouch = false; // if false, further fingers are ignored while one is down

    EventSystem();
    static EventSystem& Instance();

    // The topmost graphic of all canvases that takes hits at this pixel, or null.
    static Graphic* HitTest(glm::vec2 pixel);

    // Whether a press here would follow a tap as quickly as in a double tap, but hit another object: one behind a popup
    // that has closed, or a button of a popup that has just opened. Such a press may begin a drag, but isn't a tap.
    // More of them may follow, up to a second after the tap. Where there is no button, all this ends after 0.3 seconds,
    // so that whoever has sent an emote in battle can soon play the card that lay below it.
    bool IsEcho(glm::vec2 pixel) const;

    SceneObject* Selected() const { return selected.Get(); }
    void SetSelected(SceneObject* object);

    // Calls all enabled handlers of the object: Send(card, &IDragHandler::OnBeginDrag, event).
    template <class Handler, class... Arguments>
    static void Send(SceneObject* object, void (Handler::*method)(Arguments&...), Arguments&... arguments)
    {
        if (!object)
            return;
        for (Component* component : object->GetAll<Component>())
            if (auto* handler = dynamic_cast<Handler*>(component); handler && IsListening(*component))
                Guarded([&] { (handler->*method)(arguments...); });
    }

    // The nearest object, from this one upwards, that has an enabled handler of this kind; or null.
    template <class Handler> static SceneObject* FindHandler(SceneObject* object)
    {
        for (; object; object = object->Parent())
            for (Component* component : object->GetAll<Component>())
                if (dynamic_cast<Handler*>(component) && IsListening(*component))
                    return object;
        return nullptr;
    }

private:
    struct Pointer
    {
        PointerEvent event;
        Handle<SceneObject> clickTarget;
        std::vector<Handle<SceneObject>> entered; // the innermost first
    };

    struct Click
    {
        Handle<SceneObject> target;
        glm::vec2 position{0};
        double time = -1;  // seconds of real time; below 0 if there was no click
        double newest = 0; // the time of the newest press there, which may be an echo
    };

    void OnFrame();
    void Press(int finger, glm::vec2 position);
    void Move(Pointer& pointer, glm::vec2 position);
    void BeginDrag(PointerEvent& event);
    void Release(Pointer& pointer);
    void Hover(Pointer& pointer, SceneObject* hit);
    void Scroll(glm::vec2 position, glm::vec2 notches);
    template <class Handler>
    void Deliver(SceneObject* object, void (Handler::*method)(PointerEvent&), PointerEvent& event);

    static bool IsListening(const Component& component) { return component.IsActive() && component.Listens(); }
    static void Guarded(const std::function<void()>& call);

    std::vector<Pointer> pointers; // only those that are down
    Click lastClick;
    Handle<SceneObject> selected;
};

} // namespace Engine
