/*
 * Measures groups by what their children ask for, and places the children on one axis at a time.
 * MeasureContent answers the layout's question for a size, and Arrange later divides the length
 * that the group really got. Widths have to be settled first, because a grid derives its rows from
 * its width. Both steps refill the one list of members, so a reference to it shows the latest
 * refill and is no snapshot.
 */
#include "canvas/layout/LayoutGroup.h"

#include "canvas/layout/LayoutElement.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<RowLayout, ColumnLayout, GridLayout> layoutGroupClasses;

// Apart from the check for active objects, this must choose the same children as Layout::IsMember,
// or the layout would descend into children that the group doesn't place.
const std::vector<RectTransform*>& LayoutGroup::Members()
{
    members.clear();
    for (int i = 0; i < Object().ChildCount(); i++) {
        const SceneObject& child = Object().Child(i);
        RectTransform* rect = child.IsActiveSelf() ? RectTransform::On(child) : nullptr;
        if (rect && !(rect->parts.element && rect->parts.element->IsIgnored()))
            members.push_back(rect);
    }
    return members;
}

float LayoutGroup::InnerLength(Axis axis) const
{
    return std::max(0.f, GetRect().Size()[axis] - PaddingOn(axis));
}

float LayoutGroup::AlignedInset(Axis axis, float length) const
{
    // The alignments form a table of three by three, so the step is 0, 1 or 2 halves of the free
    // room. BOTTOM is 7: one half across, two halves down. Content that is too long gives negative
    // room, so when centred it sticks out equally on both sides.
    const int step = axis == HORIZONTAL ? static_cast<int>(align) % 3 : static_cast<int>(align) / 3;
    return padding[axis] + (InnerLength(axis) - length) * static_cast<float>(step) / 2;
}

// The room that the children ask for together, without padding and spacing.
LayoutSize StackLayout::MeasureMembers(Axis axis)
{
    LayoutSize sum, largest;
    const auto& children = Members();
    for (RectTransform* child : children) {
        const LayoutSize size = Layout::Measure(*child, axis);
        sum = {sum.min + size.min, sum.preferred + size.preferred, sum.flexible + size.flexible};
        largest = {std::max(largest.min, size.min), std::max(largest.preferred, size.preferred)};
    }
    const auto count = static_cast<float>(children.size());
    if (axis != along)
        return largest;
    // Equal shares must suit the neediest child: wishes of 50, 80 and 20 add up to 240, not 150.
    return equal ? LayoutSize{largest.min * count, largest.preferred * count} : sum;
}

float StackLayout::Gaps()
{
    // Taking at least 1 before the subtraction keeps the unsigned size of an empty group from
    // wrapping around.
    return spacing * static_cast<float>(std::max<size_t>(Members().size(), 1) - 1);
}

LayoutSize StackLayout::MeasureContent(Axis axis)
{
    const LayoutSize size = MeasureMembers(axis);
    const float around = PaddingOn(axis) + (axis == along ? Gaps() : 0);
    return {size.min + around, size.preferred + around};
}

void StackLayout::Arrange(Axis axis)
{
    if (axis == along)
        return ArrangeAlong();
    const float room = InnerLength(axis);
    ForEachMember([&](RectTransform& child, int) {
        const LayoutSize size = Layout::Measure(child, axis);
        const bool fills = stretch || child.Stretches(axis) || size.flexible > 0;
        // The minimum wins over the room, so a child can be longer than the group is broad.
        const float length = fills ? room : std::max(size.min, std::min(size.preferred, room));
        child.DriveSpan(axis, AlignedInset(axis, length), length);
    });
}

void StackLayout::ArrangeAlong()
{
    const LayoutSize total = MeasureMembers(along);
    const float gaps = Gaps();
    const float room = std::max(0.f, InnerLength(along) - gaps);
    // Says how far the children get from their minimum to their preferred size. Totals of 100 and
    // 200 in a room of 150 give 0.5, and a child that asks for 40 to 100 gets 70.
    const float growth = room >= total.preferred ? 1 : InverseLerp(total.min, total.preferred, room);
    const float share = total.flexible > 0 ? std::max(0.f, room - total.preferred) / total.flexible : 0;
    const float used = equal ? room : Lerp(total.min, total.preferred, growth) + share * total.flexible;
    const auto count = static_cast<float>(Members().size());

    const float start = AlignedInset(along, used + gaps);
    float passed = 0;
    ForEachMember([&](RectTransform& child, int) {
        const LayoutSize size = Layout::Measure(child, along);
        const float length = equal ? room / count : Lerp(size.min, size.preferred, growth) + share * size.flexible;
        // Reversed, the position counts from the far end: in a line of 100, a first child of 30
        // begins at 70.
        child.DriveSpan(along, start + (reverse ? used + gaps - passed - length : passed), length);
        passed += length + spacing;
    });
}

float GridLayout::Span(Axis axis, int cells) const
{
    return cells > 0 ? static_cast<float>(cells) * (cellSize[axis] + spacing[axis]) - spacing[axis] : 0;
}

int GridLayout::ColumnCount() const
{
    constexpr float ROUNDING_ERROR = 0.001f;
    const float step = std::max(cellSize.x + spacing.x, 1.f);
    // N cells need only N - 1 gaps, so one spacing is added to the width: 208 with cells of 64 and
    // gaps of 8 gives 216 / 72 = 3. The result is at least 1, as others divide by it.
    return columns > 0 ? columns
                       : std::max(1, static_cast<int>((InnerLength(HORIZONTAL) + spacing.x) / step + ROUNDING_ERROR));
}

LayoutSize GridLayout::MeasureContent(Axis axis)
{
    const int count = static_cast<int>(Members().size());
    if (axis == VERTICAL) {
        const float height = PaddingOn(axis) + Span(axis, (count + ColumnCount() - 1) / ColumnCount());
        return {height, height};
    }
    const float width = PaddingOn(axis) + Span(axis, columns > 0 ? columns : count);
    // With a free number of columns the grid prefers a single row but can shrink to one column.
    return {columns > 0 ? width : PaddingOn(axis) + cellSize.x, width};
}

void GridLayout::Arrange(Axis axis)
{
    const int count = static_cast<int>(Members().size());
    const int inRow = ColumnCount();
    // Bit 0 of the corner mirrors the columns and bit 1 the rows, so the order of the enum
    // matters.
    const bool mirrored = static_cast<int>(startCorner) >> axis & 1;
    ForEachMember([&](RectTransform& child, int index) {
        int place = index / inRow;
        int cells = (count + inRow - 1) / inRow;
        if (axis == HORIZONTAL) {
            // Needs place to be the row still; the next line turns it into the column. With 7
            // children in rows of 3, the last row has 7 - 6 = 1 cell and is aligned by that.
            cells = alignLastRow ? std::min(inRow, count - place * inRow) : inRow;
            place = index % inRow;
        }
        const float offset = static_cast<float>(mirrored ? cells - 1 - place : place) * (cellSize + spacing)[axis];
        child.DriveSpan(axis, AlignedInset(axis, Span(axis, cells)) + offset, cellSize[axis]);
    });
}

} // namespace Engine
