#pragma once
// How rectangles get their places and sizes from what they hold. Twice in a frame, what has changed is laid out anew:
// all widths first, then all heights, so that a text can say how high it is at the width that it got.
//
// What a rectangle asks for on an axis is the first of these that says anything:
//  1. its LayoutElement;
//  2. its own size, if that is above 0 and no ContentFitter or AspectFitter sets it;
//  3. its content: a label's text, or the children of its group.
// So a label of size 0 in a row is as wide as its text, and an icon keeps its size.

#include "canvas/RectTransform.h"

namespace Engine {

// A component that knows how large the content of its object is. It calls Layout::MarkDirty when that changes.
class ILayoutSource
{
public:
    virtual ~ILayoutSource() = default;

    // When the height is asked for, the rectangle has its final width.
    virtual LayoutSize MeasureContent(Axis axis) = 0;
};

class Layout
{
public:
    // Lays the rectangle and the groups around it out before the next picture.
    static void MarkDirty(RectTransform& rect);

    // Lays the rectangle and all below it out at once, so that their sizes can be read.
    static void Force(RectTransform& rect);

    // Lays out at once all that is marked. The frame calls this.
    static void Flush();

    static bool IsRunning();

    // The size that the rectangle asks of a group around it.
    static LayoutSize Measure(RectTransform& rect, Axis axis);

    static bool IsMember(const RectTransform& rect); // whether its parent's group places it

private:
    friend class RectTransform;

    static void NoteResized(RectTransform& rect, bool widthChanged);
    static RectTransform& Invalidate(RectTransform& rect);
    static void Run(RectTransform& top);
    static void Pass(RectTransform& rect, Axis axis);
};

// The base of all components that shape the layout, which is done anew when one comes or goes.
class LayoutComponent : public Component
{
public:
    RectTransform& GetRect() const;

protected:
    void MarkDirty();

    // Subclasses that override these must call them.
    void OnEnable() override;
    void OnDisable() override;

    template <class T> void Change(T& member, const T& value)
    {
        if (std::exchange(member, value) != value)
            MarkDirty();
    }

private:
    virtual void Enter(RectParts& parts, bool enabled) = 0;
};

} // namespace Engine
