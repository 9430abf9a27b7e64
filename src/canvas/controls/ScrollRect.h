#pragma once
// Lets the player drag a content rectangle about within a viewport, with inertia and an elastic edge. It needs a hit
// target on or below its object, and a RectMask on the viewport. The content moves before the updates of a frame, so
// that a list can exchange its cells in the same frame. A disabled ScrollRect doesn't move and ignores the pointer, but
// its position can still be read and set.

#include "canvas/RectTransform.h"
#include "canvas/pointer/PointerEvent.h"
#include "engine/events/Event.h"

namespace Engine {

enum class ScrollMovement
{
    ELASTIC,
    CLAMPED,
    UNRESTRICTED,
};
JSON_ENUM(ScrollMovement, ELASTIC, CLAMPED, UNRESTRICTED)

class ScrollRect : public Component, public IDragHandler, public IWheelHandler
{
public:
    Handle<RectTransform> content;
    Handle<RectTransform> viewport; // if there is none, the object's own rectangle
    bool horizontal = false;
    bool vertical = true;
    ScrollMovement movement = ScrollMovement::ELASTIC;
    float elasticity = 0.1f; // about how many seconds the content takes to spring back
    bool inertia = true;
    float deceleration = 0.135f; // the part of the velocity that is left after a second
    float wheelStep = 60;        // canvas units for each notch; 0 ignores the wheel, as pages do

    glm::vec2 velocity{0}; // of the content, in canvas units each second

    // Called with the normalised position, in each frame in which the content has moved or a size has changed.
    Event<glm::vec2> onValueChanged;

    RectTransform& Viewport() const;
    bool Scrolls(Axis axis) const { return axis == HORIZONTAL ? horizontal : vertical; }
    bool IsDragging() const { return dragging; }
    void StopMovement();

    // x runs from 0 at the left to 1 at the right, y from 1 at the top to 0 at the bottom; beyond that while the
    // content is pulled over its edge. If the content fits into the view, x is 0 and y is 1.
    glm::vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Axis axis, float value); // moves the content at once, and ends its movement on that axis

    bool WantsDrag(glm::vec2 travel) const override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        f("content", &ScrollRect::content);
        f("viewport", &ScrollRect::viewport);
        f("horizontal", &ScrollRect::horizontal);
        f("vertical", &ScrollRect::vertical);
        f("movement", &ScrollRect::movement);
        f("elasticity", &ScrollRect::elasticity);
        f("inertia", &ScrollRect::inertia);
        f("deceleration", &ScrollRect::deceleration);
        f("wheelStep", &ScrollRect::wheelStep);
        f("onValueChanged", &ScrollRect::onValueChanged);
    }

protected:
    // Subclasses that override OnEnable or OnDisable must call this class's version.
    void OnEnable() override;
    void OnDisable() override;

private:
    // The rectangles of the content and the viewport in the space of the content's parent. Content that is smaller than
    // the viewport counts as equally large, extended around its pivot.
    struct Extents
    {
        Rect view;
        Rect content;

        glm::vec2 Overshoot(glm::vec2 shift) const; // how far the shifted content would be pulled over its edges
        bool operator==(const Extents&) const = default;
    };

    Extents Measure() const;
    glm::vec2 LocalPoint(glm::vec2 pixel) const;
    void MoveBy(glm::vec2 shift, ScrollMovement limit);
    void OnLayout();
    static float ScrollSeconds();
    void FollowFinger(float seconds);
    void Glide(float seconds);

    bool dragging = false;
    glm::vec2 dragStart{0}; // where the pointer began to drag
    glm::vec2 contentAtDragStart{0};
    glm::vec2 lastPosition{0}; // where the content was in the frame before
    uint64_t lastFrame = 0;
    std::optional<Extents> reported;
};

// Belongs on a ScrollRect's object. Children of the content that are outside the viewport are neither drawn nor hit,
// and cost nothing while the list moves. They stay active, so their countdowns go on.
class ScrollOcclusion : public Component
{
public:
    // Canvas units by which a child may reach beyond its rectangle, with a glow or a badge.
    float margin = 24;

    // To be called when ScrollRect::content is set to another object. Changes of its children need no call.
    void Init();

    template <class F> static void Fields(F& f) { f("margin", &ScrollOcclusion::margin); }

private:
    void OnEnable() override;
    void OnDisable() override;
    void Leave();

    Handle<RectTransform> content;
};

} // namespace Engine
