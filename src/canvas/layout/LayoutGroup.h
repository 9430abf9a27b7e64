#pragma once
// Groups place the active children of their object in the order of the siblings. They set anchored positions and size
// deltas, and leave anchors, pivots and scales alone. layout/Layout.h says what a child asks for.

#include "canvas/layout/Layout.h"

#include <vector>

namespace Engine {

enum class Alignment
{
    TOP_LEFT,
    TOP,
    TOP_RIGHT,
    LEFT,
    CENTER,
    RIGHT,
    BOTTOM_LEFT,
    BOTTOM,
    BOTTOM_RIGHT,
};
JSON_ENUM(Alignment, TOP_LEFT, TOP, TOP_RIGHT, LEFT, CENTER, RIGHT, BOTTOM_LEFT, BOTTOM, BOTTOM_RIGHT)

class LayoutGroup : public LayoutComponent, public ILayoutSource
{
public:
    glm::vec4 Padding() const { return padding; } // left, top, right, bottom
    void SetPadding(const glm::vec4& value) { Change(padding, value); }
    void SetAlignment(Alignment value) { Change(align, value); }

    template <class F> static void Fields(F& f)
    {
        f("padding", &LayoutGroup::padding);
        f("align", &LayoutGroup::align);
    }

protected:
    friend class Layout;

    virtual void Arrange(Axis axis) = 0;

    const std::vector<RectTransform*>& Members(); // the children that it places

    // Calls work(child, index). Listeners may change the group while a child is resized.
    template <class Work> void ForEachMember(const Work& work)
    {
        Members();
        for (size_t i = 0; i < members.size(); i++)
            work(*members[i], static_cast<int>(i));
    }

    float PaddingOn(Axis axis) const { return padding[axis] + padding[axis + 2]; }
    float InnerLength(Axis axis) const;
    float AlignedInset(Axis axis, float length) const; // the inset at which content of that length begins

private:
    void Enter(RectParts& parts, bool enabled) override { parts.layoutGroup = enabled ? this : nullptr; }

    glm::vec4 padding{0};
    Alignment align = Alignment::CENTER;
    std::vector<RectTransform*> members;
};

// Puts the children into one line. If the line is too short they shrink towards their minimum; room that is left over
// goes to flexible children. A child whose anchors stretch across the line fills its breadth.
class StackLayout : public LayoutGroup
{
public:
    float Spacing() const { return spacing; }
    void SetSpacing(float value) { Change(spacing, value); }

    LayoutSize MeasureContent(Axis axis) override;

    template <class F> static void Fields(F& f)
    {
        LayoutGroup::Fields(f);
        f("spacing", &StackLayout::spacing);
        f("stretch", &StackLayout::stretch);
        f("equal", &StackLayout::equal);
        f("reverse", &StackLayout::reverse);
    }

protected:
    explicit StackLayout(Axis along) : along(along) {}

private:
    void Arrange(Axis axis) override;
    void ArrangeAlong();
    LayoutSize MeasureMembers(Axis axis);
    float Gaps();

    const Axis along;
    float spacing = 0;
    bool stretch = false; // every child fills the breadth
    bool equal = false;   // the children share the length equally
    bool reverse = false; // the last child comes first
};

class RowLayout : public StackLayout
{
public:
    RowLayout() : StackLayout(HORIZONTAL) {}
};

class ColumnLayout : public StackLayout
{
public:
    ColumnLayout() : StackLayout(VERTICAL) {}
};

enum class Corner
{
    TOP_LEFT,
    TOP_RIGHT,
    BOTTOM_LEFT,
    BOTTOM_RIGHT,
};
JSON_ENUM(Corner, TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT)

// Puts the children into cells of one size, row by row.
class GridLayout : public LayoutGroup
{
public:
    glm::vec2 Spacing() const { return spacing; }
    void SetCellSize(glm::vec2 value) { Change(cellSize, value); }
    void SetSpacing(glm::vec2 value) { Change(spacing, value); }
    void SetColumns(int value) { Change(columns, value); }
    void SetStartCorner(Corner value) { Change(startCorner, value); }

    LayoutSize MeasureContent(Axis axis) override;

    template <class F> static void Fields(F& f)
    {
        LayoutGroup::Fields(f);
        f("cellSize", &GridLayout::cellSize);
        f("spacing", &GridLayout::spacing);
        f("columns", &GridLayout::columns);
        f("startCorner", &GridLayout::startCorner);
        f("alignLastRow", &GridLayout::alignLastRow);
    }

private:
    void Arrange(Axis axis) override;
    int ColumnCount() const;
    float Span(Axis axis, int cells) const;

    glm::vec2 cellSize{64};
    glm::vec2 spacing{0};
    int columns = 0; // 0: as many as fit
    Corner startCorner = Corner::TOP_LEFT;
    bool alignLastRow = false; // aligns an incomplete last row separately, for example to centre it
};

} // namespace Engine
