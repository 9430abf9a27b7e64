#pragma once
// For our other games, whose HUD chooses the units' health bars. In this game HealthBars does.

#include "arena/healthbars/HealthBarController.h"
#include "arena/healthbars/HealthBars.h"
#include "simulation/AISystem.h"

namespace Krel::UI {

enum class BarType
{
    UNIT,
    TOWER,
    KING_TOWER,
};

inline std::string_view GetHealthBarPrefabForType(BarType type)
{
    const int objective = type == BarType::KING_TOWER ? Tzor::Simulation::AISystem::KING_TOWER_OBJECTIVE
                          : type == BarType::TOWER    ? Tzor::Simulation::AISystem::LEFT_TOWER_OBJECTIVE
                                                      : 0;
    return HealthBarBaseController::GetHealthBarPrefabForObjective(objective);
}

// Gives the bar back to the pool.
inline void DestroyBar(HealthBarBaseController& bar)
{
    if (HealthBars* bars = HealthBars::Existing())
        bars->RemoveHpBar(bar);
}

} // namespace Krel::UI
