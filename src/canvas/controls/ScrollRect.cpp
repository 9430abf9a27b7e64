#include "canvas/controls/ScrollRect.h"

#include "canvas/Canvas.h"
#include "canvas/drawing/CanvasChanges.h"
#include "canvas/layout/Layout.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace Engine {

static const ComponentClasses<ScrollRect, ScrollOcclusion> scrollRectClasses;

namespace {

constexpr float SCROLL_SLACK = 0.01f; // canvas units; smaller differences are rounding errors
constexpr float RESTING_SPEED = 1;    // canvas units each second; slower content stands still
// How quickly the content's velocity follows the finger's: a frame at 60 Hz removes a third of the difference.
constexpr float VELOCITY_CATCH_UP = 20;

// How far the content follows a pull beyond its edge: less and less, and always less than the view's length.
float RubberBand(float pull, float viewLength)
{
    constexpr float GIVE = 0.55f;
    return viewLength > 0 ? std::copysign(viewLength * (1 - 1 / (std::abs(pull) * GIVE / viewLength + 1)), pull) : 0;
}

} // namespace

glm::vec2 ScrollRect::Extents::Overshoot(glm::vec2 shift) const
{
    const glm::vec2 beyond =
        glm::max(content.Min() + shift - view.Min(), 0.f) + glm::min(content.Max() + shift - view.Max(), 0.f);
    return {std::abs(beyond.x) > SCROLL_SLACK ? beyond.x : 0, std::abs(beyond.y) > SCROLL_SLACK ? beyond.y : 0};
}

RectTransform& ScrollRect::Viewport() const
{
    return viewport ? *viewport.Get() : RectTransform::Of(Object());
}

ScrollRect::Extents ScrollRect::Measure() const
{
    const RectTransform* moving = content.Get();
    const SceneObject* space = moving ? moving->Object().Parent() : nullptr;
    if (!space)
        return {};
    const Rect view = Viewport().RectIn(*space);
    const glm::vec2 size = glm::max(moving->Size() * glm::vec2(moving->Object().Scale()), view.Size());
    const glm::vec2 min = glm::vec2(moving->Object().Position()) - size * moving->Pivot();
    return {view, {min.x, min.y, size.x, size.y}};
}

glm::vec2 ScrollRect::NormalizedPosition() const
{
    const Extents extents = Measure();
    const glm::vec2 hidden = extents.content.Size() - extents.view.Size();
    glm::vec2 position(0, 1);
    for (const Axis axis : {HORIZONTAL, VERTICAL}) {
        const float passed = extents.view.Min()[axis] - extents.content.Min()[axis];
        if (hidden[axis] <= SCROLL_SLACK)
            continue;
        // At either end the value is exactly 0 or 1, since callers compare with that.
        const bool atStart = std::abs(passed) < SCROLL_SLACK, atEnd = std::abs(hidden[axis] - passed) < SCROLL_SLACK;
        position[axis] = atStart ? 0 : atEnd ? 1 : passed / hidden[axis];
    }
    return position;
}

void ScrollRect::SetNormalizedPosition(Axis axis, float value)
{
    Layout::Flush();
    RectTransform* moving = content.Get();
    if (!moving)
        return;
    const Extents extents = Measure();
    const glm::vec2 hidden = extents.content.Size() - extents.view.Size();
    glm::vec2 position = moving->AnchoredPosition();
    position[axis] += extents.view.Min()[axis] - value * hidden[axis] - extents.content.Min()[axis];
    moving->SetAnchoredPosition(position);
    velocity[axis] = 0;
}

void ScrollRect::StopMovement()
{
    velocity = {0, 0};
}

glm::vec2 ScrollRect::LocalPoint(glm::vec2 pixel) const
{
    const Canvas* canvas = Canvas::RootOf(Object());
    return canvas ? canvas->ScreenToLocal(pixel, Viewport().Object()) : pixel;
}

// Moves the content, but only on the axes that scroll.
void ScrollRect::MoveBy(glm::vec2 shift, ScrollMovement limit)
{
    const Extents extents = Measure();
    const glm::vec2 beyond = limit == ScrollMovement::UNRESTRICTED ? glm::vec2(0) : extents.Overshoot(shift);
    glm::vec2 position = content.Get()->AnchoredPosition();
    for (const Axis axis : {HORIZONTAL, VERTICAL}) {
        const float given = limit == ScrollMovement::ELASTIC ? RubberBand(beyond[axis], extents.view.Size()[axis]) : 0;
        if (Scrolls(axis))
            position[axis] += shift[axis] - beyond[axis] + given;
    }
    content.Get()->SetAnchoredPosition(position);
}

bool ScrollRect::WantsDrag(glm::vec2 travel) const
{
    return Scrolls(std::abs(travel.x) > std::abs(travel.y) ? HORIZONTAL : VERTICAL);
}

void ScrollRect::OnPotentialDrag(PointerEvent& event)
{
    // A finger that stops a fast list isn't meant to press the row under it.
    constexpr float FLYING_SPEED = 200; // canvas units each second
    if (glm::length(velocity) > FLYING_SPEED)
        event.eligibleForClick = false;
    StopMovement();
}

void ScrollRect::OnBeginDrag(PointerEvent& event)
{
    if (!content || !IsActive())
        return;
    dragging = true;
    dragStart = LocalPoint(event.position);
    lastPosition = contentAtDragStart = content.Get()->AnchoredPosition();
}

void ScrollRect::OnDrag(PointerEvent& event)
{
    // The drag begins here if the ScrollRect was still disabled at OnBeginDrag, as it is while a list snaps to an item.
    if (!dragging)
        OnBeginDrag(event);
    if (dragging && content)
        MoveBy(contentAtDragStart + LocalPoint(event.position) - dragStart - content.Get()->AnchoredPosition(),
               movement);
}

void ScrollRect::OnEndDrag(PointerEvent&)
{
    if (!std::exchange(dragging, false) || !content)
        return;
    // The finger lifted at an unknown time within this frame, so a short way doesn't mean that it slowed down. Its
    // speed has changed only if it went further than before or turned, and then the product is above 0.
    const glm::vec2 way = content.Get()->AnchoredPosition() - lastPosition;
    if (glm::dot(way, way - velocity * ScrollSeconds()) > 0)
        FollowFinger(ScrollSeconds());
}

void ScrollRect::OnWheel(PointerEvent& event)
{
    if (!content || dragging || wheelStep == 0)
        return;
    StopMovement();
    const glm::vec2 notches = vertical ? -event.scroll : glm::vec2(event.scroll.y - event.scroll.x, 0);
    MoveBy(notches * wheelStep, movement == ScrollMovement::ELASTIC ? ScrollMovement::CLAMPED : movement);
}

void ScrollRect::OnEnable()
{
    World::Instance().At(FramePhase::LAYOUT).Add({this, &ScrollRect::OnLayout});
}

void ScrollRect::OnDisable()
{
    dragging = false;
    StopMovement();
}

// Lists move in real time, even while the game is paused.
float ScrollRect::ScrollSeconds()
{
    return static_cast<float>(Clock::Instance().MotionTime(true));
}

void ScrollRect::OnLayout()
{
    if (!IsActive() || !content)
        return;
    Layout::Flush();
    const uint64_t frame = Clock::Instance().FrameCount();
    if (std::exchange(lastFrame, frame) != frame && content) {
        if (dragging)
            FollowFinger(ScrollSeconds());
        else
            Glide(ScrollSeconds());
    }
    if (const Extents extents = Measure(); std::exchange(reported, extents) != extents)
        onValueChanged.Call(NormalizedPosition());
}

void ScrollRect::FollowFinger(float seconds)
{
    const glm::vec2 position = content.Get()->AnchoredPosition();
    if (seconds > 0)
        velocity =
            Lerp(velocity, (position - std::exchange(lastPosition, position)) / seconds, seconds * VELOCITY_CATCH_UP);
}

void ScrollRect::Glide(float seconds)
{
    const glm::vec2 beyond = movement == ScrollMovement::UNRESTRICTED ? glm::vec2(0) : Measure().Overshoot({0, 0});
    if (seconds <= 0 || (velocity == glm::vec2(0) && beyond == glm::vec2(0)))
        return;
    glm::vec2 shift(0);
    for (const Axis axis : {HORIZONTAL, VERTICAL}) {
        float& speed = velocity[axis];
        if (Scrolls(axis) && beyond[axis] != 0 && movement == ScrollMovement::ELASTIC) {
            const float left = SmoothDamp(beyond[axis], 0, speed, elasticity, seconds);
            const bool hasArrived = std::abs(left) < 10 * SCROLL_SLACK;
            shift[axis] = (hasArrived ? 0 : left) - beyond[axis];
            speed = hasArrived ? 0 : speed;
        } else {
            speed *= inertia && Scrolls(axis) ? std::pow(deceleration, seconds) : 0;
            speed = std::abs(speed) < RESTING_SPEED ? 0 : speed;
            shift[axis] = speed * seconds;
        }
        if (movement == ScrollMovement::CLAMPED && Measure().Overshoot(shift)[axis] != 0)
            speed = 0;
    }
    MoveBy(shift, movement == ScrollMovement::CLAMPED ? movement : ScrollMovement::UNRESTRICTED);
}

void ScrollOcclusion::Init()
{
    Leave();
    if (const auto* scroll = Object().Get<ScrollRect>(); scroll && scroll->content && IsActive()) {
        content = scroll->content;
        content.Get()->parts.occlusion = this;
    }
}

void ScrollOcclusion::Leave()
{
    if (RectTransform* rect = std::exchange(content, nullptr).Get())
        rect->parts.occlusion = nullptr;
    CanvasChanges::Note();
}

void ScrollOcclusion::OnEnable()
{
    Init();
}

void ScrollOcclusion::OnDisable()
{
    Leave();
}

} // namespace Engine
