/*
 * Opens all title cards at the start, hidden, and then shows them in the order of the list. The
 * handles in screens let each step notice a card that has gone in the meantime.
 */
#include "ui/battle/intro/BattleHudIntroSequenceController.h"

#include "battle/game/KrelGame.h"
#include "ui/battle/intro/BattleHudIntroScreens.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

void BattleHudIntroSequenceController::StartSequence(std::function<void()> onComplete)
{
    for (const char* path : {"Krel/1.0_Battle/BattleIntroScreen_BattleType", "Krel/1.0_Battle/BattleIntroScreen_Vs"})
        if (auto* screen = WindowsManager::Open<BattleHudIntroBaseScreenController>(path, UILayer::SCREEN)) {
            // Filled before it is hidden, so PlayScreens only has to activate it.
            screen->Init(KrelGame::Instance().GameData());
            screen->Object().SetActive(false);
            screens.emplace_back(screen);
        }
    // Runs even if no card could be opened; the callback then comes without any wait.
    StartRoutine(PlayScreens(std::move(onComplete)));
}

// Other code may close a title card at any time; the battle begins all the same.
Engine::Routine BattleHudIntroSequenceController::PlayScreens(std::function<void()> onComplete)
{
    for (const auto& screen : screens) {
        co_await Engine::Seconds(screen ? screen.Get()->delay : 0);
        // The card may have closed during the delay, so the handle is checked again after each
        // wait.
        if (!screen)
            continue;
        screen.Get()->Object().SetActive(true);
        co_await screen.Get()->StartRoutine(screen.Get()->PlayRoutine());
        if (screen)
            screen.Get()->Close();
    }
    onComplete();
}

void BattleHudIntroSequenceController::OnDestroy()
{
    // Cards that haven't had their turn are open too, though inactive, and would otherwise be left
    // behind.
    for (const auto& screen : screens)
        if (screen)
            screen.Get()->Close();
}

} // namespace Krel::UI
