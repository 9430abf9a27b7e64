#pragma once
// A tab bar that needs only a template: it gives a tab view the pages that the template lists, and lets a row of
// buttons choose among them.

#include "ui/framework/controls/ButtonBaseToggleGroup.h"
#include "ui/framework/tabs/TabView.h"

namespace Tzor::Trevane::UI {

class UITabViewNavigationController : public Engine::Component,
                                      public ITabViewDelegate,
                                      public ITabViewListener,
                                      public IButtonBaseToggleGroupDelegate
{
public:
    TabList GetTabs() override { return tabs; }
    int GetDefaultTab() const override { return defaultTab; }
    void OnTabsSetup() override;
    bool ValidateSelection(int index, ButtonBaseController& button) override;
    void OnButtonSelected(int index, ButtonBaseController& button) override;

    template <class F> static void Fields(F& f)
    {
        f("tabView", &UITabViewNavigationController::tabView);
        f("tabs", &UITabViewNavigationController::tabs);
        f("defaultTab", &UITabViewNavigationController::defaultTab);
        f("tabButtons", &UITabViewNavigationController::tabButtons);
    }

private:
    void OnCreate() override;

    Engine::Handle<TabView> tabView;
    TabList tabs;
    int defaultTab = 0;
    Engine::Handle<ButtonBaseToggleGroup> tabButtons;
};

} // namespace Tzor::Trevane::UI
