/*
 * Translates between distances along one axis and the canvas's vectors, whose y grows upwards, so
 * that callers need no separate code for rows and columns. Attach must find a ScrollRect first;
 * without one, reads give 0 and writes do nothing. A snap is started once and then advanced by
 * StepSnap in each frame, while SwitchScroll derives the scroll rect's enabled state from the lock
 * and the snap together.
 */
#include "ui/framework/lists/ScrollAxis.h"

#include "engine/time/Clock.h"

namespace Tzor::Trevane::UI {

void ScrollAxis::Attach(Engine::SceneObject& object, Engine::Axis direction)
{
    along = direction;
    scroll = object.Get<Engine::ScrollRect>();
    if (!scroll)
        return;
    Scroll()->horizontal = along == Engine::HORIZONTAL;
    Scroll()->vertical = along == Engine::VERTICAL;
    // A lock that was set before there was a scroll rect takes effect here.
    if (locked)
        SwitchScroll();
}

Engine::RectTransform* ScrollAxis::Content() const
{
    return scroll ? Scroll()->content.Get() : nullptr;
}

glm::vec2 ScrollAxis::Size(float length, float breadth) const
{
    return along == Engine::HORIZONTAL ? glm::vec2(length, breadth) : glm::vec2(breadth, length);
}

glm::vec2 ScrollAxis::Position(float depth, float inset) const
{
    // In a vertical list, depth 120 and inset 10 give (10, -120): down is negative.
    return Size(depth, inset) * glm::vec2(1, -1);
}

void ScrollAxis::ResetContent(float length, glm::vec2 viewSize) const
{
    if (Engine::RectTransform* content = Content()) {
        content->PinTo({0, 1});
        content->SetAnchoredPosition({0, 0});
        // The breadth of 0 always yields to the view's: a vertical length of 900 in a view of 400
        // by 600 gives 400 by 900.
        content->SetSizeDelta(glm::max(Size(length, 0), viewSize));
        Scroll()->StopMovement();
    }
}

float ScrollAxis::Scrolled() const
{
    return Content() ? Along(Content()->AnchoredPosition() * glm::vec2(-1, 1)) : 0;
}

void ScrollAxis::SetScrolled(float depth) const
{
    if (Engine::RectTransform* content = Content()) {
        glm::vec2 position = content->AnchoredPosition();
        // Content moves left or up as the list advances, hence the negative depth. The other
        // coordinate is kept.
        position[along] = Along(Position(-depth, 0));
        content->SetAnchoredPosition(position);
    }
}

float ScrollAxis::Progress() const
{
    if (!scroll)
        return 0;
    const glm::vec2 position = Scroll()->NormalizedPosition();
    return Along({position.x, 1 - position.y});
}

void ScrollAxis::SetProgress(float progress) const
{
    if (scroll)
        Scroll()->SetNormalizedPosition(along, Along({progress, 1 - progress}));
}

int ScrollAxis::ClosestPage(std::span<const float> pages) const
{
    const auto distance = [progress = Progress()](float page) { return std::abs(page - progress); };
    // Of two equally near pages the earlier one wins. Without pages the result is 0, which is no
    // valid index.
    return static_cast<int>(std::ranges::min_element(pages, {}, distance) - pages.begin());
}

int ScrollAxis::FlickDirection(float cutoffSpeed) const
{
    // The content moves against the reading direction: a horizontal velocity of -900 is a speed of
    // 900 towards the end.
    const float speed = scroll ? Along(Scroll()->velocity * glm::vec2(-1, 1)) : 0;
    return (speed > cutoffSpeed) - (speed < -cutoffSpeed);
}

void ScrollAxis::StartSnap(float progress)
{
    snapTarget = Engine::Clamp01(progress);
    snapping = true;
    SwitchScroll();
}

void ScrollAxis::StopSnap()
{
    if (std::exchange(snapping, false))
        SwitchScroll();
}

bool ScrollAxis::StepSnap(float speed)
{
    // A snap ends within this many canvas units of its goal. If the limit were a share of the list's length, a long
    // list would visibly jump.
    constexpr float NEAR_ENOUGH = 0.25f;
    if (!snapping)
        return false;
    // Turns a difference in progress into canvas units. Without content it is 0, so the snap
    // arrives at once.
    const float range = Content() ? Along(Content()->Size() - Scroll()->Viewport().Size()) : 0;
    const auto frameTime = static_cast<float>(Engine::Clock::Instance().FrameTime());
    // Covers a share of what remains, so the snap slows down: at speed 10 and a frame of 0.02
    // seconds, 100 units shrink to 80.
    const float progress = Engine::Lerp(Progress(), snapTarget, speed * frameTime);
    const bool hasArrived = std::abs(progress - snapTarget) * range < NEAR_ENOUGH;
    SetProgress(hasArrived ? snapTarget : progress);
    if (hasArrived)
        StopSnap();
    return hasArrived;
}

void ScrollAxis::SetLocked(bool value)
{
    locked = value;
    SwitchScroll();
}

void ScrollAxis::SwitchScroll() const
{
    if (scroll)
        Scroll()->SetEnabled(!locked && !snapping);
}

std::vector<float> EvenPages(int count)
{
    std::vector<float> pages;
    // Three pages give 0, 0.5 and 1; a count of 0 gives an empty list.
    for (int i = 0; i < count; i++)
        pages.push_back(Engine::InverseLerp(0, static_cast<float>(count - 1), static_cast<float>(i)));
    return pages;
}

} // namespace Tzor::Trevane::UI
