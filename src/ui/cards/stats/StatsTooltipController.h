#pragma once
// A tooltip with lines of stats, over a point of the screen. At most one tooltip is shown; the next one, or a press
// anywhere, destroys it.

#include "ui/cards/stats/CardStats.h"
#include "ui/common/callouts/BubblePlace.h"
#include "ui/framework/windows/UILayer.h"

namespace Krel::UI {

class StatsTooltipController : public Engine::Component
{
public:
    float yOffset = 0.5f; // canvas units from the point up to the tooltip's lower edge or, if 0 or less, to its pivot

    // Shows the stats of a card on which the player holds a finger. Null if the card has no stats to show.
    static StatsTooltipController* ShowPreview(const CardModelPtr& card, int level, BubbleTarget target, float yOffset,
                                               UILayer layer);

    static void ShowStatsTooltip(StatsTooltipController* tooltip, BubbleTarget target, UILayer layer);
    static void HideStatsTooltip();
    static bool TooltipOpen() { return static_cast<bool>(currentTooltip); }

    void SetStats(const StatInfoUtility::StatList& lines, bool upgradePreview, std::string_view widgetPath);

    template <class F> static void Fields(F& f)
    {
        f("yOffset", &StatsTooltipController::yOffset);
        f("container", &StatsTooltipController::container);
        f("arrow", &StatsTooltipController::arrow);
    }

private:
    Engine::Routine CloseAtNextPress();

    static inline Engine::Handle<StatsTooltipController> currentTooltip;

    Engine::Handle<Engine::SceneObject> container;
    Engine::Handle<Engine::RectTransform> arrow;
};

} // namespace Krel::UI
