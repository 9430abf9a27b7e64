#pragma once
// Pages side by side that the player swipes through. They are in the content of the ScrollRect on this component's
// object. A swipe ends on the page where it began or on one beside it. Pages stay active, and have an alpha of 0 while
// they are out of view. CurrentTab is the page nearest to the view. Listeners hear that it has changed after the page
// has heard that it comes into view.

#include "ui/framework/lists/ScrollAxis.h"
#include "ui/framework/tabs/TabView.h"

namespace Tzor::Trevane::UI {

class ScrollTabView : public TabView, public Engine::IDragHandler
{
public:
    // An immediate selection takes effect in the next update, and the pages get no OnTabDidBecomeActive.
    void SelectTab(int index) override { SelectTab(index, false); }
    void SelectTab(int index, bool immediate);
    void ScrollToIndex(int index, bool immediate = false); // even if the page is the current one

    void ToggleScrollView(bool on) { axis.SetLocked(!on); } // whether the player can scroll; code always can
    void ForceStartPosition();                              // jumps to the first page
    void OnTabChanged(int previousTab, int newTab);         // makes newTab the current tab, and tells the listeners

    bool Dragging() const { return dragging; }
    float NormalizedPosition() const; // see ScrollRect::NormalizedPosition
    void SetNormalizedPosition(float value);

    bool WantsDrag(glm::vec2 travel) const override { return axis.WantsDrag(travel); }
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        TabView::Fields(f);
        f("direction", &ScrollTabView::direction);
        f("cellMargins", &ScrollTabView::cellMargins);
        f("inertiaCutoff", &ScrollTabView::inertiaCutoff);
        f("snapSpeed", &ScrollTabView::snapSpeed);
    }

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnPause(bool paused) override;

    void Resize() override;
    bool IsShown(const TabViewCell& page) const override { return page.CanvasGroup().Alpha() > 0; }
    void SetShown(TabViewCell& page, bool shown) override { page.CanvasGroup().SetAlpha(shown ? 1 : 0); }

private:
    void OnResized();
    void ShowPagesInView();

    Engine::Axis direction = Engine::HORIZONTAL;
    glm::vec2 cellMargins{0};
    float inertiaCutoff = 0; // canvas units per second; a faster release turns the page
    float snapSpeed = 10;

    ScrollAxis axis;
    glm::vec2 viewSize{0};
    std::vector<float> pagePoints;
    int focusedTab = -1; // the tab that was current before the present one
    int restedTab = -1;  // the tab on which the last snap ended
    int targetTab = -1;
    int dragStartPage = 0;
    bool dragging = false;
    bool dirty = false;
};

} // namespace Tzor::Trevane::UI
