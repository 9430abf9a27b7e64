/*
 * Builds one StatWidgetController per stat line of a card inside the container and later plays
 * them in. SetStats picks the source of the lines, replaces the old children and records the new
 * widgets in order. AnimatsStatsIn then works on that list, either starting every widget at once
 * or handing over to the PlayInSequence routine. SetStats must therefore run first, or there is
 * nothing to animate.
 */
#include "ui/cards/stats/StatsDisplayController.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<StatsDisplayController> statsDisplayClasses;

void StatsDisplayController::SetStats(const CardModelPtr& model, int level, const Options& options)
{
    using namespace StatInfoUtility;
    const auto getLines = options.displayType == StatsDisplayType::PREVIEW ? GetStatsForCardPreviewTooltip
                          : options.displayType == StatsDisplayType::FTE   ? GetStatsForCardFTE
                                                                           : GetStatsForCard;
    const StatList lines = getLines(model, level, options.upgradePreview);
    if (lines.empty() || !container)
        return;
    container.Get()->DestroyChildren();
    widgets.clear();
    for (const IStatInfo& line : lines) {
        StatWidgetController::Config config{line, options.upgradePreview, options.animateIn};
        // Checked before the widget is loaded, so a stat with a delta of 0 or below leaves no
        // empty row behind.
        if (options.removeUnchanged && config.Delta() <= 0)
            continue;
        if (options.showPopUp)
            config.popUpStats = GetPopUpStats(line, model, level);
        if (auto* widget = UIPrefabsManager::Load<StatWidgetController>(options.widgetPath, container.Get())) {
            widget->Set(std::move(config));
            widgets.emplace_back(widget);
        }
    }
}

void StatsDisplayController::AnimatsStatsIn(Callback onComplete, bool sequence, bool animateNumbers, bool skippable)
{
    if (sequence) {
        StartRoutine(PlayInSequence(std::move(onComplete), animateNumbers, skippable));
        return;
    }
    for (const auto& handle : widgets)
        if (StatWidgetController* widget = handle.Get()) {
            widget->PlayIntro();
            if (animateNumbers)
                widget->PlayAnimateDelta({}, valueAnimateTime);
        }
    if (onComplete)
        onComplete();
}

Engine::Routine StatsDisplayController::PlayInSequence(Callback onComplete, bool animateNumbers, bool skippable)
{
    // A copy, because SetStats may clear and refill the member list while this routine waits for a
    // frame.
    const auto lines = widgets;
    for (const auto& widget : lines) {
        if (!widget)
            continue;
        const Engine::Awaited<> line;
        widget.Get()->PlayIntro([=, seconds = valueAnimateTime] {
            if (animateNumbers)
                widget.Get()->PlayAnimateDelta(line, seconds);
            // Without a count nothing else would end the line. A count that can't be skipped isn't
            // waited for, so the next line's intro overlaps it.
            if (!animateNumbers || !skippable)
                line();
        });
        // A widget destroyed during its intro would never report back, so its handle is tested
        // again every frame.
        while (widget && !line.IsThere()) {
            if (skippable && (Engine::Input::WasPointerPressed() || Engine::Input::IsPointerDown())) {
                // The count is stopped first; otherwise it could overwrite the final text that is
                // set below.
                widget.Get()->StopRoutines();
                widget.Get()->PlayAnim(StatWidgetController::Anims::IDLE_FAST);
                widget.Get()->SetTextToTarget();
                break;
            }
            co_await Engine::NextFrame();
        }
        // With a finger held down this finishes one line per frame instead of all of them in the
        // same frame.
        co_await Engine::NextFrame();
    }
    if (onComplete)
        onComplete();
}

} // namespace Krel::UI
