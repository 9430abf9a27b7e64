/*
 * Lays out children in a column, one axis at a time. Across, a child's CustomLayoutGroupElement
 * decides its side, and the group's own alignment does so for children without one. Down, the
 * children follow each other at their preferred heights, plus equal shares of the spare height if
 * they are to expand.
 */
#include "chat/kit/widgets/CustomLayoutGroup.h"

#include "engine/scene/ComponentClass.h"

namespace Quib::UI {

using Engine::HORIZONTAL;
using Engine::Layout;
using Engine::RectTransform;
using Engine::VERTICAL;

static const Engine::ComponentClasses<CustomLayoutGroup, CustomLayoutGroupElement> customLayoutClasses;

Engine::LayoutSize CustomLayoutGroup::MeasureContent(Engine::Axis axis)
{
    float length = 0;
    ForEachMember([&](RectTransform& child, int index) {
        const float preferred = Layout::Measure(child, axis).preferred;
        // The widest child sets the width, while heights add up with spacing only in between:
        // three children of 20 with a spacing of 5 need 70.
        length = axis == HORIZONTAL ? std::max(length, preferred) : length + preferred + (index > 0 ? spacing : 0);
    });
    return {PaddingOn(axis), PaddingOn(axis) + length};
}

void CustomLayoutGroup::Arrange(Engine::Axis axis)
{
    if (axis == HORIZONTAL)
        ArrangeAcross();
    else
        ArrangeDown();
}

void CustomLayoutGroup::ArrangeAcross()
{
    const float room = InnerLength(HORIZONTAL);
    ForEachMember([&](RectTransform& child, int) {
        const Engine::LayoutSize size = Layout::Measure(child, HORIZONTAL);
        const auto* own = child.Object().Get<CustomLayoutGroupElement>();
        // A flexible child fills the column even if it has an element; its anchor then has no
        // effect.
        const bool fills = size.flexible > 0 || (childForceExpandWidth && !own);
        const float width = fills ? room : std::min(size.preferred, room);
        // The remainder 0, 1 or 2 puts none, half or all of the free width before the child: with
        // a room of 200 and a width of 80, that is 0, 60 or 120.
        const float inset =
            own ? Padding().x + (room - width) * static_cast<float>(static_cast<int>(own->Anchor()) % 3) / 2
                : AlignedInset(HORIZONTAL, width);
        child.DriveSpan(HORIZONTAL, inset, width);
    });
}

void CustomLayoutGroup::ArrangeDown()
{
    const float needed = MeasureContent(VERTICAL).preferred - PaddingOn(VERTICAL);
    // Never negative, so children keep their preferred heights when the column is too short. With
    // a room of 100, two children of 20 and a spacing of 10, 50 is spare and each child becomes 45
    // high.
    const float spare = childForceExpandHeight ? std::max(InnerLength(VERTICAL) - needed, 0.f) : 0;
    const auto count = static_cast<float>(Members().size());
    float inset = AlignedInset(VERTICAL, needed + spare);
    ForEachMember([&](RectTransform& child, int) {
        const float height = Layout::Measure(child, VERTICAL).preferred + spare / count;
        child.DriveSpan(VERTICAL, inset, height);
        inset += height + spacing;
    });
}

void CustomLayoutGroupElement::SetAnchor(Engine::Alignment value)
{
    // The parent places this object, so the parent's layout is marked, and only if the anchor has
    // changed.
    if (std::exchange(anchor, value) != value && Object().Parent())
        Layout::MarkDirty(RectTransform::Of(*Object().Parent()));
}

} // namespace Quib::UI
