/*
 * Opens an event on its leaderboard tab, fills both tabs, and routes the back button according to
 * the tab in view.
 */
#include "ui/events/live/LiveEventViewController.h"

#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<LiveEventViewController> liveEventViewClasses;

void LiveEventViewController::Init(const LiveOpsEvent& liveEvent, std::function<void()> onBack)
{
    onBackButton = std::move(onBack);
    tabButtons.Get()->ClickButton(static_cast<int>(Tabs::LEADERBOARDS));
    tabButtons.Get()->ResetStates();
    // Passes a copy, because OnClickBack still needs the callback for the rewards tab.
    leaderboardTab.Get()->Init(liveEvent, onBackButton);
    rewardsTab.Get()->Init(liveEvent);
}

void LiveEventViewController::OnClickBack()
{
    if (tabView.Get()->CurrentTab() == static_cast<int>(Tabs::REWARDS))
        onBackButton();
    else
        leaderboardTab.Get()->OnBackButtonClickEvent();
}

} // namespace Krel::UI
