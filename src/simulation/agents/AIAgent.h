#pragma once
// One unit, building, spell or tower: its registers, and the step that changes them each tick. Agents keeps it from its
// creation, which may be some ticks before it enters the match, until nothing refers to it any more.

#include "simulation/agents/AIRegisters.h"

namespace Tzor::Simulation {

struct AIAgent
{
    enum ProgramStates
    {
        DEPLOY, // has been placed, and waits until its deploy time is over
        SPAWN,
        ACT,
        DEATH,
        CUSTOM_STATE // not a program state: selects the custom spawn list
    };
    static constexpr int FRAME_DELAY = 1;
    static constexpr int DEATHS_PER_TICK = 8;

    AIRegisters registers;
    std::shared_ptr<const std::string> useCardID; // card and tick of the play that created it
    int hordeIndex = 0;                           // the agent's number within the play
    int delayCounter = 0;
    int actDelay = 0; // ticks to wait when it enters ACT; game data and AIConfig_Spawn have milliseconds
    bool waiting = false;
    int deathTick = -1; // the tick of its last death
    int deaths = 0;     // how often it has died in that tick

    int place = -1;          // its index in Agents
    bool registered = false; // whether it is in the match, so that Agents::Find finds it

    // Ends the program's waits and starts the program of that state. Also called at every death.
    void ChangeProgram(Match& match, int state);
    // Counts a death. A death program may revive its agent, which can then die again in the same tick. False if the
    // agent has died too often in this tick: the tick would otherwise never end.
    bool CountDeath(int tick);
    // Runs one tick of the agent: its program, then its passives.
    void Execute(Match& match);
};

} // namespace Tzor::Simulation
