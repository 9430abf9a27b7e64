#pragma once
// The menu's root screen: five pages side by side, in the order of HubScreens. The HUD opens it, and it lives until the
// menu is left. Once the menu has faded in, the hub presents rewards and news (MainHubControllerIntro.cpp).

#include "ui/common/hub/MainHub.h"
#include "ui/framework/tabs/ScrollTabView.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class GlobalBottomBarController;
class PreBattleScreenController;

class MainHubController : public WindowController,
                          public IMainHub,
                          public Tzor::Trevane::UI::ITabViewDelegate,
                          public Tzor::Trevane::UI::ITabViewListener
{
public:
    void Init(std::shared_ptr<MenuConfig> menuConfig) override;

    HubScreens GetCurrentTabType() const override;
    void GoToTab(HubScreens screen) override;
    void GoToStoreSection(Tzor::Client::Model::Section section) override;
    void ToggleScrollView(bool on) override;
    bool ShouldShowBarForCurrentScreen() const override;

    // Null before the pages exist, or if the page's root has no T.
    template <class T> T* GetHubTabController(HubScreens screen) const
    {
        const auto* page = tabView ? tabView.Get()->GetTab(static_cast<int>(screen)) : nullptr;
        return page ? page->Object().Get<T>() : nullptr;
    }
    PreBattleScreenController* GetBattleScreen() const;

    void SetTabLockedStates();
    bool IsIntroOver() const { return hasIntroBegun && !intro.IsRunning(); }

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("pages", &MainHubController::tabView);
        f("hierarchyOrder", &MainHubController::hierarchyOrder);
        f("noTopBarScreens", &MainHubController::noTopBarScreens);
    }

private:
    void OnCreate() override;

    Tzor::Trevane::UI::TabList GetTabs() override;
    int GetDefaultTab() const override { return static_cast<int>(startScreen); }
    void OnTabsSetup() override;
    void OnTabChange(int previousTab, int currentTab) override;
    void SetUpBottomBar();

    void OnFadeInComplete();
    Engine::Routine LoginIntroFlow();
    Engine::Routine ReturnToHubIntroFlow();
    Engine::Routine PlayBattleRewards();

    Engine::Handle<Tzor::Trevane::UI::ScrollTabView> tabView;
    std::vector<HubScreens> hierarchyOrder; // the order in which pages are drawn, the last on top
    std::vector<HubScreens> noTopBarScreens;

    std::shared_ptr<MenuConfig> config;
    HubScreens startScreen = HubScreens::BATTLE;
    Engine::Handle<GlobalBottomBarController> bottomBar;
    Engine::RoutineHandle intro;
    bool hasIntroBegun = false;
};

} // namespace Krel::UI
