#pragma once
// The client with its screens: a Core whose world opens the boot scene and starts up from there. Main makes one and
// steps it; so does the test player. It needs neither a window nor a graphics context.

#include "app/Core.h"
#include "app/modes/ModeSurroundings.h"
#include "app/startup/ClientDisplay.h"

namespace Tzor::Trevane {

class Game
{
public:
    // Throws std::runtime_error if the game's bundles aren't installed.
    explicit Game(const Core::Settings& settings);

    Engine::World& World() { return core.world; }

private:
    ClientDisplay display;
    ModeSurroundings surroundings;
    Core core;
};

} // namespace Tzor::Trevane
