/*
 * Hands the battle's floating texts to GlobalCalloutsController, either at the projected world
 * origin or at a given place on the canvas, and turns seconds into clock text.
 */
#include "ui/battle/hud/BattleCallouts.h"

#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI::BattleCallouts {

void Announce(const char* path, std::string text, std::function<void()> onComplete, std::optional<Engine::Color> color)
{
    GlobalCalloutsController::ShowCallout(std::move(text), {.color = color,
                                                            .uiPosition = WindowsManager::SuperCamToUIRect({0, 0, 0}),
                                                            .path = path,
                                                            .onComplete = std::move(onComplete)});
}

void ShowAt(const char* path, std::string text, glm::vec2 place)
{
    GlobalCalloutsController::ShowCallout(std::move(text), {.uiPosition = place, .path = path});
}

glm::vec2 PlaceOf(const Engine::SceneObject& onCanvas)
{
    // Goes from world to screen and from there to canvas units, the units that ShowAt takes.
    return WindowsManager::ScreenPointToUIRect(WindowsManager::WorldToUIScreen(onCanvas.WorldPosition()));
}

std::string ClockText(int seconds)
{
    // 125 seconds give "2:05": 125 / 60 is 2, and the remainder 5 is padded to two digits.
    return fmt::format("{}:{:02}", seconds / 60, seconds % 60);
}

} // namespace Krel::UI::BattleCallouts
