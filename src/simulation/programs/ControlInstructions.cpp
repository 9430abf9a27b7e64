/*
 * Carries out the control instructions of unit programs: jumps, changes of program, waits,
 * counters, comparisons, and the setting of a unit's state up to its destruction. Instructions
 * hand values on through the unit's registers, above all `result`: one instruction sets it, and a
 * comparison or conditional jump after it reads it. Jumps work by changing `pc`, and waits are
 * requested with AddInterrupt. Where the agent itself is needed, it is looked up by ID and may be
 * gone.
 */
#include "simulation/agents/AIAgent.h"
#include "simulation/match/Match.h"
#include "simulation/programs/Instructions.h"

namespace Tzor::Simulation {

namespace {

// Clears `result` whether or not the jump is taken, so one value can't be tested by two jumps: if
// GotoZ falls through on 5, a GotoNZ right after it sees 0 and falls through too.
void Jump(AIRegisters& unit, bool condition, int index)
{
    if (condition)
        unit.pc = index;
    unit.result = 0;
}

// The new program starts at its first line when the agent runs next.
void StartProgram(Match& match, int agentIndex, int state)
{
    AIAgent* agent = match.GetAgentFromID(agentIndex);
    if (!agent)
        return;
    agent->ChangeProgram(match, state);
    agent->registers.pc = 0;
    // The wait goes to the agent whose program changes. With ChangeTargProg that is the target,
    // not the unit that gives the order.
    agent->registers.AddInterrupt(1);
}

} // namespace

void AICommand_Goto(Match&, AIRegisters& unit, int i)
{
    Jump(unit, true, i);
}

void AICommand_GotoZ(Match&, AIRegisters& unit, int i)
{
    Jump(unit, unit.result == 0, i);
}

void AICommand_GotoNZ(Match&, AIRegisters& unit, int i)
{
    Jump(unit, unit.result != 0, i);
}

void AICommand_JMP(Match&, AIRegisters& unit, int i)
{
    // The offset counts from `pc` as it stands while the instruction runs: at 7, an `i` of -3
    // leads to 4.
    Jump(unit, true, unit.pc + i);
}

void AICommand_JMPZ(Match&, AIRegisters& unit, int i)
{
    Jump(unit, unit.result == 0, unit.pc + i);
}

void AICommand_JMPNZ(Match&, AIRegisters& unit, int i)
{
    Jump(unit, unit.result != 0, unit.pc + i);
}

void AICommand_ResetProgram(Match&, AIRegisters& unit, int)
{
    // Unlike a jump to 0, a reset asks for a wait and doesn't clear `result`.
    unit.AddInterrupt(1);
    unit.pc = 0;
}

void AICommand_Label(Match&, AIRegisters&, int) {}

void AICommand_Error(Match&, AIRegisters&, int) {}

void AICommand_ChangeProg(Match& match, AIRegisters& unit, int i)
{
    unit.result = 0;
    StartProgram(match, unit.agentIndex, i);
}

void AICommand_ChangeTargProg(Match& match, AIRegisters& unit, int i)
{
    unit.result = 0;
    StartProgram(match, unit.targetID, i);
}

void AICommand_WaitInSeconds(Match&, AIRegisters& unit, int i)
{
    unit.AddInterrupt(i);
}

void AICommand_Interrupt(Match&, AIRegisters& unit, int i)
{
    unit.AddInterrupt(i);
}

void AICommand_SetWait(Match& match, AIRegisters& unit, int i)
{
    // `result` is touched only if the agent is gone; otherwise the program keeps its value.
    if (AIAgent* agent = match.GetAgentFromID(unit.agentIndex))
        agent->waiting = i > 0;
    else
        unit.result = 0;
}

void AICommand_CheckTimer(Match&, AIRegisters& unit, int i)
{
    // CountTimer adds one each time it runs, so a program that counts once per pass gets 1 here
    // from pass `i` on.
    unit.result = unit.timer >= i;
}

void AICommand_CountTimer(Match&, AIRegisters& unit, int)
{
    ++unit.timer;
}

void AICommand_ClearTimer(Match&, AIRegisters& unit, int)
{
    unit.timer = 0;
}

void AICommand_SetSubroutine(Match&, AIRegisters& unit, int i)
{
    // Adds to the counter instead of replacing it: 1 and later -1 bring it back to 0, for which
    // CheckSubroutine tests.
    unit.subroutine += i;
}

void AICommand_CheckSubroutine(Match&, AIRegisters& unit, int)
{
    unit.result = unit.subroutine == 0;
}

void AICommand_IsLT(Match&, AIRegisters& unit, int i)
{
    // The answer replaces the tested value: 30 with an `i` of 50 becomes 1, and a further
    // comparison sees that 1, not the 30.
    unit.result = unit.result < i;
}

void AICommand_IsGT(Match&, AIRegisters& unit, int i)
{
    unit.result = unit.result > i;
}

void AICommand_IsEqual(Match&, AIRegisters& unit, int i)
{
    unit.result = unit.result == i;
}

void AICommand_NotEqual(Match&, AIRegisters& unit, int i)
{
    unit.result = unit.result != i;
}

void AICommand_GetParameter(Match&, AIRegisters& unit, int i)
{
    unit.result = i;
}

// Game data names registers by numbers. Only these two can be read; programs rely on getting 0 for all others.
void AICommand_GetRegister(Match&, AIRegisters& unit, int i)
{
    enum AIRegisterTypes
    {
        SLOT,
        CHARGE
    };
    unit.result = i == SLOT ? unit.slot : i == CHARGE ? unit.charge : 0;
}

void AICommand_GetAIState(Match&, AIRegisters& unit, int)
{
    unit.result = unit.aiState;
}

void AICommand_GetObjState(Match& match, AIRegisters& unit, int)
{
    // Slots are 0 and 1, so `1 - slot` is the opponent.
    unit.result = match.GetAIPlayerForSlot(1 - unit.slot).objective;
}

void AICommand_GetChargeState(Match&, AIRegisters& unit, int)
{
    unit.result = unit.charge;
}

void AICommand_GetStealthState(Match&, AIRegisters& unit, int)
{
    unit.result = unit.stealth;
}

void AICommand_SetAIState(Match& match, AIRegisters& unit, int i)
{
    unit.SetAIState(match, i);
}

void AICommand_SetCharge(Match& match, AIRegisters& unit, int i)
{
    unit.charge = i;
    // Sent on every call with 1, even if the unit is charging already.
    if (i == 1)
        unit.SendEvent(match, AIEventTypes::CHARGE_START);
}

void AICommand_SetStealth(Match& match, AIRegisters& unit, int i)
{
    unit.stealth = i;
    if (i == 1)
        unit.SendEvent(match, AIEventTypes::STEALTH_START);
}

void AICommand_SetInteractable(Match&, AIRegisters& unit, int i)
{
    unit.interactable = i == 1;
}

void AICommand_HideAgent(Match&, AIRegisters& unit, int)
{
    unit.hidden = true;
}

void AICommand_Event(Match& match, AIRegisters& unit, int i)
{
    const auto type = static_cast<AIEventTypes>(i);
    // The step is cleared so that an AddMove after the attack leaves the unit where it is.
    if (type == AIEventTypes::ATTACK)
        unit.moveX = unit.moveY = 0;
    unit.SendEvent(match, type);
}

void AICommand_Deactivate(Match& match, AIRegisters& unit, int)
{
    // Sent before the registers are cleared, while the unit still has its target and step.
    unit.SendEvent(match, AIEventTypes::DEACTIVATE);
    unit.active = unit.ready = unit.interactable = false;
    unit.moveX = unit.moveY = 0;
    unit.targetID = 0;
}

void AICommand_Destroy(Match& match, AIRegisters& unit, int)
{
    unit.SendEvent(match, AIEventTypes::DESTROY);
    // The unit is just marked here, with the tick, as its registers are still in use by the
    // running program.
    unit.destroy = true;
    unit.destroyTick = match.TotalTicks();
}

} // namespace Tzor::Simulation
