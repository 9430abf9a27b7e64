#pragma once
// Several pages, of which one is shown and the others are inactive. The owner sets the delegate before the view starts,
// and selects the first page in OnTabsSetup. The delegate and the listeners are components, and are held weakly.

#include "canvas/CanvasGroup.h"
#include "canvas/RectTransform.h"
#include "ui/framework/UIComponentBase.h"

namespace Tzor::Trevane::UI {

// The base of a page.
class TabViewCell : public UIComponentBase
{
public:
    // The page is about to come into view, or to leave it.
    virtual void OnTabWillBecomeActive() {}
    virtual void OnTabWillBecomeInactive() {}

    // Only a ScrollTabView calls these, when scrolling ends: the first for the page that is then shown, the second for
    // the pages that were left.
    virtual void OnTabDidBecomeActive() {}
    virtual void OnTabDidBecomeInactive() {}

    Engine::RectTransform& RectTransform() const { return Engine::RectTransform::Of(Object()); }
    Engine::CanvasGroup& CanvasGroup() const { return Engine::CanvasGroup::Of(Object()); }
};

using TabList = std::vector<Engine::Handle<TabViewCell>>;

class ITabViewDelegate
{
public:
    virtual ~ITabViewDelegate() = default;
    virtual TabList GetTabs() = 0;
    virtual int GetDefaultTab() const { return 0; } // for the owner; the TabView doesn't use it
};

class ITabViewListener
{
public:
    virtual ~ITabViewListener() = default;
    virtual void OnTabsSetup() {}
    virtual void OnTabChange(int /*previousTab*/, int /*currentTab*/) {}
};

class TabView : public Engine::Component
{
public:
    void SetDelegate(ITabViewDelegate* value) { delegate = value; }
    void AddListener(ITabViewListener* listener);
    void RemoveListener(ITabViewListener* listener);

    void CreateTabs(TabList pages); // uses these pages instead of the delegate's

    // The listeners are told before CurrentTab changes. Does nothing for the current page, or for one that doesn't
    // exist.
    virtual void SelectTab(int index);

    int CurrentTab() const { return currentTab; } // -1 until one is selected
    int TabCount() const { return static_cast<int>(tabs.size()); }
    TabViewCell* GetTab(int index) const; // null if there is none

    template <class F> static void Fields(F& f) { f("tabsContainer", &TabView::tabsContainer); }

protected:
    void OnStart() override;

    virtual void Resize() {} // places the pages
    void SetupTabs();
    virtual bool IsShown(const TabViewCell& page) const { return page.Object().IsActiveSelf(); }
    virtual void SetShown(TabViewCell& page, bool shown) { page.Object().SetActive(shown); }

    void ShowTab(int index, bool shown); // also tells the page if its visibility changes
    void NotifyChange(int previousTab, int newTab);

    Engine::Handle<Engine::RectTransform> tabsContainer; // the parent of the pages; if none, the TabView's own object
    int currentTab = -1;

private:
    Engine::Handle<ITabViewDelegate> delegate;
    std::vector<Engine::Handle<ITabViewListener>> listeners;
    TabList tabs;
};

} // namespace Tzor::Trevane::UI
