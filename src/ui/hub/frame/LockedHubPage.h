#pragma once
// The cover of a hub page whose feature is still locked.

#include "canvas/text/Label.h"
#include "ui/common/hub/MainHub.h"

namespace Krel::UI {

class MainHubTabLockedController : public Engine::Component
{
public:
    void Init(HubScreens screen); // if the page's feature has no row in the game data, the template's texts stay
    // The level and the league are those that the player still has to reach, or 0. If both are given, the level is
    // shown.
    void SetView(std::string_view titleKey, std::string_view descriptionKey, int level, int league);

    template <class F> static void Fields(F& f)
    {
        f("title", &MainHubTabLockedController::title);
        f("unlock", &MainHubTabLockedController::unlock);
        f("description", &MainHubTabLockedController::description);
        f("hint", &MainHubTabLockedController::hint);
    }

private:
    Engine::Handle<Engine::Label> title;
    Engine::Handle<Engine::Label> unlock;
    Engine::Handle<Engine::Label> description;
    Engine::Handle<Engine::Label> hint; // says how to unlock the page
};

// Covers a page while it is locked. The hub adds one to each page.
class MainHubTabController : public Engine::Component
{
public:
    HubScreens hubScreenType = HubScreens::BATTLE;

    void UpdateTabLock();

private:
    Engine::Handle<MainHubTabLockedController> lockedView;
};

} // namespace Krel::UI
