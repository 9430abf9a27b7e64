#pragma once
// Covers the screen, empties caches and applies the render profile when the GameModeManager changes the mode. The
// manager finds it through the service registry. Game owns the only one.

#include "modes/GameModeManager.h"

namespace Tzor::Trevane {

class ModeSwitchSteps : public IModeSwitchSteps
{
public:
    ModeSwitchSteps();
    ~ModeSwitchSteps() override;
    ModeSwitchSteps(const ModeSwitchSteps&) = delete;

    void CoverScreen(std::function<void()> covered) override;
    void UncoverScreen() override;
    void DropCaches() override;
    void SetUpScene() override;
};

// Covers the screen with the fader, and ends when that is done. For the routines of a mode.
Engine::Routine ScreenCovered();

} // namespace Tzor::Trevane
