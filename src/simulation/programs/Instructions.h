#pragma once
// The functions behind the instructions. Each works on the unit that runs it and may end its run for this tick by a
// wait. None of them may keep a reference to the unit's program or to its stats across a call that can change the
// unit's state (ApplyKill, ChangeProgram, SendEvent).

namespace Tzor::Simulation {

struct AIRegisters;
class Match;

#define INSTRUCTION(mnemonic, function, parameter, name) void function(Match& match, AIRegisters& unit, int i);
#include "simulation/programs/Instructions.def"
#undef INSTRUCTION

} // namespace Tzor::Simulation
