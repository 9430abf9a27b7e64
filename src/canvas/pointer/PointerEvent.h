#pragma once
// The events of fingers and the mouse, and the interfaces through which components receive them. An event goes to the
// topmost graphic under the pointer that is a hit target, and from there up to the nearest object with a handler of its
// kind. All enabled handlers of that object get it, in their order.
//
//  - A tap:  enter, down, up, click, exit. The mouse acts as a finger, without hovering.
//  - A drag: enter, down, begin drag, drag ..., up, click, end drag, exit. The click only comes if the pointer is still
//    over the object. If another object takes the drag, as a list does when one of its buttons is pressed, the button
//    gets its up event right after begin drag, and no click.

#include "engine/Math.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

// An event may be stored, and passed to a handler again later.
struct PointerEvent
{
    int pointerId = 0;
    glm::vec2 position{0}; // pixels from the bottom left of the screen
    glm::vec2 delta{0};    // since the last event
    glm::vec2 pressPosition{0};
    glm::vec2 scroll{0}; // notches of the wheel; y above 0 is away from the player
    bool dragging = false;
    bool eligibleForClick = false;

    Handle<SceneObject> hit;     // the graphic under the pointer
    Handle<SceneObject> pressed; // the object that got the press

    // OnBeginDrag may set this to pass the rest of the drag to another object.
    Handle<SceneObject> dragTarget;
    Handle<SceneObject> selected; // has the focus; a change takes effect when the handler has returned
};

class IPointerDownHandler
{
public:
    virtual ~IPointerDownHandler() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
};

// The up event goes to the object that got the down event, wherever the pointer is by then.
class IPointerUpHandler
{
public:
    virtual ~IPointerUpHandler() = default;
    virtual void OnPointerUp(PointerEvent& event) = 0;
};

class IPointerClickHandler
{
public:
    virtual ~IPointerClickHandler() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};

// Enter and exit events go to the object of the graphic, and to all above it that the pointer has also entered or left.
class IPointerEnterHandler
{
public:
    virtual ~IPointerEnterHandler() = default;
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};

class IPointerExitHandler
{
public:
    virtual ~IPointerExitHandler() = default;
    virtual void OnPointerExit(PointerEvent& event) = 0;
};

class IDragHandler
{
public:
    virtual ~IDragHandler() = default;

    // Called once for each drag, with the distance that the pointer has moved so far. If no handler of this object
    // wants the drag, it goes to the next object above that wants it, as a sideways swipe goes from a list to the pages
    // around it. If none wants it, the nearest one gets it.
    virtual bool WantsDrag(glm::vec2 /*travel*/) const { return true; }

    virtual void OnPotentialDrag(PointerEvent&) {} // called at the press
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent& event) = 0;
    virtual void OnEndDrag(PointerEvent&) {}
};

class IWheelHandler
{
public:
    virtual ~IWheelHandler() = default;
    virtual void OnWheel(PointerEvent& event) = 0;
};

// For components that can have the focus, such as a text field. A press gives the focus to the nearest such handler, or
// to nobody.
class ISelectHandler
{
public:
    virtual ~ISelectHandler() = default;
    virtual void OnSelect() = 0;
    virtual void OnDeselect() = 0;
};

} // namespace Engine
