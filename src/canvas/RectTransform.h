#pragma once
// The rectangle of an object on a canvas, in canvas units with y upwards. Its size depends on two anchors, which are
// fractions of the parent's rectangle:
//
//     size = parent's size * (anchorMax - anchorMin) + sizeDelta
//
// The anchored position is the offset from the anchors to the pivot, which is the origin of the object. It always
// matches x and y of the object's local position: changing the object's local or world position changes the anchored
// position, and the reverse. Each setter leaves the other values alone, and all getters are up to date at once, even in
// a template.

#include "engine/scene/SceneObject.h"
#include "json/Fields.h"

#include <array>

namespace Engine {

class AspectFitter;
class Canvas;
class CanvasGroup;
class ContentFitter;
class Graphic;
class ILayoutSource;
class LayoutElement;
class LayoutGroup;
class RectMask;
class ScrollOcclusion;

// An axis can index a vector: size[axis].
enum Axis
{
    HORIZONTAL,
    VERTICAL,
};
JSON_ENUM(Axis, HORIZONTAL, VERTICAL)

// The size that a rectangle asks for on one axis; see layout/Layout.h.
struct LayoutSize
{
    float min = 0;
    float preferred = 0;
    float flexible = 0; // its weight when the group shares out the room that is left over
};

// The enabled components that shape how a rectangle is drawn and laid out. Each registers itself here, so the canvas
// needn't search for them.
struct RectParts
{
    Graphic* graphic = nullptr;
    CanvasGroup* group = nullptr;
    RectMask* mask = nullptr;
    Canvas* canvas = nullptr;             // set even while it is disabled
    ScrollOcclusion* occlusion = nullptr; // set if this is the content of a scroll area
    LayoutGroup* layoutGroup = nullptr;
    LayoutElement* element = nullptr;
    ContentFitter* contentFitter = nullptr;
    AspectFitter* aspectFitter = nullptr;
    ILayoutSource* measuredGraphic = nullptr;
};

class RectTransform final : public Component
{
public:
    Listeners<> onResized; // called only while the component is active
    RectParts parts;

    // Returns the object's rectangle. Adds one if there is none.
    static RectTransform& Of(SceneObject& object);
    static RectTransform* On(const SceneObject& object); // null if it has none

    glm::vec2 AnchorMin() const { return anchorMin; }
    glm::vec2 AnchorMax() const { return anchorMax; }
    glm::vec2 Pivot() const { return pivot; }
    glm::vec2 SizeDelta() const { return sizeDelta; }
    glm::vec2 AnchoredPosition() const { return anchoredPosition; }
    void SetAnchors(glm::vec2 min, glm::vec2 max);
    void SetPivot(glm::vec2 value);
    void SetSizeDelta(glm::vec2 value);
    void SetAnchoredPosition(glm::vec2 value);

    void PinTo(glm::vec2 point); // sets both anchors and the pivot: {0, 1} is the top left corner
    void FillParent();
    bool Stretches(Axis axis) const { return anchorMin[axis] != anchorMax[axis]; }

    glm::vec2 Size() const { return LocalRect().Size(); }
    void SetSize(glm::vec2 value);                 // sets the size, whatever the anchors are
    Rect LocalRect() const;                        // relative to the pivot
    Rect RectIn(const SceneObject& space) const;   // the box around the rectangle, in that object's own space
    std::array<glm::vec3, 4> WorldCorners() const; // from the bottom left, clockwise

    RectTransform* ParentRect() const; // null if the parent has none

    // For layouts. The size that a layout sets doesn't replace the wished size.
    float WishedSize(Axis axis) const; // the size that a template or code asked for; 0 if it stretches
    void DriveSize(Axis axis, float value);
    void DriveSpan(Axis axis, float inset, float length); // `inset` counts from the parent's left or top edge

    template <class F> static void Fields(F& f)
    {
        f("anchorMin", &RectTransform::anchorMin);
        f("anchorMax", &RectTransform::anchorMax);
        f("pivot", &RectTransform::pivot);
        f("anchoredPosition", &RectTransform::anchoredPosition);
        f("sizeDelta", &RectTransform::sizeDelta);
        f.Unserialised(&RectTransform::wishedSize);
    }

private:
    friend class Layout;

    void OnAttach() override;
    void OnTransformChanged(TransformPart part) override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;

    Rect ParentArea() const;
    glm::vec2 AnchorPoint(const Rect& parentArea) const;
    void Reshape();
    void Place(const Rect& parentArea);

    glm::vec2 anchorMin{0.5f};
    glm::vec2 anchorMax{0.5f};
    glm::vec2 pivot{0.5f};
    glm::vec2 anchoredPosition{0};
    glm::vec2 sizeDelta{0};
    std::optional<glm::vec2> wishedSize; // set once a layout has changed sizeDelta

    Rect area;             // follows from the values above once the rectangle is attached
    bool attached = false; // false in a template
    bool placing = false;
    const SceneObject* placedUnder = nullptr; // its parent when it was last placed; may be gone, so only compare it

    // For each axis: the size that the rectangle last asked of its group, and whether it must be laid out.
    std::array<std::optional<LayoutSize>, 2> asked;
    std::array<bool, 2> needsLayout{true, true};
    bool queued = false;
};

} // namespace Engine
