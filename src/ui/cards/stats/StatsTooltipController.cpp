/*
 * Loads a tooltip, fills it with stat widgets and places it at a target on a canvas layer.
 * ShowPreview gathers the lines and passes the finished tooltip to ShowStatsTooltip, which
 * replaces the one on screen and starts waiting for the next press. The static handle
 * currentTooltip is shared by all callers, so hiding works without knowing who opened the tooltip.
 */
#include "ui/cards/stats/StatsTooltipController.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "ui/cards/stats/StatWidgetController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<StatsTooltipController> statsTooltipClasses;

StatsTooltipController* StatsTooltipController::ShowPreview(const CardModelPtr& card, int level, BubbleTarget target,
                                                            float yOffset, UILayer layer)
{
    const auto lines = StatInfoUtility::GetStatsForCardPreviewTooltip(card, level, false);
    // Returns before anything is loaded, so a tooltip that is already open stays open.
    if (lines.empty())
        return nullptr;
    auto* tooltip = UIPrefabsManager::Load<StatsTooltipController>("Krel/3.0_DeckManagement/CardStatsTooltip");
    if (tooltip) {
        tooltip->SetStats(lines, false, "Krel/3.0_DeckManagement/TooltipStat");
        // Must be set before ShowStatsTooltip, which reads it for both the pivot and the
        // placement.
        tooltip->yOffset = yOffset;
        ShowStatsTooltip(tooltip, std::move(target), layer);
    }
    return tooltip;
}

void StatsTooltipController::ShowStatsTooltip(StatsTooltipController* tooltip, BubbleTarget target, UILayer layer)
{
    // Comes before the null check, so passing null just closes the open tooltip. The tooltip
    // passed in must not be the one already shown, as it would be destroyed here.
    HideStatsTooltip();
    if (!tooltip)
        return;
    currentTooltip = tooltip;
    WindowsManager::AddToCanvas(tooltip->Object(), layer);
    Engine::RectTransform& rect = Engine::RectTransform::Of(tooltip->Object());
    // Puts the pivot at the middle of the lower edge, before BubblePlace positions the rect.
    if (tooltip->yOffset > 0)
        rect.SetPivot({0.5f, 0});
    BubblePlace::Set(rect, std::move(target), tooltip->yOffset, tooltip->arrow);
    tooltip->StartRoutine(tooltip->CloseAtNextPress());
}

void StatsTooltipController::HideStatsTooltip()
{
    // The handle is emptied before the object is destroyed, so TooltipOpen answers false from this
    // moment on.
    if (StatsTooltipController* shown = std::exchange(currentTooltip, nullptr).Get())
        shown->Object().Destroy();
}

void StatsTooltipController::SetStats(const StatInfoUtility::StatList& lines, bool upgradePreview,
                                      std::string_view widgetPath)
{
    if (!container)
        return;
    container.Get()->DestroyChildren();
    for (const StatInfoUtility::IStatInfo& line : lines)
        if (auto* widget = UIPrefabsManager::Load<StatWidgetController>(widgetPath, container.Get()))
            widget->Set({line, upgradePreview});
}

Engine::Routine StatsTooltipController::CloseAtNextPress()
{
    co_await Engine::Until(Engine::Input::WasPointerPressed);
    HideStatsTooltip();
}

} // namespace Krel::UI
