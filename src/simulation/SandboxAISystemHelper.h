#pragma once
// Switches for developers, the same for all matches of the process. Set them between ticks.
//
// BotInactive is the only one that a match consults, so a recorded match plays the same under all the others. They are
// kept here for the tools that show a match.

#include <string>

namespace Tzor::Simulation {

struct SandboxAISystemHelper
{
    static inline bool BotInactive = false; // bots play no cards

    static inline std::string MonitorIndex; // the agent that a tool follows
    static inline bool PrintLog = true;
    static inline bool ShowEvents, ShowTargets, ShowPrograms, ShowRange, ShowDamageOrder, ShowDamageRegister,
        ShowConfig, ShowDistance, ShowCharge, ShowTimer, ShowLifetime, ShowInteract, ShowDeactivate, ShowMultiplier,
        ShowSplash, ShowStats, ShowRunning, ShowAnimator, ShowEffects, ShowTransform, ShowKillOrder, ShowDelay,
        ShowProjectile, ShowPC, ShowStates, ShowCompare;
    static inline bool DontMove, DontTickAgents, InfiniteMana, NoMana, DontLoadServerAI, AllInvincible, OneDamage,
        TrailerMode, InvertPos;
};

} // namespace Tzor::Simulation
