/*
 * Parses the module library into conditions and entries once, then assembles one instruction list
 * per program state for a given unit. BuildPrograms asks CreateProgramForState for each state,
 * which appends the entries of the modules that fit. An entry's number, or the unit's stat, passes
 * through GetCommandByID and MakeInstruction, where its kind decides how it is converted. The
 * length of the program so far serves both as the jump offset and as the "count" of conditions, so
 * the order of the library affects the result.
 */
#include "simulation/programs/AIProgramHelper.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/agents/AgentUtility.h"
#include "simulation/data/ParseNumber.h"
#include "simulation/data/SplitText.h"
#include "simulation/maths/AIMath.h"
#include "simulation/programs/BuiltInModules.h"
#include "json/Find.h"

#include <algorithm>
#include <unordered_map>

namespace Tzor::Simulation {

namespace {

constexpr int MOST_STATES = 32;

// Rounds half a tick up, where MilisecondsToTicks alone truncates. If a tick were 100 ms, 249
// would give 2 and 250 would give 3.
int RoundedTicks(int milliseconds)
{
    const bool up = milliseconds % AIMath::MILISECONDS_PER_TICK >= AIMath::MILISECONDS_PER_TICK / 2;
    return AIMath::MilisecondsToTicks(milliseconds) + up;
}

int ConvertParameter(ParameterKind kind, int parameter, int offset)
{
    switch (kind) {
    case ParameterKind::NONE:
        return 0;
    case ParameterKind::ONE:
        return 1;
    case ParameterKind::VALUE:
        return parameter;
    // With 10 instructions before the module, "GOTO:3" becomes a jump to index 13 of the program.
    case ParameterKind::JUMP:
        return parameter + offset;
    case ParameterKind::TICKS:
        return AIMath::MilisecondsToTicks(parameter);
    case ParameterKind::WAIT_TICKS:
        return RoundedTicks(parameter);
    }
    return 0;
}

} // namespace

AIProgramHelper::AIProgramHelper(std::span<const AIProgramData> library)
{
    for (const AIProgramData& data : library) {
        Module& module = modules.emplace_back();
        module.state = data.state;
        // The current count is the lower bound, so it only grows: state 6 raises it from 4 to 7,
        // and a later module for state 2 leaves it at 7. States from MOST_STATES on get no
        // program.
        stateCount = std::clamp(data.state + 1, stateCount, MOST_STATES);
        module.special = data.special;
        module.bypass = data.bypass;
        module.andConditions = ParseConditions(data.andConditions);
        module.orConditions = ParseConditions(data.orConditions);
        for (const std::string& command : data.commands) {
            // A command without exactly two parts takes up no index, so jumps count only the
            // entries that are kept.
            const auto parts = SplitText(command, ":");
            if (parts.size() != 2)
                continue;
            Entry& entry = module.entries.emplace_back(Entry{std::string(parts[0]), {}, 0});
            std::erase(entry.mnemonic, '\n');
            // A text that isn't a number is kept as a stat's name and looked up for each unit when
            // its program is assembled.
            if (const auto number = ParseNumber<int>(parts[1]))
                entry.value = *number;
            else
                entry.stat = parts[1];
        }
    }
}

std::vector<AIProgramHelper::Condition> AIProgramHelper::ParseConditions(const std::vector<std::string>& texts)
{
    // The comparers of two characters have to come first: "bmv>=1" also contains ">", which would
    // split it into "bmv" and "=1".
    static constexpr std::string_view COMPARERS[] = {"==", "!=", ">=", "<=", ">", "<"};
    std::vector<Condition> conditions;
    for (const std::string& text : texts) {
        const auto comparer = std::find_if(std::begin(COMPARERS), std::end(COMPARERS), [&](std::string_view candidate) {
            return text.find(candidate) != std::string::npos;
        });
        if (comparer == std::end(COMPARERS))
            continue;
        auto parts = SplitText(text, *comparer);
        std::erase(parts, "");
        // A skipped text restricts nothing. If all of a module's orConditions are skipped, it
        // counts as having none.
        if (parts.size() != 2)
            continue;
        if (const auto value = ParseNumber<int>(parts[1]))
            conditions.push_back({std::string(parts[0]), std::string(*comparer), *value});
    }
    return conditions;
}

bool AIProgramHelper::Condition::Check(const AgentData& data, int count) const
{
    const int actual = stat == "count" ? count : AgentUtility::GetAgentAttributeByID(stat, data);
    if (comparer == ">=")
        return actual >= value;
    if (comparer == "<=")
        return actual <= value;
    if (comparer == ">")
        return actual > value;
    if (comparer == "<")
        return actual < value;
    // Only "==" and "!=" are left. For "!=" with equal numbers, this compares true with false, so
    // the condition fails.
    return (actual == value) == (comparer == "==");
}

bool AIProgramHelper::Module::Fits(const AgentData& data, int programState, int count) const
{
    if (state != programState)
        return false;
    // Only these three states compare `special`; in DEPLOY and in added states it has no
    // influence.
    if ((state == AIAgent::SPAWN && special != data.specialBehaviorSpawn) ||
        (state == AIAgent::ACT && special != data.specialBehaviorAct) ||
        (state == AIAgent::DEATH && special != data.specialBehaviorDeath))
        return false;
    const auto holds = [&](const Condition& condition) { return condition.Check(data, count); };
    // any_of is false for an empty list, so a module without orConditions needs the separate test.
    return std::all_of(andConditions.begin(), andConditions.end(), holds) &&
           (orConditions.empty() || std::any_of(orConditions.begin(), orConditions.end(), holds));
}

Instruction AIProgramHelper::GetCommandByID(std::string_view mnemonic, int parameter, int offset)
{
    static const auto codes = [] {
        std::unordered_map<std::string_view, InstructionCode> table;
        // Mnemonics from JMP on aren't entered, so a library text that uses one becomes ERR.
        // MakeInstruction can still make them from their codes.
        for (size_t i = 0; i < static_cast<size_t>(InstructionCode::JMP); ++i)
            table.emplace(INSTRUCTION_TABLE[i].mnemonic, static_cast<InstructionCode>(i));
        return table;
    }();
    return MakeInstruction(Json::ValueOr(codes, mnemonic, InstructionCode::ERR), parameter, offset);
}

Instruction AIProgramHelper::MakeInstruction(InstructionCode code, int parameter, int offset)
{
    return {code, ConvertParameter(INSTRUCTION_TABLE[static_cast<size_t>(code)].parameter, parameter, offset)};
}

AIProgram AIProgramHelper::CreateProgramForState(const AgentData& data, int state) const
{
    AIProgram program;
    for (const Module& module : modules) {
        const int offset = static_cast<int>(program.size());
        // The offset is also the count, so a module with the condition "count==0" fits only while
        // the program is still empty.
        if (!module.Fits(data, state, offset))
            continue;
        for (const Entry& entry : module.entries) {
            // Replaces just the first entry of a module that opens the program, as the program is
            // no longer empty after it. The placeholder keeps the length, so the module's jumps
            // still lead to the right entries.
            if (module.bypass && program.empty()) {
                program.push_back({InstructionCode::LABL});
                continue;
            }
            const int parameter =
                entry.stat.empty() ? entry.value : AgentUtility::GetAgentAttributeByID(entry.stat, data);
            program.push_back(GetCommandByID(entry.mnemonic, parameter, offset));
        }
    }
    return program;
}

std::vector<AIProgram> AIProgramHelper::BuildPrograms(const AgentData& data) const
{
    std::vector<AIProgram> programs;
    for (int state = 0; state < stateCount; ++state) {
        AIProgram program = CreateProgramForState(data, state);
        // Tests the finished program, so a module that fits but has no entries also leads to the
        // built-in one. The list stays indexed by state, even where both are empty.
        programs.push_back(program.empty() ? BuildBuiltInProgram(data, state) : std::move(program));
    }
    return programs;
}

} // namespace Tzor::Simulation
