#pragma once
// The behaviour program of a unit in one program state: a list of instructions, each with the parameter that was fixed
// when the program was assembled. Programs are shared by all agents with the same stats (AgentData::GetProgram), so all
// that changes while they run is in the agent's registers.

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Simulation {

struct AIRegisters;
class Match;

enum class InstructionCode : int8_t
{
#define INSTRUCTION(mnemonic, function, parameter, name) mnemonic,
#include "simulation/programs/Instructions.def"
#undef INSTRUCTION
};

// How the number in a program's text becomes the parameter.
enum class ParameterKind
{
    NONE,       // ignored
    ONE,        // ignored; the parameter is 1
    VALUE,      // as it is
    JUMP,       // index within the module; becomes the index within the program
    TICKS,      // milliseconds, converted to ticks and truncated
    WAIT_TICKS, // milliseconds, converted to ticks and rounded
};

struct InstructionInfo
{
    std::string_view mnemonic;
    void (*execute)(Match& match, AIRegisters& unit, int parameter);
    ParameterKind parameter;
    std::string_view name; // for listings; a {} stands for the parameter
};

struct Instruction
{
    InstructionCode code = InstructionCode::ERR;
    int parameter = 0;

    const InstructionInfo& Info() const;
    std::string ToString() const; // for listings: "GOTO - 7"
    bool operator==(const Instruction&) const = default;
};

using AIProgram = std::vector<Instruction>;

// All instructions, by their codes.
extern const std::array<InstructionInfo, static_cast<size_t>(InstructionCode::ERR) + 1> INSTRUCTION_TABLE;

inline const InstructionInfo& Instruction::Info() const
{
    return INSTRUCTION_TABLE[static_cast<size_t>(code)];
}

// One tick of the unit's program: counts its effects down, then runs instructions until one of them waits or ends the
// run. Instructions may change the unit's program, or run it, before they return.
void ExecuteProgram(Match& match, AIRegisters& unit);

} // namespace Tzor::Simulation
