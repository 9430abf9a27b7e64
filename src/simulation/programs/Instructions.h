#pragma once
// The functions behind the instructions of unit programs. `unit` is the one that runs the program. An instruction may
// make the program wait, which then goes on in a later tick. None of the functions may keep a reference to the unit's
// program or to its stats across a call that can change the unit's state (ApplyKill, ChangeProgram, SendEvent).

namespace Tzor::Simulation {

struct AIRegisters;
class Match;

#define INSTRUCTION(mnemonic, function, parameter, name) void function(Match& match, AIRegisters& unit, int i);
#include "simulation/programs/Instructions.def"
#undef INSTRUCTION

} // namespace Tzor::Simulation
