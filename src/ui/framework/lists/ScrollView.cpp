/*
 * Each frame advances the snap, lays the list out again if its data or size has changed, and then
 * exchanges cells if the scroll position has moved. LayOut settles the cell size, the paging and
 * the content's length; LinesInView turns the scroll position into a range of lines, and
 * UpdateCells releases the cells outside it before it shows new ones. Paged lists read their line
 * positions from lineDepths, others compute them from LineStep. Drags and ScrollToIndex only set a
 * goal or a position, which the next frames follow.
 */
#include "ui/framework/lists/ScrollView.h"

#include "canvas/layout/Fitters.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<ScrollView> scrollViewClasses;

void ScrollView::OnUpdate()
{
    if (!Delegate() || lineCount < 1)
        return;
    axis.StepSnap(snapSpeed);
    if (paged && !pagePoints.empty())
        currentPage = axis.ClosestPage(pagePoints);

    if (WasResized()) {
        // The layout scrolls back to the start, so the progress is saved first and restored
        // afterwards. The cell size is cleared because LayOut measures only when it is zero; a
        // plain SetDirty keeps the old size.
        const float progress = Engine::Clamp01(axis.Progress());
        SetDirty();
        cellSize = {0, 0};
        LayOut();
        axis.SetProgress(progress);
    } else if (needsLayout) {
        LayOut();
    }
    // LayOut empties updatedAt, and an empty optional differs from every number, so the cells are
    // always updated after a layout.
    if (std::exchange(updatedAt, axis.Scrolled()) != axis.Scrolled())
        UpdateCells();
}

void ScrollView::LayOut()
{
    // Cleared before the delegate is asked for anything, so that a SetDirty during the layout
    // still leads to another one.
    needsLayout = false;
    updatedAt.reset();
    axis.Attach(Object(), direction);
    float length = axis.Along(Borders());
    if (const int count = CellCount(); count > 0) {
        if (cellSize == glm::vec2(0))
            cellSize = MeasureCell();
        // Rounds up, so that a partly filled line counts: 7 cells in lines of 3 make 3 lines.
        const int lines = (count + lineCount - 1) / lineCount;
        if (centerCells) {
            paged = axis.Along(ViewSize()) > static_cast<float>(lines) * LineStep();
            groupsPerPage = paged ? lines : groupsPerPage;
        }
        // The margin after the last line is taken off: 3 lines of 100 with margins of 10 and
        // borders of 20 give 20 + 330 - 10 = 340.
        length = paged ? LayOutPages(lines) : length + static_cast<float>(lines) * LineStep() - axis.Along(cellMargins);
    }
    // Without paging the list of points is empty, which turns off ScrollToPage and the snap after
    // a drag.
    pagePoints = EvenPages(paged ? std::max(pageCount, 1) : 0);
    FinishLayout(length);
}

glm::vec2 ScrollView::MeasureCell() const
{
    const auto model = UIPrefabsManager::LoadTemplate(Delegate()->GetCellPath(0));
    const auto* shape = model ? model->Root().Get<Engine::AspectFitter>() : nullptr;
    glm::vec2 size = shape ? glm::vec2(shape->Ratio(), 1) : Krel::UI::WindowsManager::ViewSize();
    if (!forceFitCells || size.x <= 0 || size.y <= 0)
        return size;

    // The room for one cell after borders and gaps: a view of 400 with borders of 20, margins of
    // 10 and 3 cells leaves (400 - 20 - 20) / 3 = 120.
    const auto shareOfView = [this](Engine::Axis on, int cells) {
        const auto count = static_cast<float>(std::max(cells, 1));
        return std::max(0.f, (ViewSize()[on] - Borders()[on] - cellMargins[on] * (count - 1)) / count);
    };
    // Scales both sides alike to keep the ratio: in a vertical list, a ratio of 2 and a share of
    // 120 turn (2, 1) into (120, 60).
    size *= shareOfView(axis.Crosswise(), lineCount) / axis.Across(size);
    if (const float widest = shareOfView(direction, groupsPerPage);
        paged && direction == Engine::HORIZONTAL && size.x > widest)
        size *= widest / size.x;
    return size;
}

// Returns the length of the content.
float ScrollView::LayOutPages(int lines)
{
    const float viewLength = std::max(axis.Along(ViewSize()), 1.f), cellLength = axis.Along(cellSize);
    // The room that a full page leaves, half of which goes before its first line. In a view of
    // 600, two lines of 250 with a margin of 10 leave 90, so the page margin is 45. Without
    // padding, the lines start at 45 and 305, and the third at 645 on the next page.
    const float free = viewLength - static_cast<float>(groupsPerPage) * LineStep() + axis.Along(cellMargins);
    const float pageMargin = std::max(0.f, std::trunc(free / 2));

    lineDepths.clear();
    int page = 0;
    float depth = axis.Along(Leading()) + pageMargin;
    for (int line = 0, onPage = 0; line < lines; line++, onPage++) {
        // A line that ends exactly on the edge of its page begins the next one. The first line of a page always stays,
        // even if it is too long, since the next page has no more room.
        const bool reachesEdge = std::trunc(depth + cellLength) >= std::ceil(viewLength) * static_cast<float>(page + 1);
        if (onPage > 0 && (reachesEdge || onPage == groupsPerPage)) {
            depth = viewLength * static_cast<float>(++page) + pageMargin;
            onPage = 0;
        }
        lineDepths.push_back(depth);
        depth += LineStep();
    }
    pageCount = page + 1;
    return viewLength * static_cast<float>(pageCount);
}

std::pair<int, int> ScrollView::LinesInView() const
{
    const float start = std::max(0.f, axis.Scrolled()), end = start + axis.Along(ViewSize());
    if (paged) {
        const auto firstFrom = [this](float depth) {
            return static_cast<int>(std::ranges::lower_bound(lineDepths, depth) - lineDepths.begin());
        };
        // Steps back by one cell length, so that a line that began before the view but still
        // reaches into it is included. The search relies on lineDepths being in ascending order.
        return {firstFrom(start - axis.Along(cellSize)), firstFrom(end)};
    }
    if (LineStep() <= 0)
        return {0, 0};
    // With a leading padding of 20 and steps of 110, a view of 400 scrolled to 250 gives 2 for its
    // start and 5 for its end, so the range is 2 to 6, without 6.
    const auto lineAt = [this](float depth) { return static_cast<int>((depth - axis.Along(Leading())) / LineStep()); };
    return {std::max(0, lineAt(start)), lineAt(end) + 1};
}

void ScrollView::UpdateCells()
{
    const auto [firstLine, endLine] = LinesInView();
    const int first = firstLine * lineCount, end = std::min(CellCount(), endLine * lineCount);
    // The map is sorted by index, so cells out of view are at its two ends. Releasing them first
    // lets the loop below use them again.
    while (!visibleCells.empty() && visibleCells.begin()->first < first)
        ReleaseCell(visibleCells.begin()->first);
    while (!visibleCells.empty() && visibleCells.rbegin()->first >= end)
        ReleaseCell(visibleCells.rbegin()->first);

    // The loop ends early if filling a cell has changed the data or closed the screen.
    for (int index = first; index < end && !needsLayout && Delegate(); index++) {
        // This also holds for the null entry of a missing template.
        if (visibleCells.contains(index))
            continue;
        const int line = index / lineCount;
        const float depth = paged ? lineDepths[line] : axis.Along(Leading()) + LineStep() * static_cast<float>(line);
        const float inset = axis.Across(Leading() + (cellSize + cellMargins) * static_cast<float>(index % lineCount));
        ShowCell(index, axis.Position(depth, inset), cellSize, !paged && line == firstLine);
    }
}

void ScrollView::OnDrag(Engine::PointerEvent&)
{
    if (!paged || axis.IsLocked())
        return;
    // Kept from the first drag event on, since the closest page changes as the finger moves.
    if (!dragStartPage)
        dragStartPage = axis.ClosestPage(pagePoints);
    axis.StopSnap();
}

void ScrollView::OnEndDrag(Engine::PointerEvent& event)
{
    ListView::OnEndDrag(event);
    const std::optional<int> startPage = std::exchange(dragStartPage, std::nullopt);
    if (!startPage || pagePoints.empty() || !axis.IsBetweenEnds())
        return;
    int page = axis.ClosestPage(pagePoints);
    // A flick counts only if the drag itself has not reached another page, so one swipe does not
    // turn two: from page 2, a fast release nearest to 2 goes to 3, and one nearest to 3 stays
    // there.
    if (page == startPage)
        page += axis.FlickDirection(inertiaCutoff);
    ScrollToPage(std::clamp(page, 0, static_cast<int>(pagePoints.size()) - 1));
}

void ScrollView::ScrollToPage(int page)
{
    if (page >= 0 && page < std::ssize(pagePoints))
        axis.StartSnap(pagePoints[page]);
}

void ScrollView::ScrollToIndex(int index, bool immediate)
{
    StartRoutine(GoToIndex(index, immediate));
}

Engine::Routine ScrollView::GoToIndex(int index, bool immediate)
{
    // A pending layout would scroll back to the start and undo the jump.
    co_await UntilLaidOut();
    const int count = CellCount();
    if (count < 2 || lineCount < 1)
        co_return;

    // In the list's second half, aims one line further, so that the last line comes wholly into view.
    const int line = std::clamp(index, 0, count - 1) / lineCount, lines = count / lineCount;
    const float progress =
        Engine::InverseLerp(0, static_cast<float>(lines), static_cast<float>(line + (lines / 2 < line)));
    if (immediate)
        axis.SetProgress(progress);
    // After an immediate jump, a snap that is still running gets the new goal, or it would pull
    // the list away again.
    if (!immediate || axis.IsSnapping())
        axis.StartSnap(progress);
}

} // namespace Tzor::Trevane::UI
