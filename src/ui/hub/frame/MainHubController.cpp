/*
 * Runs the hub's root screen and links its pages with the HUD. Init picks the start page and
 * connects to the tab view, which gets the pages from GetTabs. OnTabsSetup then builds the bottom
 * bar, prepares the pages and scrolls to the start page. Later page changes arrive in OnTabChange,
 * which records the page and informs the bar, the tutorial's triggers and the top bar. Tab view,
 * bar and HubScreens share one numbering, that of HUB_PAGES.
 */
#include "ui/hub/frame/MainHubController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "modes/MenuMode.h"
#include "tutorial/FtueManager.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/loading/TitleScreenController.h"
#include "ui/hub/battle/PreBattleScreenController.h"
#include "ui/hub/frame/GlobalBottomBarController.h"
#include "ui/hub/frame/LockedHubPage.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::TutorialTriggers;
using Tzor::Trevane::UI::TabViewCell;

namespace {

const Engine::ComponentClasses<MainHubController> mainHubClass;

struct HubPage
{
    HubScreens screen;
    const char* id;
    const char* icon;
};

// A row's position must equal the value of its HubScreens, because the code casts from screen to
// index and looks up the screen by index. BATTLE, for example, is row 2, tab 2 and button 2. The
// id is also part of the template's path, the button's text key and the tutorial's trigger, so
// renaming it affects them all.
constexpr HubPage HUB_PAGES[] = {{HubScreens::REWARDS, "rewards", "icon_store"},
                                 {HubScreens::LOADOUT, "loadout", "icon_deckmanagement"},
                                 {HubScreens::BATTLE, "battle", "icon_hub"},
                                 {HubScreens::CHAT, "chat", "icon_guilds"},
                                 {HubScreens::RANKINGS, "rankings", "icon_events"}};

TabViewCell* LoadHubPage(std::string_view id, Engine::SceneObject& parent)
{
    return UIPrefabsManager::Load<TabViewCell>(fmt::format("Krel/2.0_MainHub/MainHubTabs/MainHubTab_{}", id), &parent);
}

} // namespace

void MainHubController::Init(std::shared_ptr<MenuConfig> menuConfig)
{
    // Must not be null: OnTabChange writes the open page to it without a check. That is the field
    // read below, so a hub opened later with the same config starts on the page last shown, except
    // in the tutorial.
    config = std::move(menuConfig);
    // The tutorial's sequences begin on the battle page. On another page, a step could block the screen while its
    // target is out of sight, or wait for the player to open the page that is already open.
    startScreen = Tzor::FTE::FtueManager::InTutorial() ? HubScreens::BATTLE : config->HubScreen;
    if (auto* pages = tabView.Get()) {
        pages->SetDelegate(this);
        pages->AddListener(this);
    }
}

void MainHubController::OnCreate()
{
    auto& events = GameEventsManager::Instance();
    // A new level can unlock a feature, so the covers, store buttons and store badge are brought
    // up to date at once.
    events.RegisterListener(GameEventsConstants::PLAYER_LEVEL_UP, {this, &MainHubController::SetTabLockedStates});
    events.RegisterWhileActive(GameEventsConstants::ON_KREL_MENU_FADE_IN_COMPLETE, this,
                               &MainHubController::OnFadeInComplete);
}

Tzor::Trevane::UI::TabList MainHubController::GetTabs()
{
    Tzor::Trevane::UI::TabList cells;
    for (const HubPage& page : HUB_PAGES) {
        TabViewCell* cell = LoadHubPage(page.id, tabView.Get()->Object());
        // A page that failed to load stays in the list as null, so that the later pages keep their
        // index.
        cells.push_back(cell);
        if (cell) {
            // The screen must be set before the first UpdateTabLock, as the component's default is
            // BATTLE.
            cell->Object().GetOrAdd<MainHubTabController>().hubScreenType = page.screen;
            cell->CanvasGroup().SetAlpha(0); // counts as hidden; otherwise SetupTabs would call OnTabWillBecomeInactive
        }
        // Progress is counted for a page that failed to load as well, so the total is the same
        // five steps.
        if (LoadingScreenManager* loading = LoadingScreenManager::Existing())
            loading->Progress();
        ++::UI::TitleScreenController::currentLoadCount;
    }
    return cells;
}

void MainHubController::OnTabsSetup()
{
    // Comes before the scrolling below: the bar's Init clicks its first button, which leads to the
    // rewards page, and the hub must end up on the start page.
    SetUpBottomBar();
    if (PreBattleScreenController* battle = GetBattleScreen())
        battle->Init(config, [](const Tzor::Client::Model::KrelMatchFoundResponse& match) {
            if (MenuMode* menu = MenuMode::Current())
                menu->LoadIntoKrelGameMode(match, HubScreens::BATTLE);
        });
    // Each listed page in turn is sent to index 5, past the 0 to 4 of the five pages, so the last
    // one listed ends on top.
    for (const HubScreens screen : hierarchyOrder)
        if (auto* page = GetHubTabController<TabViewCell>(screen))
            page->Object().SetSiblingIndex(std::ssize(HUB_PAGES));
    // Needs bottomBar for the store's badge, and runs before the scrolling so that a locked start
    // page is already covered when it appears.
    SetTabLockedStates();

    // The first call jumps to the page. The second one starts a snap, whose end tells the page that it has become
    // active.
    tabView.Get()->ScrollToIndex(GetDefaultTab(), true);
    tabView.Get()->ScrollToIndex(GetDefaultTab());
}

void MainHubController::SetUpBottomBar()
{
    const GlobalHudController* hud = GlobalHudController::Find();
    bottomBar = hud && hud->BottomBar() ? hud->BottomBar()->Get<GlobalBottomBarController>() : nullptr;
    if (!bottomBar)
        return;
    std::vector<GlobalBottomBarController::BtnConfig> buttons;
    // The bar belongs to the HUD, so its actions hold a handle to the hub instead of a bare
    // pointer. A click after the hub is gone then does nothing.
    for (const HubPage& page : HUB_PAGES)
        buttons.push_back({page.id, page.icon, [hub = Engine::Handle(this), screen = page.screen] {
                               if (hub)
                                   hub.Get()->GoToTab(screen);
                           }});
    bottomBar.Get()->Init(std::move(buttons));
}

void MainHubController::OnTabChange(int, int currentTab)
{
    // Written first, because the trigger and the check for the rankings page below read it.
    config->HubScreen = GetCurrentTabType();
    // SetCurrent does not run the button's action, so this does not lead back into GoToTab.
    if (bottomBar)
        bottomBar.Get()->SetCurrent(currentTab);
    GameEventsManager::Instance().BroadcastMessage(
        fmt::format("{}{}", TutorialTriggers::HUB_TAB_SELECTED, HUB_PAGES[static_cast<int>(config->HubScreen)].id));
    if (GlobalHudController* hud = GlobalHudController::Find())
        hud->ToggleTopBar(ShouldShowBarForCurrentScreen());

    // The rankings page presents the result of a tournament's match. After a rejoined match the hub opens on the battle
    // page, so the player may come to the rankings only now.
    if (hasIntroBegun && config->HubScreen == HubScreens::RANKINGS)
        if (auto* rankings = GetHubTabController<IRankingsPage>(HubScreens::RANKINGS))
            rankings->PlayIntro({});
}

// Falls back to BATTLE if there is no tab view or no valid tab, so callers can use the result as
// an index into HUB_PAGES.
HubScreens MainHubController::GetCurrentTabType() const
{
    const int index = tabView ? tabView.Get()->CurrentTab() : -1;
    return index >= 0 && index < std::ssize(HUB_PAGES) ? HUB_PAGES[index].screen : HubScreens::BATTLE;
}

void MainHubController::GoToTab(HubScreens screen)
{
    if (tabView)
        tabView.Get()->SelectTab(static_cast<int>(screen));
}

void MainHubController::GoToStoreSection(Tzor::Client::Model::Section section)
{
    GoToTab(HubScreens::REWARDS);
    if (auto* store = GetHubTabController<IStorePage>(HubScreens::REWARDS))
        store->GoToSection(section);
}

void MainHubController::ToggleScrollView(bool on)
{
    if (tabView)
        tabView.Get()->ToggleScrollView(on);
}

bool MainHubController::ShouldShowBarForCurrentScreen() const
{
    return std::ranges::count(noTopBarScreens, GetCurrentTabType()) == 0;
}

PreBattleScreenController* MainHubController::GetBattleScreen() const
{
    return GetHubTabController<PreBattleScreenController>(HubScreens::BATTLE);
}

// Runs at setup and after each level-up, so each step must bear repetition. The store buttons are
// switched both ways, while the badge is only ever turned on.
void MainHubController::SetTabLockedStates()
{
    for (const HubPage& page : HUB_PAGES)
        if (auto* tab = GetHubTabController<MainHubTabController>(page.screen))
            tab->UpdateTabLock();
    const bool isStoreOpen = !IsScreenLocked(HubScreens::REWARDS);
    if (GlobalTopBarController* bar = GlobalHudController::TopBar())
        bar->ToggleStoreButtons(isStoreOpen);
    if (bottomBar && isStoreOpen)
        bottomBar.Get()->ShowStoreBadge();
}

} // namespace Krel::UI
