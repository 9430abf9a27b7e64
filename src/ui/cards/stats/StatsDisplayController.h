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
        bool animateIn = false;       // hides the lines until AnimatsStatsIn is called
        bool upgradePreview = false;  // also shows what the next level adds
        bool removeUnchanged = false; // shows only the stats that grow with the next level
        std::string_view widgetPath = INFO_WIDGET;
        bool showPopUp = true;
    };

    // If the card has no stats to show, the panel stays as it is.
    void SetStats(const CardModelPtr& model, int level, const Options& options);
    void SetStats(const CardModelPtr& model, int level) { SetStats(model, level, Options()); }

    // Plays the lines one after the other, then calls back. Without `sequence`, plays them all at the same time and
    // calls back immediately. In a skippable sequence each line waits until the previous one has counted up; a touch
    // ends that count early. The callback may be empty.
    void AnimatsStatsIn(Callback onComplete, bool sequence, bool animateNumbers, bool skippable);

    template <class F> static void Fields(F& f)
    {
        f("container", &StatsDisplayController::container);
        f("valueAnimateTime", &StatsDisplayController::valueAnimateTime);
    }

private:
    Engine::Routine PlayInSequence(Callback onComplete, bool animateNumbers, bool skippable);

    Engine::Handle<Engine::SceneObject> container;
    float valueAnimateTime = 1; // seconds for which a number counts up
    std::vector<Engine::Handle<StatWidgetController>> widgets;
};

} // namespace Krel::UI
