/*
 * Works out the state of objects below a root canvas, one level at a time. RootState begins the
 * chain, and Enter turns a copy of the parent's state into the child's: first the mapping, then
 * the tests that hide a whole branch, then what the child's own parts add. StateOf takes the same
 * steps for a single object.
 */
#include "canvas/drawing/CanvasWalk.h"

namespace Engine {

std::optional<glm::vec2> Affine::Undo(glm::vec2 point) const
{
    const float determinant = x.x * y.y - y.x * x.y;
    if (determinant == 0)
        return {};
    point -= origin;
    // With x = (2, 0), y = (0, 4) and origin (10, 0), the point (14, 8) comes from (2, 2).
    return glm::vec2(point.x * y.y - point.y * y.x, point.y * x.x - point.x * x.y) / determinant;
}

CanvasWalk::CanvasWalk(const Canvas& root, Faded faded)
    : root(root), rootRect(RectTransform::Of(root.Object())), faded(faded)
{
}

CanvasState CanvasWalk::RootState() const
{
    CanvasState state{.toCanvas = {}, .clip = rootRect.LocalRect(), .order = root.SortingOrder()};
    ApplyParts(rootRect, state);
    return state;
}

void CanvasWalk::ApplyParts(const RectTransform& rect, CanvasState& state) const
{
    if (const Canvas* canvas = rect.parts.canvas) {
        state.canvas = canvas;
        if (canvas->OverridesSorting()) {
            state.order = canvas->SortingOrder();
            // Such a canvas escapes the masks above it, but still inherits alpha and grey. A mask
            // on the same object is applied further down, so it still clips.
            state.clip = rootRect.LocalRect();
        }
    }
    if (const CanvasGroup* group = rect.parts.group) {
        state.alpha *= group->Alpha();
        state.grey = std::max(state.grey, group->Grey());
        state.blocksHits &= group->blocksHits;
    }
    // The clip is an upright rectangle, so a rotated mask clips to the box around it.
    if (rect.parts.mask)
        state.clip = state.clip.Intersection(state.toCanvas.Box(rect.LocalRect()));
}

bool CanvasWalk::Enter(const SceneObject& child, const RectTransform* rect, const RectTransform* parent,
                       CanvasState& state) const
{
    Affine& map = state.toCanvas;
    // The position is in the parent's space, so it has to be mapped before the axes are turned and
    // scaled.
    map.origin = map(child.Position());
    if (const glm::quat& q = child.Rotation(); q.x != 0 || q.y != 0 || q.z != 0) {
        // The first two columns of the rotation matrix, without z. A turn of 60 degrees about y
        // gives right = (0.5, 0), half the width.
        const glm::vec2 right(1 - 2 * (q.y * q.y + q.z * q.z), 2 * (q.x * q.y + q.w * q.z));
        const glm::vec2 up(2 * (q.x * q.y - q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z));
        map = {map.x * right.x + map.y * right.y, map.x * up.x + map.y * up.y, map.origin};
    }
    map.x *= child.Scale().x;
    map.y *= child.Scale().y;
    if (!rect)
        return true;
    if (rect->parts.canvas && !rect->parts.canvas->IsEnabled())
        return false;

    if (const ScrollOcclusion* occlusion = parent ? parent->parts.occlusion : nullptr) {
        const Rect area = rect->LocalRect();
        const Rect reach = Rect::Between(area.Min() - occlusion->margin, area.Max() + occlusion->margin);
        // An empty rectangle says nothing about where the children are, so such a child is kept.
        if (!area.IsEmpty() && !map.Box(reach).Overlaps(state.clip))
            return false;
    }
    ApplyParts(*rect, state);
    return state.alpha > 0 || faded == Faded::VISIT;
}

std::optional<CanvasState> CanvasWalk::StateOf(const SceneObject& object) const
{
    if (&object == &root.Object())
        return RootState();
    const SceneObject* parent = object.Parent();
    // Climbs to the root first and applies Enter on the way back. An object that isn't below this
    // root runs out of parents and gives nothing.
    std::optional<CanvasState> state = parent && object.IsActiveSelf() ? StateOf(*parent) : std::nullopt;
    if (state && Enter(object, RectTransform::On(object), RectTransform::On(*parent), *state))
        return state;
    return {};
}

} // namespace Engine
