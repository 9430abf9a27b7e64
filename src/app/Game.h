#pragma once
// The client with its screens: a Core whose world opens the boot scene and starts up from there. Main makes one and
// steps it; so does the test player. It needs neither a window nor a graphics context.

#include "app/Core.h"
#include "app/modes/ModeSwitchSteps.h"
#include "app/startup/ClientDisplay.h"

namespace Tzor::Trevane {

class Game : public Engine::SingleInstance<Game>
{
public:
    enum class Start
    {
        BOOT,
        DEVELOPER_MENU, // opens the developers' menu, which calls Boot
    };

    // Throws std::runtime_error if BOOT doesn't find the game's bundles, or if DEVELOPER_MENU isn't part of this build.
    explicit Game(const Core::Settings& settings, Start start = Start::BOOT);
    void Boot(); // to be called only once

    Engine::World& World() { return core.world; }
    Krel::CachedDownload& Downloads() { return core.Downloads(); }

private:
    ClientDisplay display;
    ModeSwitchSteps modeSwitchSteps;
    Core core;
};

} // namespace Tzor::Trevane
