#pragma once
// What covers a page of the hub until its feature has opened.

#include "canvas/text/Label.h"
#include "ui/common/hub/MainHub.h"

namespace Krel::UI {

class MainHubTabLockedController : public Engine::Component
{
public:
    void Init(HubScreens screen); // without a row of its feature, the template's texts stay
    // Level and league are what is still missing, or 0. The level is told first.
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
    Engine::Handle<Engine::Label> hint; // how to get there
};

// The hub adds one to each page.
class MainHubTabController : public Engine::Component
{
public:
    HubScreens hubScreenType = HubScreens::BATTLE;

    void UpdateTabLock();

private:
    Engine::Handle<MainHubTabLockedController> lockedView;
};

} // namespace Krel::UI
