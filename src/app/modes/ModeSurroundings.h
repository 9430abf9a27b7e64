#pragma once
// Connects the switches between game modes with the fader, the effects and the render profile. Registered while it
// lives.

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

// Ends when the fader has covered the screen. For the routines of a mode.
Engine::Routine ScreenCovered();

} // namespace Tzor::Trevane
