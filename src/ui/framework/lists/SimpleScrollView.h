#pragma once
// One column or row of cells that may differ in size. All of them exist, so it is for lists of some dozens. A
// ScrollOcclusion on its object hides the cells out of view.
//
// A cell is as large as the delegate says or, if the delegate gives no size, as its template. It is as broad as the
// list if neither gives a breadth, or if the template has an AspectFitter, which then sets the cell's length.
//
// Positions along the list are distances from its start, in canvas units. Callbacks may be empty, and are dropped if
// the list is deactivated meanwhile.

#include "ui/framework/lists/ListView.h"

namespace Tzor::Trevane::UI {

class SimpleScrollView : public ListView
{
public:
    using ISimpleScrollViewDelegate = IScrollViewDelegate;
    using Callback = std::function<void()>;

    bool Ready() const { return !needsLayout; } // whether the cells are laid out
    void SetDirty() override;

    // Fills the cells again and scrolls to this position: at once, or with `wait` at the end of the frame.
    void Sort(float position = 0, bool wait = false);

    // These wait until the cells are laid out. For an index that doesn't exist, nothing moves and onComplete isn't
    // called.
    void ScrollToIndex(int index, bool immediate = false, bool center = true, Callback onComplete = {});
    void ScrollToPosition(float position, bool immediate, Callback onComplete = {});
    void ScrollToBottom(bool immediate = false, Callback onComplete = {});

    // Scrolls by the shortest way until the range is in view. If it is already in view, nothing moves.
    void ScrollToRange(glm::vec2 start, glm::vec2 end, bool immediate, Callback onComplete = {});

    glm::vec2 GetCellPosition(int index) const; // the cell's anchored position; -100, -100 if the index has no cell
    float GetMinVisibleBound() const { return std::abs(axis.Scrolled()); }
    float GetMaxVisibleBound() const { return GetMinVisibleBound() + axis.Along(ViewSize()); }

    // Whether the whole range is in view. False while a layout is pending.
    bool IsRangeVisible(glm::vec2 start, glm::vec2 end) const;
    bool IsCellInView(int index) const;

    float GetCoordinate(glm::vec2 vector) const { return vector[direction]; }
    void SetAnchoredPosition(float coordinate); // puts the content at this coordinate along the list

private:
    struct Place
    {
        glm::vec2 position;
        glm::vec2 size;
    };

    void OnUpdate() override;

    void Rebuild(float position);
    glm::vec2 MeasureCell(int index) const;
    float FurthestPosition() const;
    void MoveTo(float position);
    Engine::Routine RebuildLater(float position);
    Engine::Routine GoToIndex(int index, bool immediate, bool center, Callback onComplete);
    Engine::Routine GoToPosition(float position, bool immediate, Callback onComplete);

    std::vector<Place> places;
    float length = 0; // the length of all cells together, with margins and padding
    float breadth = 0;
};

} // namespace Tzor::Trevane::UI
