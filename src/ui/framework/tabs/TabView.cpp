/*
 * Keeps a list of pages, switches their visibility, and tells pages and listeners about it. At the
 * start the delegate's pages go to CreateTabs, which gives them their parent, has them placed and
 * hidden, and only then calls OnTabsSetup, so a listener can select a page there. Changes of
 * visibility go through ShowTab, while subclasses decide what being shown means.
 */
#include "ui/framework/tabs/TabView.h"

#include "engine/scene/ComponentClass.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<TabViewCell, TabView> tabViewClasses;

void TabView::AddListener(ITabViewListener* listener)
{
    // A listener that is added twice is still told only once.
    RemoveListener(listener);
    listeners.push_back(listener);
}

void TabView::RemoveListener(ITabViewListener* listener)
{
    std::erase(listeners, Engine::Handle(listener));
}

TabViewCell* TabView::GetTab(int index) const
{
    return index >= 0 && index < TabCount() ? tabs[index].Get() : nullptr;
}

void TabView::OnStart()
{
    if (delegate)
        CreateTabs(delegate.Get()->GetTabs());
}

void TabView::CreateTabs(TabList pages)
{
    tabs = std::move(pages);
    for (const auto& page : tabs)
        if (page)
            page.Get()->Object().SetParent(tabsContainer ? &tabsContainer.Get()->Object() : &Object(),
                                           Engine::Placement::LOCAL);
    Resize();
    SetupTabs();
    // Goes through a copy, since a listener may add or remove listeners while it is being told.
    for (const auto& listener : std::vector(listeners))
        if (listener)
            listener.Get()->OnTabsSetup();
}

void TabView::SetupTabs()
{
    for (int index = 0; index < TabCount(); index++)
        ShowTab(index, false);
}

void TabView::SelectTab(int index)
{
    if (!GetTab(index) || index == currentTab)
        return;
    // At the first selection currentTab is -1, for which ShowTab does nothing.
    ShowTab(currentTab, false);
    ShowTab(index, true);
    NotifyChange(currentTab, index);
    currentTab = index;
}

void TabView::ShowTab(int index, bool shown)
{
    TabViewCell* page = GetTab(index);
    // A page that is already in the wanted state gets no message, so this can be called in every
    // update.
    if (!page || IsShown(*page) == shown)
        return;
    if (shown)
        page->OnTabWillBecomeActive();
    else
        page->OnTabWillBecomeInactive();
    SetShown(*page, shown);
}

void TabView::NotifyChange(int previousTab, int newTab)
{
    for (const auto& listener : std::vector(listeners))
        if (listener)
            listener.Get()->OnTabChange(previousTab, newTab);
}

} // namespace Tzor::Trevane::UI
