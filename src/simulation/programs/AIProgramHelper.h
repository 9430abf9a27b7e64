#pragma once
// Assembles behaviour programs from the program library of game data: all modules that fit the unit and the state, in
// library order. A state for which no module fits gets a program made of the unit's stats (BuiltInModules.h).

#include "simulation/data/AICardModel.h"
#include "simulation/programs/AIProgram.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Simulation {

struct AgentData;

class AIProgramHelper
{
public:
    // A condition in a module's text: "bmv==1".
    struct Condition
    {
        std::string stat; // a stat of the unit, or "count": how many instructions precede the module
        std::string comparer;
        int value = 0;

        bool Check(const AgentData& data, int count) const;
    };
    // Skips texts that aren't conditions.
    static std::vector<Condition> ParseConditions(const std::vector<std::string>& texts);

    AIProgramHelper() = default;
    explicit AIProgramHelper(std::span<const AIProgramData> modules);

    // The programs of the unit by program state, as AgentData::programs holds them.
    std::vector<AIProgram> BuildPrograms(const AgentData& data) const;

    // The instruction of that name, or ERR, which does nothing. The offset is the number of instructions that precede
    // the module.
    static Instruction GetCommandByID(std::string_view mnemonic, int parameter, int offset);
    static Instruction MakeInstruction(InstructionCode code, int parameter, int offset);

private:
    struct Entry // "WAIT:sdt" or "GOTO:3"
    {
        std::string mnemonic;
        std::string stat; // the unit's stat that gives the parameter; if empty, `value` does
        int value = 0;
    };
    struct Module
    {
        int state = 0;
        int special = 0;
        bool bypass = false;
        std::vector<Condition> andConditions;
        std::vector<Condition> orConditions;
        std::vector<Entry> entries;

        bool Fits(const AgentData& data, int programState, int count) const;
    };

    AIProgram CreateProgramForState(const AgentData& data, int state) const;

    std::vector<Module> modules;
    int stateCount = 4; // DEPLOY to DEATH, and the states that game data adds
};

} // namespace Tzor::Simulation
