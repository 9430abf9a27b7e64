/*
 * Pairs a tab with the cell that its list creates for a bracket of ranks. The tab's Init takes the
 * event and hands the brackets to the list adapter, which calls the cell's Init with one of them.
 */
#pragma once
// The rewards of a live event, for each range of ranks. The templates set all fields.

#include "ui/events/live/LiveEventRewardsDropWidget.h"
#include "ui/events/live/LiveOpsEventsManager.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/tabs/TabView.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::LiveOpsEventRewardData;

class LiveEventRewardsCell : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    void Init(const LiveOpsEventRewardData& bracket);

    template <class F> static void Fields(F& f)
    {
        f("positionText", &LiveEventRewardsCell::positionText);
        f("positionIcon", &LiveEventRewardsCell::positionIcon);
        f("dropWidgets", &LiveEventRewardsCell::dropWidgets);
    }

private:
    Engine::Handle<Engine::Label> positionText;
    Engine::Handle<Engine::Image> positionIcon;
    // Their number limits how many rewards a cell can show, with a bracket's product counted as
    // one.
    std::vector<Engine::Handle<LiveEventRewardsDropWidget>> dropWidgets;
};

class LiveEventTabRewards : public Tzor::Trevane::UI::TabViewCell
{
public:
    void Init(const LiveOpsEvent& liveEvent);

    template <class F> static void Fields(F& f) { f("brackets", &LiveEventTabRewards::scrollView); }

private:
    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    // Holds the brackets by value, so the cells can be filled after Init has returned.
    Tzor::Trevane::UI::ListAdapter<LiveOpsEventRewardData> rewardsList;
};

} // namespace Krel::UI
