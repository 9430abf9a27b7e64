/*
 * Runs an agent's program each tick and switches it between program states, with a limit on deaths
 * within one tick.
 */
#include "simulation/agents/AIAgent.h"

#include "simulation/match/Match.h"
#include "simulation/programs/AIProgram.h"

namespace Tzor::Simulation {

void AIAgent::ChangeProgram(Match& match, int state)
{
    // A repeated death skips this; it must precede the change of programIndex, which it tests.
    if (state == DEATH && registers.programIndex != DEATH)
        registers.BeginDeath(match);
    registers.ClearDelays(match);
    registers.programIndex = state;
    if (state == ACT) {
        // Added after ClearDelays, which would otherwise drop it.
        registers.AddInterrupt(actDelay);
        actDelay = 0;
    }
}

bool AIAgent::CountDeath(int tick)
{
    deaths = tick == deathTick ? deaths + 1 : 1;
    deathTick = tick;
    // The eighth death in a tick still passes, the ninth doesn't.
    return deaths <= DEATHS_PER_TICK;
}

void AIAgent::Execute(Match& match)
{
    if (!registers.destroy) {
        registers.attackFrame = false;
        ExecuteProgram(match, registers);
        // Tested after the program ran, so an agent that has just entered ACT runs its passives in
        // the same tick.
        if (registers.programIndex == ACT)
            registers.ExecutePassives(match);
    }
    if (delayCounter < FRAME_DELAY) {
        registers.ready = true;
        ++delayCounter;
    }
}

} // namespace Tzor::Simulation
