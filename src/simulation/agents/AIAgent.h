#pragma once
// One thing on the arena: its registers, and what brings them to life each tick. Lives in Agents from its making, which
// may be some ticks before it enters the match, until nothing names it any more.

#include "simulation/agents/AIRegisters.h"

namespace Tzor::Simulation {

struct AIAgent
{
    enum ProgramStates
    {
        DEPLOY, // being placed
        SPAWN,
        ACT,
        DEATH,
        CUSTOM_STATE // the custom spawn list
    };
    static constexpr int FRAME_DELAY = 1;
    static constexpr int DEATHS_PER_TICK = 8;

    AIRegisters registers;
    std::shared_ptr<const std::string> useCardID; // the play that made it: card and tick; the same for all of a play
    int hordeIndex = 0;                           // the agent's number within the play
    int delayCounter = 0;
    int actDelay = 0; // ticks to wait when it enters ACT; game data and AIConfig_Spawn have milliseconds
    bool waiting = false;
    int deathTick = -1; // the tick of its last death
    int deaths = 0;     // how often it has died in that tick

    int place = -1;          // its place in Agents
    bool registered = false; // whether it is in the register, so that others find it

    // Ends the delays and starts the program of that state. Whatever leads to DEATH comes through here.
    void ChangeProgram(Match& match, int state);
    // Notes a death. A death program may bring its agent back to life, only for it to die again. False if that has
    // happened too often in one tick: whatever game data says, the tick must end.
    bool CountDeath(int tick);
    // Runs one tick of the agent: its program, then its passives.
    void Execute(Match& match);
};

} // namespace Tzor::Simulation
