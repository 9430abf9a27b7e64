#pragma once
// Positions rectangles, and sizes them by their content. All changed rectangles are laid out before the updates of a
// frame and again before it is drawn: first their widths, then their heights, since a text's height depends on its
// width.
//
// The size that a rectangle asks for on an axis is the first of these that exists:
//  1. its LayoutElement;
//  2. its own size, if that is above 0 and no ContentFitter or AspectFitter sets it;
//  3. its content: a label's text, or the children of its group.
// So a label of size 0 in a row is as wide as its text, and an icon keeps its size.

#include "canvas/RectTransform.h"

namespace Engine {

// A component that knows how large the content of its object is. It calls Layout::MarkDirty when that size changes.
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
    // Marks the rectangle and the groups around it for a layout before the next picture.
    static void MarkDirty(RectTransform& rect);

    // Lays out the rectangle and all below it at once, so that their sizes can be read.
    static void Force(RectTransform& rect);

    // Lays out all marked rectangles at once. Called in each frame.
    static void Flush();

    static bool IsRunning();

    // The size that the rectangle asks for. A group around it may give it another.
    static LayoutSize Measure(RectTransform& rect, Axis axis);

    static bool IsMember(const RectTransform& rect); // whether its parent's group places it

private:
    friend class RectTransform;

    static void NoteResized(RectTransform& rect, bool widthChanged);
    static RectTransform& Invalidate(RectTransform& rect);
    static void Run(RectTransform& top);
    static void Pass(RectTransform& rect, Axis axis);
};

// The base of all components that affect the layout. Enabling or disabling one marks its rectangle for a new layout.
class LayoutComponent : public Component
{
public:
    RectTransform& GetRect() const;

protected:
    void MarkDirty();

    // Subclasses that override OnEnable or OnDisable must call this class's version.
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
