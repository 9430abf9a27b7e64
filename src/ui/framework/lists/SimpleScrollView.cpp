/*
 * Lays out a list of cells of differing size along one axis and scrolls it. Rebuild measures the
 * cells, stores their places and then fills them; the scroll and visibility methods work from
 * those places and from the axis, which holds the scrolled distance. OnUpdate drives both pending
 * layouts and running snaps, so neither advances without a delegate. Scroll requests run as
 * routines that first wait for the layout, because lengths and indexes mean nothing before it.
 */
#include "ui/framework/lists/SimpleScrollView.h"

#include "canvas/layout/Fitters.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "engine/time/Clock.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<SimpleScrollView> simpleScrollViewClasses;

void SimpleScrollView::SetDirty()
{
    // The copy keeps hold of the cells that were shown, whatever the base call does to
    // visibleCells. They are switched off because free cells would otherwise stay active.
    const auto shown = visibleCells;
    ListView::SetDirty();
    for (const auto& [index, cell] : shown)
        if (cell)
            cell.Get()->Object().SetActive(false);
}

void SimpleScrollView::OnUpdate()
{
    if (!Delegate())
        return;
    axis.StepSnap(snapSpeed);
    if (needsLayout) {
        Rebuild(0);
    } else if (WasResized()) {
        // The position is read first, since a rebuild or a new content length can move the
        // content. Cells need new measurements only if the breadth has changed; a change in length
        // alone just needs the layout finished again. The final clamp keeps a grown view from
        // showing space beyond the end.
        const float position = GetMinVisibleBound();
        if (axis.Across(ViewSize()) != breadth)
            Rebuild(position);
        FinishLayout(length);
        MoveTo(std::min(position, FurthestPosition()));
    }
}

void SimpleScrollView::Rebuild(float position)
{
    // Runs before anything is measured, so that the old cells are gone when the new places are
    // filled.
    SetDirty();
    axis.Attach(Object(), direction);
    breadth = axis.Across(ViewSize());
    places.clear();
    float depth = axis.Along(Leading());
    for (int index = 0, count = CellCount(); index < count; index++) {
        places.push_back({axis.Position(depth, axis.Across(Leading())), MeasureCell(index)});
        // The margin goes between cells, not after the last one. With a leading padding of 10,
        // cells of 100 and 50 and a margin of 5, the cells start at 10 and 115 and depth ends at
        // 165; line by line, only the trailing padding is then missing from the length.
        depth += axis.Along(places.back().size) + (index + 1 < count ? axis.Along(cellMargins) : 0);
    }
    length = depth + axis.Along(Borders() - Leading());
    FinishLayout(length);
    // Cleared before the cells are filled, so that a cell which makes the list dirty again is
    // noticed by the loop below.
    needsLayout = false;
    axis.SetScrolled(position);

    // The loop ends early if filling a cell has changed the data or closed the screen.
    for (int index = 0; index < std::ssize(places) && !needsLayout && Delegate(); index++)
        if (!visibleCells.contains(index))
            ShowCell(index, places[index].position, places[index].size, false);
}

glm::vec2 SimpleScrollView::MeasureCell(int index) const
{
    glm::vec2 size = Delegate()->GetCellSize(index);
    const float innerBreadth = axis.Across(ViewSize() - Borders());
    // A delegate size counts as missing only if both parts are zero. If the template or its rect
    // is missing too, the cell keeps a size of zero but still has its place, so indexes stay in
    // step.
    if (size == glm::vec2(0)) {
        const auto model = UIPrefabsManager::LoadTemplate(Delegate()->GetCellPath(index));
        const auto* rect = model ? Engine::RectTransform::On(model->Root()) : nullptr;
        if (!rect)
            return size;
        size = {rect->WishedSize(Engine::HORIZONTAL), rect->WishedSize(Engine::VERTICAL)};
        // The ratio is width to height. With a ratio of 2 in a column 300 broad, forceFitCells
        // gives 300 by 150. Without it, the side that the fitter treats as given decides: a height
        // of 50 or a width of 100 both give 100 by 50.
        if (const auto* shape = model->Root().Get<Engine::AspectFitter>(); shape && shape->Ratio() > 0) {
            const glm::vec2 unit(shape->Ratio(), 1);
            if (forceFitCells)
                return unit * innerBreadth / axis.Across(unit);
            return unit * (shape->Mode() == Engine::AspectMode::HEIGHT_CONTROLS_WIDTH ? size.y : size.x / unit.x);
        }
    }
    return axis.Across(size) > 0 ? size : axis.Size(axis.Along(size), innerBreadth);
}

void SimpleScrollView::Sort(float position, bool wait)
{
    // In this branch the position isn't remembered; a later layout from OnUpdate starts at 0.
    if (!Object().IsActive() || !Delegate())
        SetDirty();
    else if (wait)
        StartRoutine(RebuildLater(position));
    else
        Rebuild(position);
}

Engine::Routine SimpleScrollView::RebuildLater(float position)
{
    co_await Engine::EndOfFrame();
    // Goes through Sort again rather than straight to Rebuild, because the list may have been
    // deactivated or lost its delegate during the wait.
    Sort(position);
}

void SimpleScrollView::ScrollToIndex(int index, bool immediate, bool center, Callback onComplete)
{
    if (Listens() && Delegate())
        StartRoutine(GoToIndex(index, immediate, center, std::move(onComplete)));
}

Engine::Routine SimpleScrollView::GoToIndex(int index, bool immediate, bool center, Callback onComplete)
{
    co_await UntilLaidOut();
    // Checked after the wait, since the number of places is only settled then.
    if (index < 0 || index >= std::ssize(places) || !axis.Content())
        co_return;
    const bool isLast = index + 1 == std::ssize(places);
    // Centring adds half the cell, except for the first and last cell. A cell at 250 with a length
    // of 100 in content of 1200 gives a depth of 300 and a progress of 0.25.
    const float depth = std::abs(axis.Along(places[index].position)) +
                        (center && index > 0 && !isLast ? axis.Along(places[index].size) / 2 : 0);
    const float progress = immediate && isLast ? 1 : Engine::InverseLerp(0, axis.Along(axis.Content()->Size()), depth);
    if (immediate)
        axis.SetProgress(progress);
    // An immediate jump also redirects a snap that is still running, which would otherwise pull
    // the list back to its old goal.
    if (!immediate || axis.IsSnapping())
        axis.StartSnap(progress);
    while (axis.IsSnapping())
        co_await Engine::NextFrame();
    if (onComplete)
        onComplete();
}

void SimpleScrollView::ScrollToPosition(float position, bool immediate, Callback onComplete)
{
    StartRoutine(GoToPosition(position, immediate, std::move(onComplete)));
}

void SimpleScrollView::ScrollToBottom(bool immediate, Callback onComplete)
{
    // Infinity is clamped to the furthest position after the layout, so the length needn't be
    // known yet.
    ScrollToPosition(INFINITY, immediate, std::move(onComplete));
}

void SimpleScrollView::ScrollToRange(glm::vec2 start, glm::vec2 end, bool immediate, Callback onComplete)
{
    // The start is checked first, so it wins if the range is longer than the view. With 100 to 500
    // in view, a margin of 10 and an end at 560, the new position is 560 - 400 + 10 = 170.
    float position = GetMinVisibleBound();
    if (axis.Along(start) < position)
        position = axis.Along(start - cellMargins);
    else if (axis.Along(end) > GetMaxVisibleBound())
        position = axis.Along(end - ViewSize() + cellMargins);
    ScrollToPosition(position, immediate, std::move(onComplete));
}

Engine::Routine SimpleScrollView::GoToPosition(float position, bool immediate, Callback onComplete)
{
    co_await UntilLaidOut();
    const float start = GetMinVisibleBound(), target = std::clamp(position, 0.f, FurthestPosition());
    // Without a positive speed the loop below would never end. Otherwise the speed is a share of
    // the way per second, so any distance takes equally long: a quarter of a second at 4.
    if (immediate || snapSpeed <= 0) {
        MoveTo(target);
    } else {
        for (float progress = 0; progress < 1;) {
            progress += snapSpeed * static_cast<float>(Engine::Clock::Instance().FrameTime());
            MoveTo(Engine::Lerp(start, target, progress));
            co_await Engine::NextFrame();
        }
    }
    if (onComplete)
        onComplete();
}

void SimpleScrollView::MoveTo(float position)
{
    axis.SetScrolled(position);
    if (Engine::ScrollRect* scroll = axis.Scroll()) {
        // Stops leftover momentum from carrying the content past the new position, then tells the
        // listeners where it is.
        scroll->StopMovement();
        scroll->onValueChanged.Call(scroll->NormalizedPosition());
    }
}

float SimpleScrollView::FurthestPosition() const
{
    return axis.Content() ? std::max(0.f, axis.Along(axis.Content()->Size() - ViewSize())) : 0;
}

glm::vec2 SimpleScrollView::GetCellPosition(int index) const
{
    return index >= 0 && index < std::ssize(places) ? places[index].position : glm::vec2(-100);
}

bool SimpleScrollView::IsRangeVisible(glm::vec2 start, glm::vec2 end) const
{
    return !needsLayout && GetMinVisibleBound() <= std::abs(axis.Along(start)) &&
           std::abs(axis.Along(end)) <= GetMaxVisibleBound();
}

bool SimpleScrollView::IsCellInView(int index) const
{
    if (index < 0 || index >= std::ssize(places))
        return false;
    // The sign is dropped before the size is added. A cell at -200 with a length of 50 covers 200
    // to 250; adding first would give -150.
    const glm::vec2 start = glm::abs(places[index].position);
    return IsRangeVisible(start, start + places[index].size);
}

void SimpleScrollView::SetAnchoredPosition(float coordinate)
{
    // A row's content moves towards negative coordinates as it scrolls on, so -250 means a
    // scrolled distance of 250.
    axis.SetScrolled(direction == Engine::VERTICAL ? coordinate : -coordinate);
}

} // namespace Tzor::Trevane::UI
