#pragma once
// One live event, with a tab for its leaderboard and one for its rewards. It is used again for each event that the
// player opens. Its template sets all fields.

#include "ui/events/live/LiveEventTabLeaderboard.h"
#include "ui/events/live/LiveEventTabRewards.h"
#include "ui/framework/controls/ButtonBaseToggleGroup.h"

namespace Krel::UI {

class LiveEventViewController : public Engine::Component
{
public:
    enum class Tabs
    {
        LEADERBOARDS,
        REWARDS,
    };

    void Init(const LiveOpsEvent& liveEvent, std::function<void()> onBack); // to be called while the object is active
    void OnClickBack();

    template <class F> static void Fields(F& f)
    {
        f("tabView", &LiveEventViewController::tabView);
        f("tabs", &LiveEventViewController::tabButtons);
        f("leaderboardTab", &LiveEventViewController::leaderboardTab);
        f("rewardsTab", &LiveEventViewController::rewardsTab);
        f.Method("OnClickBack", &LiveEventViewController::OnClickBack);
    }

private:
    Engine::Handle<Tzor::Trevane::UI::TabView> tabView;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseToggleGroup> tabButtons;
    Engine::Handle<LiveEventTabLeaderboard> leaderboardTab;
    Engine::Handle<LiveEventTabRewards> rewardsTab;
    std::function<void()> onBackButton;
};

} // namespace Krel::UI
