#pragma once
// The interface through which screens use the hub, whose class they don't know.
//
// A page is the template "Krel/2.0_MainHub/MainHubTabs/MainHubTab_" + rewards, loadout, battle, chat or rankings. It
// begins with `use: hub_page`, which leaves room for the bars, and has a class derived from TabViewCell on its root.
// The hub adds the backdrop, and covers a page that is locked.

#include "model/match/KrelData.h"
#include "model/store/Section.h"

#include <functional>
#include <memory>

namespace Krel {
struct MenuConfig;
}

namespace Krel::UI {

using Tzor::Client::Model::HubScreens;

class IMainHub
{
public:
    virtual ~IMainHub() = default;

    static IMainHub* Find(); // null outside of the menu

    virtual void Init(std::shared_ptr<MenuConfig> config) = 0;

    virtual HubScreens GetCurrentTabType() const = 0; // BATTLE until the pages exist
    virtual void GoToTab(HubScreens screen) = 0;
    virtual void GoToStoreSection(Tzor::Client::Model::Section section) = 0;
    virtual void ToggleScrollView(bool on) = 0; // whether the player can swipe between the pages
    virtual bool ShouldShowBarForCurrentScreen() const = 0;
};

// The key of the page's feature in the table "featureunlock". Empty for pages that are always open.
std::string_view GetFeatureIdForHubScreen(HubScreens screen);
bool IsScreenLocked(HubScreens screen);

class IStorePage
{
public:
    virtual ~IStorePage() = default;
    virtual void GoToSection(Tzor::Client::Model::Section section) = 0;
};

// PlayIntro is called when the hub opens on this page after a battle, and whenever the player goes to the page later.
class IRankingsPage
{
public:
    virtual ~IRankingsPage() = default;
    virtual void PlayIntro(std::function<void()> onComplete) = 0;
};

} // namespace Krel::UI
