/*
 * Builds the table of instruction labels in two passes. The first enters the instructions of
 * INSTRUCTION_TABLE as plain commands, and the second replaces the entries of those listed in a
 * group with their category and usual stat.
 */
#include "extras/simulation/AICommandsAttribute.h"

#include "simulation/programs/AIProgram.h"

namespace Tzor::Simulation {

AICommandList FindAllCommands()
{
    using enum InstructionCode;
    struct Group
    {
        AICommandCategory category;
        std::vector<InstructionCode> codes;
        StatTypes stat = StatTypes::NONE;
    };
    static const Group groups[] = {
        {AICommandCategory::PARAMETER,
         {GOTO, GOTO_Z, GOTONZ, JMP, JMPZ, JMPNZ, ISLT, ISGT, ISEQUAL, NOTEQUAL, SETAISTATE}},
        {AICommandCategory::STAT, {WAIT, CHECK_TIMER, SET_SUB}},
        {AICommandCategory::STAT, {INRANGE}, StatTypes::ATTACK_RANGE},
        {AICommandCategory::STAT, {MULTITARG, TARG_LINKED, TARG_LINKED_TARG}, StatTypes::TARGET_TYPE},
        {AICommandCategory::EVENT, {EVENT}},
        {AICommandCategory::BOOL, {SETWAIT, SET_CHARGE, SET_INTERACT, SET_STEALTH}},
        {AICommandCategory::PROGRAM,
         {CHANGEPROG, CHANGETARGPROG, GET_LINKED, SPAWN, SPAWN_IN_AREA, SPAWN_LINKED, SPAWN_MOD, SPAWN_RAND_OP_CARD}},
    };
    // Both passes must take their keys from here, or the second would add entries instead of
    // replacing them.
    const auto labelOf = [](InstructionCode code) {
        return std::string(code == GET_PARAM ? "GETPARAM" : Instruction{code}.Info().mnemonic);
    };

    AICommandList commands;
    // Has to run before the groups, or it would reset their categories. INRANGE, for example,
    // starts as COMMAND without a stat and ends as STAT with ATTACK_RANGE.
    for (size_t i = 0; i < INSTRUCTION_TABLE.size(); ++i)
        if (const auto code = static_cast<InstructionCode>(i); code != RESET_PROG)
            commands[labelOf(code)] = {labelOf(code)};
    for (const Group& group : groups)
        for (const InstructionCode code : group.codes)
            commands[labelOf(code)] = {labelOf(code), group.category, group.stat};
    return commands;
}

} // namespace Tzor::Simulation
