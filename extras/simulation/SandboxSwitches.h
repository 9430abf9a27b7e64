#pragma once
// Switches for a tool in which designers try out units. The match ignores them; the tool obeys them when it shows the
// match or passes the players' commands on to it. This game has no such tool.

#include "simulation/SandboxAISystemHelper.h"

#include <string>

namespace Tzor::Simulation {

struct SandboxSwitches : SandboxAISystemHelper
{
    static inline std::string MonitorIndex; // the agent that the tool follows
    static inline bool PrintLog = true;
    static inline bool ShowEvents, ShowTargets, ShowPrograms, ShowRange, ShowDamageOrder, ShowDamageRegister,
        ShowConfig, ShowDistance, ShowCharge, ShowTimer, ShowLifetime, ShowInteract, ShowDeactivate, ShowMultiplier,
        ShowSplash, ShowStats, ShowRunning, ShowAnimator, ShowEffects, ShowTransform, ShowKillOrder, ShowDelay,
        ShowProjectile, ShowPC, ShowStates, ShowCompare;
    static inline bool DontMove, DontTickAgents, InfiniteMana, NoMana, DontLoadServerAI, AllInvincible, OneDamage,
        TrailerMode, InvertPos;
};

} // namespace Tzor::Simulation
