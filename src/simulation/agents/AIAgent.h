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
    int hordeIndex = 0;                           // within the play
    int delayCounter = 0;
    int actDelay = 0; // ticks to wait when it enters ACT; game data and AIConfig_Spawn have milliseconds
    bool waiting = false;
    int deathTick = -1; // of its last death
    int deaths = 0;     // in that tick

    int place = -1;          // in Agents
    bool registered = false; // in the register: others find it

    // Ends the delays and starts the program of that state. Whatever leads to DEATH comes through here.
    void ChangeProgram(Match& match, int state);
    // A death program may bring its agent back to life, only for it to die again. False when it has done so too often
    // in one tick: whatever game data says, the tick must end.
    bool CountDeath(int tick);
    // One tick: program, then passives.
    void Execute(Match& match);
};

} // namespace Tzor::Simulation
