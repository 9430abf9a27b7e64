#pragma once
// What the GameModeManager needs from other modules when it changes the mode: it covers the screen, empties caches and
// applies the render profile. The manager can reach it as long as it lives.

#include "modes/GameModeManager.h"

namespace Tzor::Trevane {

class ModeSurroundings : public IModeSurroundings
{
public:
    ModeSurroundings();
    ~ModeSurroundings() override;
    ModeSurroundings(const ModeSurroundings&) = delete;

    void CoverScreen(std::function<void()> covered) override;
    void UncoverScreen() override;
    void DropCaches() override;
    void SetUpScene() override;
};

// Covers the screen with the fader, and ends when that is done. For the routines of a mode.
Engine::Routine ScreenCovered();

} // namespace Tzor::Trevane
