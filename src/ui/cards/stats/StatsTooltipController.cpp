#include "ui/cards/stats/StatsTooltipController.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "ui/cards/stats/StatWidgetController.h"
#include "ui/common/callouts/ClampIntoView.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<StatsTooltipController> statsTooltipClasses;

StatsTooltipController* StatsTooltipController::ShowPreview(const CardModelPtr& card, int level,
                                                            const glm::vec3& worldPosition, float yOffset,
                                                            UILayer layer)
{
    const auto lines = StatInfoUtility::GetStatsForCardPreviewTooltip(card, level, false);
    if (lines.empty())
        return nullptr;
    auto* tooltip = UIPrefabsManager::Load<StatsTooltipController>("Krel/3.0_DeckManagement/CardStatsTooltip");
    if (tooltip) {
        tooltip->SetStats(lines, false, "Krel/3.0_DeckManagement/TooltipStat");
        tooltip->yOffset = yOffset;
        ShowStatsTooltip(tooltip, worldPosition, layer);
    }
    return tooltip;
}

void StatsTooltipController::ShowStatsTooltip(StatsTooltipController* tooltip, const glm::vec3& worldPosition,
                                              UILayer layer)
{
    HideStatsTooltip();
    if (!tooltip)
        return;
    currentTooltip = tooltip;
    WindowsManager::AddToCanvas(tooltip->Object(), layer);
    tooltip->PointAt(WindowsManager::ScreenPointToUIRect(WindowsManager::WorldToUIScreen(worldPosition)));
    tooltip->StartRoutine(tooltip->CloseAtNextPress());
}

void StatsTooltipController::HideStatsTooltip()
{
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

void StatsTooltipController::PointAt(glm::vec2 point)
{
    Engine::RectTransform& rect = Engine::RectTransform::Of(Object());
    if (yOffset > 0)
        rect.SetPivot({0.5f, 0});
    const glm::vec2 place = PlaceInView(rect, point + glm::vec2(0, yOffset));
    if (Engine::RectTransform* tip = arrow.Get())
        tip->SetAnchoredPosition({point.x - place.x, tip->AnchoredPosition().y});
}

Engine::Routine StatsTooltipController::CloseAtNextPress()
{
    co_await Engine::Until(Engine::Input::WasPointerPressed);
    HideStatsTooltip();
}

} // namespace Krel::UI
