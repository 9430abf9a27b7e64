/*
 * Scrolls through pages laid out along one axis, and derives the current tab from the scroll
 * position. Selecting a page or ending a drag sets a target and marks the view dirty. OnUpdate
 * then steps the snap, changes the current tab once another page is closest, and updates which
 * pages are visible. Pages hear that they were reached or left only when the snap step reports
 * arrival. Resize has to fill pagePoints first, since ScrollToIndex ignores any index outside
 * them.
 */
#include "ui/framework/tabs/ScrollTabView.h"

#include "canvas/layout/Layout.h"
#include "engine/scene/ComponentClass.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<ScrollTabView> scrollTabViewClasses;

void ScrollTabView::OnCreate()
{
    axis.Attach(Object(), direction);
    if (!tabsContainer)
        tabsContainer = axis.Content();
    Engine::RectTransform::Of(Object()).onResized.Add({this, &ScrollTabView::OnResized});
}

void ScrollTabView::Resize()
{
    Engine::Layout::Flush();
    viewSize = Engine::RectTransform::Of(Object()).Size();
    pagePoints = EvenPages(TabCount());
    const float step = axis.Along(viewSize + cellMargins);
    // The last page has no margin after it: 3 pages of 100 with margins of 10 have a step of 110
    // and a content length of 3 * 110 - 10 = 320.
    axis.ResetContent(step * static_cast<float>(TabCount()) - axis.Along(cellMargins), viewSize);
    for (int index = 0; index < TabCount(); index++) {
        if (TabViewCell* page = GetTab(index)) {
            Engine::RectTransform& rect = page->RectTransform();
            rect.PinTo({0, 1});
            rect.SetSizeDelta(viewSize);
            rect.SetAnchoredPosition(axis.Position(step * static_cast<float>(index), -axis.Across(cellMargins) / 2));
        }
    }
}

// Keeps the same page in view when the view's size changes.
void ScrollTabView::OnResized()
{
    if (pagePoints.empty())
        return;
    // Counted in page steps of the old size, so it must be read before Resize replaces viewSize.
    // Scrolled to 165 with a step of 110 gives 1.5, which becomes 315 if the step grows to 210. A
    // step of 0 gives no finite number, hence the check below.
    const float progress = axis.Scrolled() / axis.Along(viewSize + cellMargins);
    Resize();
    axis.SetScrolled(std::isfinite(progress) ? progress * axis.Along(viewSize + cellMargins) : 0);
}

void ScrollTabView::OnUpdate()
{
    // One pass runs after each change that sets `dirty`, and passes go on while a snap or a drag
    // lasts.
    if (!std::exchange(dirty, false) && !axis.IsSnapping() && !dragging)
        return;
    const bool hasArrived = axis.StepSnap(snapSpeed);
    if (const int closest = axis.ClosestPage(pagePoints); closest != currentTab) {
        focusedTab = std::exchange(currentTab, closest);
        ShowTab(closest, true); // a long frame may bring it into view only now, and the listeners may use it
        OnTabChanged(focusedTab, closest);
    }
    ShowPagesInView();
    if (!hasArrived)
        return;
    // Two pages are told that they were left: the one where the move began, and the last one passed (`focusedTab`).
    if (const int left = std::exchange(restedTab, currentTab); left != focusedTab && left != currentTab && GetTab(left))
        GetTab(left)->OnTabDidBecomeInactive();
    // In a slide from page 0 over 1 to 2, restedTab was 0 and focusedTab is now 1, so page 0 is
    // told above and page 1 here.
    if (TabViewCell* page = GetTab(focusedTab))
        page->OnTabDidBecomeInactive();
    if (TabViewCell* page = GetTab(currentTab))
        page->OnTabDidBecomeActive();
}

void ScrollTabView::ShowPagesInView()
{
    // Keeps a neighbour hidden when the scroll stops slightly off. With pages of 100, no margins
    // and a position of 100.03, the view ends at 200.03, yet page 2, which starts at 200, stays
    // hidden.
    constexpr float ROUNDING_ERROR = 0.05f;
    const float start = std::max(0.f, axis.Scrolled()), end = start + axis.Along(viewSize);
    for (int index = 0; index < TabCount(); index++) {
        const float depth = axis.Along(viewSize + cellMargins) * static_cast<float>(index);
        ShowTab(index, start + ROUNDING_ERROR < depth + axis.Along(viewSize) && end - ROUNDING_ERROR > depth);
    }
}

void ScrollTabView::OnPause(bool paused)
{
    if (paused)
        return;
    // A drag that was under way is dropped on resuming, and the view snaps to its last target. A
    // target of -1 is turned away by ScrollToIndex.
    dragging = false;
    dirty = true;
    ScrollToIndex(targetTab);
}

void ScrollTabView::SelectTab(int index, bool immediate)
{
    // While a snap is under way to another page, the current one can be selected again.
    if (index != currentTab || (axis.IsSnapping() && index != targetTab))
        ScrollToIndex(index, immediate);
}

void ScrollTabView::ScrollToIndex(int index, bool immediate)
{
    if (index < 0 || index >= std::ssize(pagePoints))
        return;
    targetTab = index;
    dirty = true;
    if (immediate)
        axis.SetProgress(pagePoints[index]);
    // A running snap would pull the view back to its old target, so even an immediate jump
    // redirects it.
    if (!immediate || axis.IsSnapping())
        axis.StartSnap(pagePoints[index]);
}

void ScrollTabView::ForceStartPosition()
{
    if (tabsContainer)
        tabsContainer.Get()->SetAnchoredPosition({0, 0});
}

void ScrollTabView::OnTabChanged(int previousTab, int newTab)
{
    // Listeners already see the new CurrentTab here, unlike in TabView::SelectTab.
    currentTab = newTab;
    NotifyChange(previousTab, newTab);
}

float ScrollTabView::NormalizedPosition() const
{
    return axis.Scroll() ? axis.Along(axis.Scroll()->NormalizedPosition()) : 0;
}

void ScrollTabView::SetNormalizedPosition(float value)
{
    if (axis.Scroll())
        axis.Scroll()->SetNormalizedPosition(direction, value);
}

void ScrollTabView::OnBeginDrag(Engine::PointerEvent&)
{
    dragging = !axis.IsLocked();
    dragStartPage = currentTab;
}

void ScrollTabView::OnDrag(Engine::PointerEvent&)
{
    if (axis.IsLocked())
        return;
    // If scrolling was locked when the drag began and is unlocked midway, the drag starts here,
    // from the page that is closest now.
    if (!std::exchange(dragging, true))
        dragStartPage = axis.ClosestPage(pagePoints);
    axis.StopSnap();
}

void ScrollTabView::OnEndDrag(Engine::PointerEvent&)
{
    if (!std::exchange(dragging, false) || pagePoints.empty())
        return;
    int page = axis.ClosestPage(pagePoints);
    dirty = true;
    targetTab = page;
    // A flick counts only if the drag hasn't already made another page the closest.
    if (page == currentTab)
        page += axis.FlickDirection(inertiaCutoff);
    // A drag that began on page 2 can end only on pages 1 to 3. From page 0 this still allows -1,
    // which the clamp below turns into 0.
    page = std::clamp(page, dragStartPage - 1, dragStartPage + 1);
    if (axis.IsBetweenEnds())
        ScrollToIndex(std::clamp(page, 0, TabCount() - 1));
}

} // namespace Tzor::Trevane::UI
