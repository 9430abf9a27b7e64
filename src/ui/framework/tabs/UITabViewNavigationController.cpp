/*
 * Connects a tab view to a row of buttons: it registers as the view's delegate and listener, sets
 * up the buttons once the pages exist, and passes each selected button's index on to SelectTab.
 */
#include "ui/framework/tabs/UITabViewNavigationController.h"

#include "engine/scene/ComponentClass.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<UITabViewNavigationController> tabNavigationClasses;

void UITabViewNavigationController::OnCreate()
{
    if (TabView* view = tabView.Get()) {
        view->SetDelegate(this);
        view->AddListener(this);
    }
}

void UITabViewNavigationController::OnTabsSetup()
{
    if (tabButtons)
        tabButtons.Get()->Init(this, defaultTab);
}

bool UITabViewNavigationController::ValidateSelection(int index, ButtonBaseController&)
{
    // With 3 pages, a button with index 3 is refused.
    return tabView && index < tabView.Get()->TabCount();
}

void UITabViewNavigationController::OnButtonSelected(int index, ButtonBaseController&)
{
    if (tabView)
        tabView.Get()->SelectTab(index);
}

} // namespace Tzor::Trevane::UI
