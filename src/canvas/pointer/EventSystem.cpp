/*
 * Turns the input events of a frame into calls to the handlers of the objects under the pointers.
 * OnFrame sends each relevant event to Press, Move, Release or Scroll. What a press finds, such as
 * the targets for click and drag, stays with its pointer until the release, and Hover keeps track
 * of the objects that the pointer has entered. Handlers can destroy objects, change the selection
 * or throw, so targets are held as handles and looked up anew for each delivery.
 */
#include "canvas/pointer/EventSystem.h"

#include "canvas/Graphic.h"
#include "canvas/drawing/CanvasWalk.h"
#include "engine/device/Input.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace Engine {

namespace {

bool TakesHit(const Graphic& graphic, const RectTransform& rect, const CanvasState& state, glm::vec2 point)
{
    if (!graphic.hitTarget || !state.blocksHits || !state.clip.Contains(point))
        return false;
    // Testing in the rectangle's own space makes hits exact for turned rectangles too. Where the
    // map can't be undone, nothing is hit.
    const auto local = state.toCanvas.Undo(point);
    if (!local || !rect.LocalRect().Contains(*local))
        return false;
    const auto* raycaster = state.canvas->Object().GetExact<Raycaster>();
    return raycaster && raycaster->IsActive();
}

SceneObject* ObjectAt(glm::vec2 pixel)
{
    const Graphic* graphic = EventSystem::HitTest(pixel);
    return graphic ? &graphic->Object() : nullptr;
}

bool AnyWantsDrag(const SceneObject& object, glm::vec2 travel)
{
    return std::ranges::any_of(object.GetAll<Component>(), [travel](const Component* component) {
        const auto* handler = dynamic_cast<const IDragHandler*>(component);
        return handler && component->IsActive() && handler->WantsDrag(travel);
    });
}

} // namespace

EventSystem::EventSystem()
{
    World::Instance().At(FramePhase::POINTER_EVENTS).Add({this, &EventSystem::OnFrame});
}

EventSystem& EventSystem::Instance()
{
    return World::Instance().System<EventSystem>();
}

Graphic* EventSystem::HitTest(glm::vec2 pixel)
{
    Graphic* topmost = nullptr;
    int highestOrder = 0;
    for (const Canvas* canvas : Canvas::All()) {
        if (!canvas->IsRoot())
            continue;
        // The canvas has its origin in the middle: with a pixel rectangle of 800 by 600 at 0 and a
        // scale of 2, pixel (500, 300) becomes (50, 0).
        const glm::vec2 point = (pixel - canvas->PixelRect().Center()) / canvas->ScaleFactor();
        CanvasWalk(*canvas, CanvasWalk::Faded::VISIT)
            .Run([&](Graphic& graphic, const RectTransform& rect, const CanvasState& state) {
                // At the same order the graphic visited later wins, hence >= and not >.
                if ((!topmost || state.order >= highestOrder) && TakesHit(graphic, rect, state, point)) {
                    topmost = &graphic;
                    highestOrder = state.order;
                }
            });
    }
    return topmost;
}

void EventSystem::Guarded(const std::function<void()>& call)
{
    try {
        call();
    } catch (const std::exception& error) {
        LogError("a handler of the pointer failed: {}", error.what());
    }
}

void EventSystem::SetSelected(SceneObject* object)
{
    // Taken before any handler runs, since OnDeselect could destroy the object.
    const Handle<SceneObject> wanted = object;
    if (selected.Get() == object)
        return;
    Send(std::exchange(selected, wanted).Get(), &ISelectHandler::OnDeselect);
    // OnDeselect may itself have selected something else. That choice stands, and the object
    // wanted first hears nothing.
    if (selected == wanted)
        Send(selected.Get(), &ISelectHandler::OnSelect);
}

// A handler changes the selection by writing to event.selected. If it leaves that alone but calls
// SetSelected itself, the comparison finds no difference and its choice is kept.
template <class Handler>
void EventSystem::Deliver(SceneObject* object, void (Handler::*method)(PointerEvent&), PointerEvent& event)
{
    const Handle<SceneObject> before = event.selected = selected;
    Send(object, method, event);
    if (event.selected != before)
        SetSelected(event.selected.Get());
}

void EventSystem::OnFrame()
{
    for (const InputEvent& input : Input::Events()) {
        if (input.kind == InputEvent::WHEEL)
            Scroll(Input::PointerPosition(), input.wheel);
        // Relies on the kinds of pointer events standing no later than POINTER_UP in the enum.
        if (input.kind > InputEvent::POINTER_UP)
            continue;

        const auto pointer =
            std::ranges::find(pointers, input.finger, [](const Pointer& down) { return down.event.pointerId; });
        // A release moves the pointer first, so that the hit and the drag are up to date at the
        // final position.
        if (pointer != pointers.end() && input.kind != InputEvent::POINTER_DOWN)
            Move(*pointer, input.position);
        if (pointer != pointers.end() && input.kind != InputEvent::POINTER_MOVE) {
            // If a pointer goes down twice, its release was lost. The first press then is no click.
            pointer->event.eligibleForClick &= input.kind == InputEvent::POINTER_UP;
            Release(*pointer);
            pointers.erase(pointer);
        }
        // Without multiTouch a second finger gets no entry, so its later moves and its release
        // find no pointer and do nothing.
        if (input.kind == InputEvent::POINTER_DOWN && (multiTouch || pointers.empty()))
            Press(input.finger, input.position);
    }
}

// Tells whether a press is a leftover of the last click, meant for something that the click has
// since replaced or removed. It must be near that click in time and place and meet another target.
// With short frames, presses 0.4 and 0.8 seconds after a click can both be echoes, as each follows
// the one before within 0.5; at 1.1 the series is over.
bool EventSystem::IsEcho(glm::vec2 pixel) const
{
    constexpr double MAX_PAUSE = 0.5;    // seconds, as for double clicks
    constexpr double MAX_SERIES = 1;     // seconds from the click to its last echo
    constexpr double SHORT_SERIES = 0.3; // the same where there is no button
    constexpr float REACH = 3;           // in drag thresholds
    const Clock& clock = Clock::Instance();
    // The frame's length is subtracted, since a tap during a long frame is noticed only after it.
    const double time = clock.RealTime() - clock.RealFrameTime();
    if (lastClick.time < 0 || time - lastClick.newest >= MAX_PAUSE || time - lastClick.time >= MAX_SERIES ||
        glm::distance(pixel, lastClick.position) >= REACH * static_cast<float>(dragThreshold))
        return false;
    const SceneObject* first = lastClick.target.Get();
    const SceneObject* second = FindHandler<IPointerClickHandler>(ObjectAt(pixel));
    // Where nothing takes clicks, the press is an echo only if the clicked object is gone or
    // inactive.
    if (!second)
        return time - lastClick.time < SHORT_SERIES && (!first || !first->IsActive());
    // A second press on the same target is a real one, so double clicks get through.
    return second != first;
}

void EventSystem::Press(int finger, glm::vec2 position)
{
    Pointer& pointer = pointers.emplace_back();
    PointerEvent& event = pointer.event;
    event.pointerId = finger;
    event.position = event.pressPosition = position;
    if (IsEcho(position)) {
        lastClick.newest = Clock::Instance().RealTime();
        event.dragTarget = FindHandler<IDragHandler>(ObjectAt(position)); // no tap, but it may begin a drag
        return;
    }
    event.eligibleForClick = true;
    Hover(pointer, ObjectAt(position));
    // A press on something that can't be selected clears the selection.
    SetSelected(FindHandler<ISelectHandler>(event.hit.Get()));

    // Read again from the handle, as the handlers called by Hover and SetSelected may have
    // destroyed the object.
    SceneObject* hit = event.hit.Get();
    pointer.clickTarget = FindHandler<IPointerClickHandler>(hit);
    event.dragTarget = FindHandler<IDragHandler>(hit);
    event.pressed = FindHandler<IPointerDownHandler>(hit);
    if (!event.pressed)
        event.pressed = pointer.clickTarget ? pointer.clickTarget.Get() : FindHandler<IPointerUpHandler>(hit);
    Deliver(event.pressed.Get(), &IPointerDownHandler::OnPointerDown, event);
    Deliver(event.dragTarget.Get(), &IDragHandler::OnPotentialDrag, event);
}

void EventSystem::Move(Pointer& pointer, glm::vec2 position)
{
    PointerEvent& event = pointer.event;
    event.delta = position - event.position;
    event.position = position;
    // Done even if the pointer stood still, since objects can move beneath it.
    Hover(pointer, ObjectAt(position));
    if (event.delta == glm::vec2(0) || !event.dragTarget)
        return;
    if (!event.dragging && glm::distance(position, event.pressPosition) >= static_cast<float>(dragThreshold))
        BeginDrag(event);
    // No else: the move that begins the drag is also delivered as its first OnDrag.
    if (event.dragging)
        Deliver(event.dragTarget.Get(), &IDragHandler::OnDrag, event);
}

void EventSystem::BeginDrag(PointerEvent& event)
{
    SceneObject* taker = event.dragTarget.Get();
    // Climbs to the nearest object that wants this direction of travel, so an inner list can leave
    // a sideways drag to an outer one. If none wants it, the first target keeps the drag.
    while (taker && !AnyWantsDrag(*taker, event.position - event.pressPosition))
        taker = taker->Parent();
    if (taker)
        event.dragTarget = taker;

    event.dragging = true;
    Deliver(event.dragTarget.Get(), &IDragHandler::OnBeginDrag, event);
    // An object that is both pressed and dragged stays pressed, and its click remains possible.
    if (event.pressed == event.dragTarget)
        return;
    event.eligibleForClick = false;
    Deliver(event.pressed.Get(), &IPointerUpHandler::OnPointerUp, event);
    // The press has ended here, so Release must not send a second OnPointerUp.
    event.pressed = nullptr;
}

void EventSystem::Release(Pointer& pointer)
{
    PointerEvent& event = pointer.event;
    // Found out before OnPointerUp, whose handler may move or remove the target.
    const bool isOverTarget = pointer.clickTarget.Get() == FindHandler<IPointerClickHandler>(event.hit.Get());
    Deliver(event.pressed.Get(), &IPointerUpHandler::OnPointerUp, event);
    if (event.eligibleForClick && isOverTarget && pointer.clickTarget) {
        const double now = Clock::Instance().RealTime();
        // Noted before the click is delivered, so IsEcho knows of it even if the handler removes
        // the target.
        lastClick = {pointer.clickTarget, event.position, now, now};
        Deliver(pointer.clickTarget.Get(), &IPointerClickHandler::OnPointerClick, event);
    }
    if (event.dragging)
        Deliver(event.dragTarget.Get(), &IDragHandler::OnEndDrag, event);
    Hover(pointer, nullptr);
}

void EventSystem::Hover(Pointer& pointer, SceneObject* hit)
{
    PointerEvent& event = pointer.event;
    // A null hit always goes on: the handle of a destroyed object is null as well, and its parents
    // must still get their OnPointerExit.
    if (hit && event.hit.Get() == hit)
        return;
    event.hit = hit;
    std::vector<Handle<SceneObject>> now;
    for (SceneObject* object = hit; object; object = object->Parent())
        now.push_back(object);
    // The new list is stored before any handler is called. It holds the hit and all its parents,
    // so moving between two siblings sends nothing to the parents they share.
    const auto before = std::exchange(pointer.entered, now);

    for (const auto& object : before)
        if (std::ranges::find(now, object) == now.end())
            Deliver(object.Get(), &IPointerExitHandler::OnPointerExit, event);
    for (const auto& object : now)
        if (std::ranges::find(before, object) == before.end())
            Deliver(object.Get(), &IPointerEnterHandler::OnPointerEnter, event);
}

// Uses an event of its own, so a wheel turn leaves pressed pointers and their drags untouched.
void EventSystem::Scroll(glm::vec2 position, glm::vec2 notches)
{
    PointerEvent event;
    event.position = position;
    event.scroll = notches;
    event.hit = ObjectAt(position);
    Deliver(FindHandler<IWheelHandler>(event.hit.Get()), &IWheelHandler::OnWheel, event);
}

} // namespace Engine
