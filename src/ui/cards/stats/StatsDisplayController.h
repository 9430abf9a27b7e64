#pragma once
// A panel with the stats of a card. Templates use the piece `stats_panel` for two columns of INFO_WIDGET, or
// `stats_column` for LEVEL_UP_WIDGET.

#include "ui/cards/stats/StatWidgetController.h"

namespace Krel::UI {

class StatsDisplayController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    static constexpr char INFO_WIDGET[] = "Krel/3.0_DeckManagement/CardInfoStatWidget";
    static constexpr char LEVEL_UP_WIDGET[] = "Krel/3.0_DeckManagement/StatWidget";

    struct Options
    {
        StatInfoUtility::StatsDisplayType displayType = StatInfoUtility::StatsDisplayType::ALL;
        bool animateIn = false;       // the lines are hidden until AnimatsStatsIn
        bool upgradePreview = false;  // with what the next level adds
        bool removeUnchanged = false; // only what grows by it
        std::string_view widgetPath = INFO_WIDGET;
        bool showPopUp = true;
    };

    // A card without any lines leaves the panel as it is.
    void SetStats(const CardModelPtr& model, int level, const Options& options);
    void SetStats(const CardModelPtr& model, int level) { SetStats(model, level, Options()); }

    // All lines at once, which calls back at once, or one after the other. In a skippable sequence each waits for the
    // count of the one before, and a touch finishes it. The callback may be empty.
    void AnimatsStatsIn(Callback onComplete, bool sequence, bool animateNumbers, bool skippable);

    template <class F> static void Fields(F& f)
    {
        f("container", &StatsDisplayController::container);
        f("valueAnimateTime", &StatsDisplayController::valueAnimateTime);
    }

private:
    Engine::Routine PlayInSequence(Callback onComplete, bool animateNumbers, bool skippable);

    Engine::Handle<Engine::SceneObject> container;
    float valueAnimateTime = 1; // seconds of a count
    std::vector<Engine::Handle<StatWidgetController>> widgets;
};

} // namespace Krel::UI
