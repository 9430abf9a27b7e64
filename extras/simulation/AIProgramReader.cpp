/*
 * Turns the one text that holds older behaviour programs into instructions for a unit. The
 * constructor parses the text once and copies its complete entries into a map from program to
 * module to commands, which no method changes later. GetAICommands looks up one module there,
 * replaces the number of a stat by the unit's value and passes each command to GetCommandsByID,
 * which appends the finished instruction. Both steps consult LEGACY_COMMANDS, which says what
 * names exist and what their numbers mean.
 */
#include "extras/simulation/AIProgramReader.h"

#include "simulation/agents/AgentUtility.h"
#include "simulation/data/AgentData.h"
#include "simulation/programs/AIProgramHelper.h"
#include "json/Find.h"
#include "json/Json.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

namespace Tzor::Simulation {

namespace {

using enum InstructionCode;

// What the number "v" of an instruction means. For a jump it is the index of an instruction in the program.
enum class Operand
{
    NUMBER,
    STAT, // the number of a StatTypes; the instruction gets the unit's value of that stat
};

struct LegacyCommand
{
    InstructionCode code;
    Operand operand = Operand::NUMBER;
};

// WAIT, INRANGE and SET_SUB are the entries whose number names a stat; the others keep the default
// NUMBER.
const std::unordered_map<std::string_view, LegacyCommand> LEGACY_COMMANDS{
    {"GOTO", {GOTO}},
    {"GOTO_Z", {GOTO_Z}},
    {"GOTONZ", {GOTONZ}},
    {"WAIT", {WAIT, Operand::STAT}},
    {"WAIT_PRJTL", {WAIT_PRJTL}},
    {"INT", {INT}},
    {"LABL", {LABL}},
    {"GETAISTATE", {GETAISTATE}},
    {"GETOBJSTATE", {GETOBJSTATE}},
    {"CHECK_SUB", {CHECK_SUB}},
    {"SETAISTATE", {SETAISTATE}},
    {"INRANGE", {INRANGE, Operand::STAT}},
    {"ISLT", {ISLT}},
    {"ISGT", {ISGT}},
    {"ISEQUAL", {ISEQUAL}},
    {"SET_SUB", {SET_SUB, Operand::STAT}},
    {"REG_DAMAGE", {REG_DAMAGE}},
    {"CHANGEPROG", {CHANGEPROG}},
    {"CHANGETARGPROG", {CHANGETARGPROG}},
    {"SETWAIT", {SETWAIT}},
    {"SPAWN", {SPAWN}},
    {"SET_INTERACT", {SET_INTERACT}},
    {"EVENT", {EVENT}},
    {"DEACTIVATE", {DEACTIVATE}},
    {"CLEAR_TARG", {CLEAR_TARG}},
    {"ATK_DELAY", {ATK_DELAY}},
    {"KILL", {KILL}},
    {"TARG", {TARG}},
    {"GETMOVE", {GETMOVE}},
    {"ADDMOVE", {ADDMOVE}},
    {"GETOBJ", {GETOBJ}},
};

// An instruction of an older path search. It is left out of programs, and jumps don't count it.
constexpr std::string_view DROPPED_MNEMONIC = "UPDPATH";

// The fields here and in the next two records are optional, so that the constructor can tell a
// missing key from an empty name or the number 0.
struct EntryRecord
{
    std::optional<std::string> k;
    std::optional<int> v;

    template <class F> static void Fields(F& f)
    {
        f("k", &EntryRecord::k);
        f("v", &EntryRecord::v);
    }
};

struct ModuleRecord
{
    std::optional<std::string> module;
    std::optional<std::vector<EntryRecord>> commands;

    template <class F> static void Fields(F& f)
    {
        f("module", &ModuleRecord::module);
        f("commands", &ModuleRecord::commands);
    }
};

struct ProgramRecord
{
    std::optional<std::string> id;
    std::optional<std::vector<ModuleRecord>> modules;

    template <class F> static void Fields(F& f)
    {
        f("id", &ProgramRecord::id);
        f("modules", &ProgramRecord::modules);
    }
};

struct Document
{
    std::vector<ProgramRecord> programs;

    template <class F> static void Fields(F& f) { f("programs", &Document::programs); }
};

// try_emplace leaves an existing entry as it is and reports that it added nothing, so a repeated
// name throws instead of merging two lists. The reference stays valid while more names are added,
// since a std::map doesn't move its elements.
template <class T> T& AddOnce(std::map<std::string, T>& map, const std::string& name)
{
    const auto [place, added] = map.try_emplace(name);
    if (!added)
        throw Json::Error(name + " occurs twice");
    return place->second;
}

} // namespace

AIProgramReader::AIProgramReader(std::string_view text)
{
    // An empty text isn't valid JSON, so it must not reach the parser. LocalAIProgramReader relies
    // on this exit.
    if (text.empty())
        return;
    for (const ProgramRecord& program : Json::Parse<Document>(text).programs) {
        // Skipped before AddOnce, so an incomplete program doesn't claim its id: a complete one
        // with the same id can still follow.
        if (!program.id || !program.modules)
            continue;
        Modules& modules = AddOnce(programs, *program.id);
        for (const ModuleRecord& module : *program.modules) {
            if (!module.module || !module.commands)
                continue;
            std::vector<Command>& commands = AddOnce(modules, *module.module);
            for (const EntryRecord& entry : *module.commands)
                if (entry.k && entry.v)
                    commands.push_back({*entry.k, *entry.v});
        }
    }
}

AIProgram AIProgramReader::GetAICommands(const AgentData& data, const std::string& module) const
{
    AIProgram result;
    const auto program = programs.find(data.programID);
    if (program == programs.end())
        return result;
    const auto commands = program->second.find(module);
    if (commands == program->second.end())
        return result;
    for (const Command& command : commands->second) {
        const auto legacy = LEGACY_COMMANDS.find(command.mnemonic);
        const bool isStat = legacy != LEGACY_COMMANDS.end() && legacy->second.operand == Operand::STAT;
        // The stat is looked up here because GetCommandsByID has no unit to ask. The same WAIT can
        // thus give different times for two units that share a program.
        GetCommandsByID(command.mnemonic,
                        isStat ? AgentUtility::GetAgentDataAttribute(static_cast<StatTypes>(command.value), data)
                               : command.value,
                        result);
    }
    return result;
}

void AIProgramReader::GetCommandsByID(std::string_view mnemonic, int parameter, AIProgram& program)
{
    // This name isn't in LEGACY_COMMANDS, so without this exit it would become ERR and take up an
    // index, and jumps past it would land one instruction off.
    if (mnemonic == DROPPED_MNEMONIC)
        return;
    const InstructionCode code = Json::ValueOr(LEGACY_COMMANDS, mnemonic, {ERR}).code;
    // The offset is 0 because a jump's number already counts from the start of the program,
    // whereas OlderModules.cpp passes the place where its group starts.
    Instruction& instruction = program.emplace_back(AIProgramHelper::MakeInstruction(code, parameter, 0));
    if (code == WAIT)
        instruction.code = INT; // waits as well; MakeInstruction has already turned the parameter into ticks
}

AICommandList AIProgramReader::FindCommands()
{
    // Besides LEGACY_COMMANDS, there were these instructions, which the text of a program couldn't use.
    static constexpr std::string_view UNREADABLE[] = {
        "ATK_END",   "CHECK_TIMER", "CLEAR_TIMER", "COUNT_TIMER", "DESTROY", "ERR",        "GET_CHARGE", "GETPARAM",
        "GETREGVAL", "HAS_TARG",    "JMP",         "JMPNZ",       "JMPZ",    "SET_CHARGE", "WAIT_UNIT"};
    AICommandList commands = FindAllCommands();
    // Keeps a name that is in either list. UPDPATH is in neither, so it isn't reported.
    std::erase_if(commands, [](const auto& command) {
        return !LEGACY_COMMANDS.contains(command.first) && std::ranges::count(UNREADABLE, command.first) == 0;
    });
    return commands;
}

// Takes the first group that holds the name; a name in no group, such as HAS_TARG, gets white. The
// groups also hold names that LEGACY_COMMANDS lacks, such as TARG_DEAD.
int GetColorForCommand(std::string_view mnemonic)
{
    struct Group
    {
        int color;
        std::vector<std::string_view> mnemonics;
    };
    static const Group groups[] = {
        {0xFF00FF, {"GOTO", "GOTO_Z", "GOTONZ", "INT", "LABL", "SETAISTATE"}},
        {0x00FF00, {"INRANGE", "TARG_DEAD", "ISGT", "ISLT", "ISEQUAL"}},
        {0x808080, {"CHECK_SUB", "SET_SUB"}},
        {0xFF0000,
         {"WAIT", "WAIT_UNIT", "WAIT_PRJTL", "APPLY_DAMAGE", "REG_DAMAGE", "CHANGEPROG", "CHANGETARGPROG", "SPAWN",
          "TICK_HP", "CLEAR_TARG", "ATK_DELAY", "ATK_END", "SET_INTERACT", "KILL"}},
        {0x00FFFF, {"TARG", "GETMOVE", "ADDMOVE", "UPDPATH", "GETOBJ"}},
        {0xFFFF00, {"SETWAIT", "DEACTIVATE", "GETAISTATE", "DESTROY", "GETOBJSTATE"}},
        {0x0000FF, {"EVENT"}},
    };
    for (const Group& group : groups)
        if (std::ranges::find(group.mnemonics, mnemonic) != group.mnemonics.end())
            return group.color;
    return 0xFFFFFF;
}

} // namespace Tzor::Simulation
