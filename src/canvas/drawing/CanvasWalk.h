#pragma once
// Goes from a root canvas down to its graphics, and works out what each inherits. Drawing and hit tests both use it, so
// they agree on what is where.

#include "canvas/Canvas.h"
#include "canvas/CanvasGroup.h"
#include "canvas/controls/ScrollRect.h"

namespace Engine {

// A mapping of the plane. There is no perspective, so a rotation out of the plane only narrows the picture.
struct Affine
{
    glm::vec2 x{1, 0};
    glm::vec2 y{0, 1};
    glm::vec2 origin{0, 0};

    glm::vec2 operator()(glm::vec2 point) const { return x * point.x + y * point.y + origin; }
    // Nothing if the mapping scales everything to a line or a point.
    std::optional<glm::vec2> Undo(glm::vec2 point) const;

    // The upright box around the mapped rectangle.
    Rect Box(const Rect& rect) const
    {
        const glm::vec2 size = glm::abs(x * rect.width) + glm::abs(y * rect.height);
        const glm::vec2 min = (*this)(rect.Center()) - size * 0.5f;
        return {min.x, min.y, size.x, size.y};
    }

    bool operator==(const Affine&) const = default;
};

// How an object is drawn and hit, in the space of the root canvas.
struct CanvasState
{
    Affine toCanvas;
    Rect clip;
    float alpha = 1;
    float grey = 0;
    int order = 0;
    bool blocksHits = true;
    const Canvas* canvas = nullptr; // the nearest one on or above the object

    bool operator==(const CanvasState&) const = default;
};

class CanvasWalk
{
public:
    enum class Faded
    {
        SKIP,
        VISIT,
    };

    CanvasWalk(const Canvas& root, Faded faded);

    // Calls visit(graphic, rect, state) in the order of the tree. The visitor must not change the tree.
    template <class Visitor> void Run(const Visitor& visit)
    {
        Descend(rootRect.Object(), &rootRect, RootState(), visit);
    }

    std::optional<CanvasState> StateOf(const SceneObject& object) const; // nothing if Run skips the object

    // Whether the last run met an object that has no RectTransform, but a child with one. CanvasChanges doesn't count
    // changes of such a parent, so the canvas must be walked in every frame.
    bool MetPlainObject() const { return metPlainObject; }

private:
    CanvasState RootState() const;
    void ApplyParts(const RectTransform& rect, CanvasState& state) const;

    // Turns the parent's state into the child's. False if the child and all below it are hidden.
    bool Enter(const SceneObject& child, const RectTransform* rect, const RectTransform* parent,
               CanvasState& state) const;

    template <class Visitor>
    void Descend(const SceneObject& object, const RectTransform* rect, const CanvasState& state, const Visitor& visit)
    {
        if (rect && rect->parts.graphic)
            visit(*rect->parts.graphic, *rect, state);
        for (int i = 0; i < object.ChildCount(); i++) {
            const SceneObject& child = object.Child(i);
            if (!child.IsActiveSelf())
                continue;
            const RectTransform* childRect = RectTransform::On(child);
            metPlainObject |= childRect && !rect;
            if (CanvasState below = state; Enter(child, childRect, rect, below))
                Descend(child, childRect, below, visit);
        }
    }

    const Canvas& root;
    const RectTransform& rootRect;
    Faded faded;
    bool metPlainObject = false;
};

} // namespace Engine
