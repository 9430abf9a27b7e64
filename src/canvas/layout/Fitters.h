#pragma once
// Fitters set the size of their own rectangle, around its pivot.

#include "canvas/layout/Layout.h"

namespace Engine {

// Makes its rectangle as large as its text, or as the children of its group.
class ContentFitter : public LayoutComponent
{
public:
    bool Fits(Axis axis) const { return axis == HORIZONTAL ? width : height; }
    void SetFits(Axis axis, bool value) { Change(axis == HORIZONTAL ? width : height, value); }

    template <class F> static void Fields(F& f)
    {
        f("width", &ContentFitter::width);
        f("height", &ContentFitter::height);
    }

private:
    void Enter(RectParts& parts, bool enabled) override { parts.contentFitter = enabled ? this : nullptr; }

    bool width = false;
    bool height = false;
};

enum class AspectMode
{
    NONE, // sets no size; lists may still use the ratio for their cells
    WIDTH_CONTROLS_HEIGHT,
    HEIGHT_CONTROLS_WIDTH,
    FIT_IN_PARENT,
    ENVELOPE_PARENT,
};
JSON_ENUM(AspectMode, NONE, WIDTH_CONTROLS_HEIGHT, HEIGHT_CONTROLS_WIDTH, FIT_IN_PARENT, ENVELOPE_PARENT)

// Gives its rectangle a fixed ratio of width to height.
class AspectFitter : public LayoutComponent
{
public:
    float Ratio() const { return ratio; } // width to height
    AspectMode Mode() const { return mode; }
    void SetRatio(float value) { Change(ratio, value); }
    void SetMode(AspectMode value) { Change(mode, value); }

    // The length that the fitter sets on this axis; empty if it leaves the axis alone.
    std::optional<float> Length(Axis axis) const;

    template <class F> static void Fields(F& f)
    {
        f("ratio", &AspectFitter::ratio);
        f("mode", &AspectFitter::mode);
    }

private:
    void Enter(RectParts& parts, bool enabled) override { parts.aspectFitter = enabled ? this : nullptr; }

    float ratio = 1;
    AspectMode mode = AspectMode::NONE;
};

} // namespace Engine
