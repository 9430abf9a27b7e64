/*
 * Queues rectangles whose layout is stale and lays them out in rounds, widths before heights.
 * MarkDirty climbs to the outermost group, drops the sizes remembered on the way and queues what
 * it reaches. Flush empties the queue, and Run makes one pass per axis from a queued rectangle
 * down through the members of its groups. While that happens, runningLayout lets NoteResized tell
 * a change that the passes will still reach from one that has to be queued.
 */
#include "canvas/layout/Layout.h"

#include "canvas/layout/Fitters.h"
#include "canvas/layout/LayoutElement.h"
#include "canvas/layout/LayoutGroup.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<LayoutElement, ContentFitter, AspectFitter> layoutClasses;

namespace {

// Rectangles that wait for their layout. Of groups within groups, only the outermost is listed.
std::vector<Handle<RectTransform>> waitingForLayout;
const RectTransform* runningLayout = nullptr;

// A LayoutElement alone is no work: it only changes what the rectangle asks of a group around it.
bool HasLayoutWork(const RectTransform& rect)
{
    return rect.parts.layoutGroup || rect.parts.contentFitter || rect.parts.aspectFitter;
}

bool FitsContent(const RectTransform& rect, Axis axis)
{
    return rect.parts.contentFitter && rect.parts.contentFitter->Fits(axis);
}

std::optional<float> AspectLength(const RectTransform& rect, Axis axis)
{
    return rect.parts.aspectFitter ? rect.parts.aspectFitter->Length(axis) : std::nullopt;
}

// The size that the rectangle asks for, before its LayoutElement changes it.
LayoutSize MeasureUnaided(RectTransform& rect, Axis axis)
{
    // Equal minimum and preferred sizes keep a line from shrinking the rectangle, unless its
    // LayoutElement sets a lower minimum.
    if (const auto length = AspectLength(rect, axis))
        return {*length, *length};
    if (const float wished = rect.WishedSize(axis); wished > 0 && !FitsContent(rect, axis))
        return {wished, wished};
    ILayoutSource* source = rect.parts.layoutGroup ? rect.parts.layoutGroup : rect.parts.measuredGraphic;
    return source ? source->MeasureContent(axis) : LayoutSize();
}

// The order matters: the maximum caps the preferred size, and the minimum has the last word. If
// 300 is asked for as minimum and preferred size, a maximum of 200 brings both to 200; a minimum
// of 250 in the element then lifts the preferred size to 250.
void ApplyElement(const LayoutElement& element, Axis axis, LayoutSize& size)
{
    if (element.Preferred()[axis] >= 0)
        size.preferred = element.Preferred()[axis];
    if (element.Max()[axis] >= 0)
        size.preferred = std::min(size.preferred, element.Max()[axis]);
    if (element.Flexible()[axis] >= 0)
        size.flexible = element.Flexible()[axis];
    size.min = element.Min()[axis] >= 0 ? element.Min()[axis] : std::min(size.min, size.preferred);
    size.preferred = std::max(size.preferred, size.min);
}

} // namespace

bool Layout::IsMember(const RectTransform& rect)
{
    const RectTransform* parent = rect.ParentRect();
    return parent && parent->parts.layoutGroup && !(rect.parts.element && rect.parts.element->IsIgnored());
}

LayoutSize Layout::Measure(RectTransform& rect, Axis axis)
{
    // The answer is kept until Invalidate clears it or, for heights, until the next pass over the
    // widths. Groups measure their children through here too, so a deep tree isn't measured again
    // for each level.
    if (!rect.asked[axis]) {
        LayoutSize size = MeasureUnaided(rect, axis);
        if (rect.parts.element)
            ApplyElement(*rect.parts.element, axis, size);
        rect.asked[axis] = size;
    }
    return *rect.asked[axis];
}

// Forgets what the rectangle and the groups around it asked for, and returns the outermost of them.
RectTransform& Layout::Invalidate(RectTransform& rect)
{
    rect.asked = {};
    rect.needsLayout = {true, true};
    return IsMember(rect) ? Invalidate(*rect.ParentRect()) : rect;
}

void Layout::MarkDirty(RectTransform& rect)
{
    RectTransform& top = Invalidate(rect);
    // The flag keeps a rectangle from being queued twice. Flush clears it before the layout runs,
    // so a change during that layout can queue the rectangle again.
    if (HasLayoutWork(top) && !std::exchange(top.queued, true))
        waitingForLayout.push_back(&top);
}

void Layout::NoteResized(RectTransform& rect, bool widthChanged)
{
    // The running layout reaches the members of its groups by itself. But a width that an AspectFitter derives from the
    // height changes only after all widths have been laid out, and then needs another layout.
    const bool isOwn = runningLayout && (&rect == runningLayout || IsMember(rect));
    const std::optional<float> width = AspectLength(rect, HORIZONTAL);
    // With a ratio of 2, a height that goes from 50 to 60 makes the remembered width of 100 stale,
    // as 120 is now right.
    const bool widthIsStale =
        !widthChanged && width && rect.asked[HORIZONTAL] && !Approximately(rect.asked[HORIZONTAL]->preferred, *width);
    if (!isOwn || widthIsStale)
        return MarkDirty(rect);
    rect.needsLayout[VERTICAL] = true;
    rect.needsLayout[HORIZONTAL] |= widthChanged;
}

void Layout::Pass(RectTransform& rect, Axis axis)
{
    if (axis == HORIZONTAL) {
        // A height measured for the old width may be wrong now, so it is forgotten before the
        // widths change.
        rect.asked[VERTICAL].reset();
        rect.needsLayout[VERTICAL] = true;
    }
    // Only the top of the run sizes itself. Members get their size from the group above, which has
    // already asked for their wishes through Measure.
    if (&rect == runningLayout && (FitsContent(rect, axis) || AspectLength(rect, axis)))
        rect.DriveSize(axis, Measure(rect, axis).preferred);
    // Cleared before Arrange, so that a mark set while the children are placed isn't lost.
    rect.needsLayout[axis] = false;

    LayoutGroup* group = rect.parts.layoutGroup;
    if (!group)
        return;
    group->Arrange(axis);
    const SceneObject& object = rect.Object();
    for (int i = 0; i < object.ChildCount(); i++) {
        RectTransform* child = RectTransform::On(object.Child(i));
        if (child && child->needsLayout[axis] && child->Object().IsActiveSelf() && IsMember(*child))
            Pass(*child, axis);
    }
}

void Layout::Run(RectTransform& top)
{
    const RectTransform* outer = std::exchange(runningLayout, &top);
    Pass(top, HORIZONTAL);
    Pass(top, VERTICAL);
    runningLayout = outer;
}

void Layout::Flush()
{
    // A layout can resize rectangles that then need a layout too. What is left after so many rounds waits for the next
    // frame.
    constexpr int MAX_ROUNDS = 16;
    if (runningLayout)
        return;
    static std::vector<Handle<RectTransform>> round;
    for (int i = 0; i < MAX_ROUNDS && !waitingForLayout.empty(); i++) {
        // Swapping lets MarkDirty append to the queue during the round without disturbing this
        // loop.
        std::swap(round, waitingForLayout);
        for (const auto& handle : round) {
            if (RectTransform* rect = handle.Get()) {
                rect->queued = false;
                // A rectangle that has joined a group since it was queued is left to that group.
                if (!IsMember(*rect))
                    Run(*rect);
            }
        }
        round.clear();
    }
}

// During a running layout Flush returns at once, so this only marks the rectangle and its sizes
// aren't final yet.
void Layout::Force(RectTransform& rect)
{
    MarkDirty(rect);
    Flush();
}

bool Layout::IsRunning()
{
    return runningLayout;
}

RectTransform& LayoutComponent::GetRect() const
{
    return RectTransform::Of(Object());
}

void LayoutComponent::MarkDirty()
{
    RectTransform* rect = RectTransform::On(Object());
    if (!rect || !Object().IsInScene())
        return;
    Layout::MarkDirty(*rect);

    // If the parent's group now ignores the rectangle, MarkDirty(*rect) doesn't mark that group.
    if (RectTransform* parent = rect->ParentRect(); parent && parent->parts.layoutGroup)
        Layout::MarkDirty(*parent);
}

void LayoutComponent::OnEnable()
{
    // Must come before MarkDirty, which looks at the parts to find the outermost group and to see
    // whether there is work.
    Enter(GetRect().parts, true);
    MarkDirty();
}

void LayoutComponent::OnDisable()
{
    if (RectTransform* rect = RectTransform::On(Object()))
        Enter(rect->parts, false);
    MarkDirty();
}

std::optional<float> AspectFitter::Length(Axis axis) const
{
    // Written as a negation so that a ratio that is not a number is refused as well.
    if (!(ratio > 0) || mode == AspectMode::NONE)
        return {};
    const RectTransform& rect = GetRect();
    if (mode == AspectMode::WIDTH_CONTROLS_HEIGHT)
        return axis == VERTICAL ? std::optional(rect.Size().x / ratio) : std::nullopt;
    if (mode == AspectMode::HEIGHT_CONTROLS_WIDTH)
        return axis == HORIZONTAL ? std::optional(rect.Size().y * ratio) : std::nullopt;

    // In a parent of 300 by 100, a ratio of 2 gives 200 by 100 when fitting and 300 by 150 when
    // enveloping. Without a parent both lengths are 0.
    const glm::vec2 room = rect.ParentRect() ? rect.ParentRect()->Size() : glm::vec2(0);
    const float width =
        mode == AspectMode::FIT_IN_PARENT ? std::min(room.x, room.y * ratio) : std::max(room.x, room.y * ratio);
    return axis == HORIZONTAL ? width : width / ratio;
}

} // namespace Engine
