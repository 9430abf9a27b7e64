#pragma once
// A switch for tests and developers, the same for all matches of the process. Set it between ticks.

namespace Tzor::Simulation {

struct SandboxAISystemHelper
{
    static inline bool BotInactive = false; // bots play no cards
};

} // namespace Tzor::Simulation
