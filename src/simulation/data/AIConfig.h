#pragma once
// The parameters of actions such as a hit or a spawn, passed from the code that decides on the action to the code that
// carries it out. Most come from the acting agent's stats for its program state. Durations are in milliseconds and
// diameters in tiles unless a comment says otherwise.

#include "simulation/agents/AgentIndexList.h"
#include "simulation/data/AgentData.h"
#include "simulation/maths/IntVector2.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Simulation {

class Match;
struct AICardData;
struct AIRegisters;

// What a hit does.
struct AIConfig_Damage
{
    int damage = 0;
    int towerDamage = 0;
    int sizeDiameter = 0; // 0: no splash
    int splashX = 0;      // centre of the splash when the target is gone
    int splashY = 0;
    int freezeDuration = 0;
    int stunDuration = 0;
    int slowDuration = 0;
    int boostDuration = 0;
    int immuneDuration = 0;
    int stoneDuration = 0;
    int tailwindDuration = 0;
    int webDuration = 0;
    bool deathDamage = false;

    AIConfig_Damage() = default;
    // The damage and effects that the source deals in the program state `state`: SPAWN, ACT or DEATH. It deals none in
    // any other state.
    AIConfig_Damage(const Match& match, const AIRegisters& source, const AIRegisters& target, int state);

    void SetSplashPosition(int x, int y)
    {
        splashX = x;
        splashY = y;
    }
};

// How a hit pushes (or, with a negative force, pulls).
struct AIConfig_Knockback
{
    int team = 0;
    int decay = 0; // percent per tick
    int force = 0; // simulation units that the target moves in the first tick
    int posX = 0;  // the point from which the target is pushed away
    int posY = 0;
    bool distanceYOnly = false;
    bool diagonal = false;

    // Empty if the agent doesn't push in its program state.
    static std::optional<AIConfig_Knockback> CreateConfig(const AIRegisters& registers);
};

// What an agent spawns.
struct AIConfig_Spawn
{
    int parent = -1; // the spawning agent's index in Agents
    std::vector<AgentDataPtr> agentDatas;
    std::vector<IntVector2> spawnLayout; // the units' positions
    int spawnInterval = 0;               // ticks
    int actDelay = 0;                    // milliseconds, unlike actDelay in AgentSpawnRequest and AIAgent
    int deployDelay = 0;                 // ticks
    bool linkAgents = false;

    AIConfig_Spawn() = default;
    // The units that the parent spawns in the program state `state`. Units that can't be made are left out.
    AIConfig_Spawn(Match& match, const AIRegisters& parent, int state, bool linkAgents);
    // The units of a card.
    AIConfig_Spawn(Match& match, const AIRegisters& parent, int level, const AICardData& card);
};

// Overrides for spawned agents.
struct AIConfig_Agent
{
    int healthPercent = 100;
};

// The argument of the event SPLASH_INDICATOR.
struct AIConfig_Splash
{
    int size = 0;
    int x = 0;
    int y = 0;
};

// A transformation that waits to be applied, one agent per tick.
struct AIConfig_Transform
{
    AgentIndexList transformRegisters;
    AgentDataPtr data; // what the agents become; null if the unit can't be made: the agents then stay as they are
    int duration = 0;  // ticks

    // Transforms the next agent. True if no agent was left.
    bool RunAndValidate(Match& match);
};

// The argument of the event CARD_USED.
struct AIConfig_UseCard
{
    std::string cardId;
    float cooldownSeconds = 1000;
    int team = 1;
    bool loadCard = false; // the next card comes into the hand at once
    int posX = 0;          // where the card was played, as seen from its player's side
    int posY = 0;
};

} // namespace Tzor::Simulation
