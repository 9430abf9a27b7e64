#include "canvas/RectTransform.h"

#include "canvas/drawing/CanvasChanges.h"
#include "canvas/layout/Layout.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<RectTransform> rectTransformClasses;

RectTransform* RectTransform::On(const SceneObject& object)
{
    // The rectangle is usually the first component, and comparing addresses is quicker than a search.
    if (object.ComponentCount() > 0 && &object.ComponentAt(0).Class() == &typeid(RectTransform))
        return static_cast<RectTransform*>(&object.ComponentAt(0));
    return object.GetExact<RectTransform>();
}

RectTransform& RectTransform::Of(SceneObject& object)
{
    RectTransform* rect = On(object);
    return rect ? *rect : object.Add<RectTransform>();
}

RectTransform* RectTransform::ParentRect() const
{
    const SceneObject* parent = Object().Parent();
    return parent ? On(*parent) : nullptr;
}

void RectTransform::SetAnchors(glm::vec2 min, glm::vec2 max)
{
    if (min == anchorMin && max == anchorMax)
        return;
    anchorMin = min;
    anchorMax = max;
    Reshape();
}

void RectTransform::SetPivot(glm::vec2 value)
{
    if (std::exchange(pivot, value) != value)
        Reshape();
}

void RectTransform::SetSizeDelta(glm::vec2 value)
{
    if (value == wishedSize.value_or(sizeDelta) && value == sizeDelta)
        return;
    sizeDelta = value;
    wishedSize.reset();
    Reshape();
}

void RectTransform::SetAnchoredPosition(glm::vec2 value)
{
    if (std::exchange(anchoredPosition, value) != value && attached)
        Place(ParentArea());
}

void RectTransform::PinTo(glm::vec2 point)
{
    SetAnchors(point, point);
    SetPivot(point);
}

void RectTransform::FillParent()
{
    SetAnchors({0, 0}, {1, 1});
    SetSizeDelta({0, 0});
    SetAnchoredPosition({0, 0});
}

void RectTransform::SetSize(glm::vec2 value)
{
    SetSizeDelta(value - ParentArea().Size() * (anchorMax - anchorMin));
}

Rect RectTransform::LocalRect() const
{
    if (attached)
        return area;
    const glm::vec2 size = ParentArea().Size() * (anchorMax - anchorMin) + sizeDelta;
    return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
}

std::array<glm::vec3, 4> RectTransform::WorldCorners() const
{
    const glm::vec2 min = LocalRect().Min(), max = LocalRect().Max();
    const SceneObject& object = Object();
    return {object.ToWorld({min, 0}), object.ToWorld({min.x, max.y, 0}), object.ToWorld({max, 0}),
            object.ToWorld({max.x, min.y, 0})};
}

Rect RectTransform::RectIn(const SceneObject& space) const
{
    if (&space == &Object())
        return LocalRect();
    glm::vec2 min(INFINITY), max(-INFINITY);
    for (const glm::vec3& corner : WorldCorners()) {
        const glm::vec2 point = space.ToLocal(corner);
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return Rect::Between(min, max);
}

float RectTransform::WishedSize(Axis axis) const
{
    return Stretches(axis) ? 0 : wishedSize.value_or(sizeDelta)[axis];
}

void RectTransform::DriveSize(Axis axis, float value)
{
    const Rect parentArea = ParentArea();
    wishedSize = wishedSize.value_or(sizeDelta);
    sizeDelta[axis] = value - parentArea.Size()[axis] * (anchorMax[axis] - anchorMin[axis]);
    if (attached)
        Place(parentArea);
}

void RectTransform::DriveSpan(Axis axis, float inset, float length)
{
    const Rect parentArea = ParentArea();
    const float start = axis == HORIZONTAL ? parentArea.x + inset : parentArea.Max().y - inset - length;
    anchoredPosition[axis] = start + length * pivot[axis] - AnchorPoint(parentArea)[axis];
    DriveSize(axis, length);
}

Rect RectTransform::ParentArea() const
{
    const RectTransform* parent = ParentRect();
    return parent ? parent->LocalRect() : Rect();
}

// The point from which the anchored position is measured, in the parent's space.
glm::vec2 RectTransform::AnchorPoint(const Rect& parentArea) const
{
    return parentArea.Min() + parentArea.Size() * (anchorMin + (anchorMax - anchorMin) * pivot);
}

void RectTransform::Reshape()
{
    if (!attached)
        return;
    Place(ParentArea());
    Layout::MarkDirty(*this);
}

// Updates the object's position, the area and all rectangles below from the stored values.
void RectTransform::Place(const Rect& parentArea)
{
    SceneObject& object = Object();
    placing = true;
    object.SetPosition({AnchorPoint(parentArea) + anchoredPosition, object.Position().z});
    placing = false;

    const glm::vec2 size = parentArea.Size() * (anchorMax - anchorMin) + sizeDelta;
    const Rect before = std::exchange(area, {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y});
    if (area == before)
        return;
    CanvasChanges::Note();
    for (int i = 0; i < object.ChildCount(); i++) {
        if (RectTransform* child = On(object.Child(i)); child && child->attached) {
            child->Place(area);
            if (child->parts.aspectFitter && !Layout::IsMember(*child))
                Layout::MarkDirty(*child);
        }
    }
    if (size == before.Size())
        return;
    Layout::NoteResized(*this, size.x != before.width);
    if (IsActive())
        onResized.Call();
}

void RectTransform::OnAttach()
{
    attached = true;
    placedUnder = Object().Parent();
    Reshape();
}

void RectTransform::OnTransformChanged(TransformPart part)
{
    if (Object().IsActive())
        CanvasChanges::Note();
    if (part == TransformPart::POSITION && attached && !placing)
        anchoredPosition = glm::vec2(Object().Position()) - AnchorPoint(ParentArea());
}

void RectTransform::OnParentChanged()
{
    CanvasChanges::Note();
    if (std::exchange(placedUnder, Object().Parent()) != Object().Parent())
        Reshape();
}

void RectTransform::OnChildrenChanged()
{
    CanvasChanges::Note();
    if (parts.layoutGroup)
        Layout::MarkDirty(*this);
}

} // namespace Engine
