#include "simulation/programs/AIProgram.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/match/Match.h"
#include "simulation/programs/Instructions.h"

#include <fmt/format.h>

namespace Tzor::Simulation {

namespace {

constexpr int INSTRUCTIONS_PER_TICK = 50;

// The name of a program state. States that game data adds are shown as their number.
std::string StateName(int state)
{
    static constexpr std::string_view NAMES[] = {"DEPLOY", "SPAWN", "ACT", "DEATH"};
    return state >= 0 && state < static_cast<int>(std::size(NAMES)) ? std::string(NAMES[state]) : std::to_string(state);
}

} // namespace

const std::array<InstructionInfo, static_cast<size_t>(InstructionCode::ERR) + 1> INSTRUCTION_TABLE = {{
#define INSTRUCTION(mnemonic, function, parameter, name) {#mnemonic, function, ParameterKind::parameter, name},
#include "simulation/programs/Instructions.def"
#undef INSTRUCTION
}};

std::string Instruction::ToString() const
{
    const bool changesState = code == InstructionCode::CHANGEPROG || code == InstructionCode::CHANGETARGPROG;
    return fmt::format(fmt::runtime(Info().name), changesState ? StateName(parameter) : std::to_string(parameter));
}

void ExecuteProgram(Match& match, AIRegisters& unit)
{
    const auto program = [&]() -> const AIProgram& { return unit.data->GetProgram(unit.programIndex); };
    const bool needsReady = unit.programIndex == AIAgent::SPAWN || unit.programIndex == AIAgent::ACT;
    if (program().empty() || (needsReady && !unit.ready) || !unit.CountEffects(match))
        return;

    if (unit.pc < 0 || unit.pc >= static_cast<int>(program().size())) {
        unit.pc = 0;
        unit.freezeFrame = false;
    }
    unit.CountInterrupt(match);
    // An instruction may switch the unit to another program, and even run that one at once. So everything is looked up
    // again for each step.
    for (int step = 0; step < INSTRUCTIONS_PER_TICK; ++step) {
        if (unit.interrupt != 0 || unit.pc < 0 || unit.pc >= static_cast<int>(program().size()))
            break;
        const Instruction instruction = program()[unit.pc++];
        instruction.Info().execute(match, unit, instruction.parameter);
    }
    if (unit.subroutine > 0)
        --unit.subroutine;
}

} // namespace Tzor::Simulation
