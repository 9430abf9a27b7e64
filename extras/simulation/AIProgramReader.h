#pragma once
// The older form of behaviour programs: one text, the constant "ai_json", that holds all programs with their modules.
// No match reads it, since game data has modules of its own (programs/AIProgramHelper.h). Tools that show, edit or
// compare the programs of older game data would call it; this game has no such tools.

#include "extras/simulation/AICommandsAttribute.h"
#include "simulation/programs/AIProgram.h"

#include <map>
#include <string>
#include <string_view>

namespace Tzor::Simulation {

struct AgentData;

class AIProgramReader
{
public:
    struct Command // one entry of a module
    {
        std::string mnemonic;
        int value = 0;

        std::string ToJSON() const { return mnemonic + ':' + std::to_string(value); }
    };

    // An empty text holds no programs. Throws Json::Error if the text isn't readable or names something twice.
    explicit AIProgramReader(std::string_view text);

    // One module of the program that the unit's AgentData::programID names; empty if there is none.
    AIProgram GetAICommands(const AgentData& data, const std::string& module) const;

    // The instructions that existed when programs had this older form.
    static AICommandList FindCommands();

    // Appends the instruction with this name to the program. An unknown name becomes ERR; UPDPATH, which is out of use,
    // is left out.
    static void GetCommandsByID(std::string_view mnemonic, int parameter, AIProgram& program);

private:
    using Modules = std::map<std::string, std::vector<Command>>;

    std::map<std::string, Modules> programs;
};

// The reader for programs in local files. The client has no such files, so this reader finds no programs.
class LocalAIProgramReader : public AIProgramReader
{
public:
    LocalAIProgramReader() : AIProgramReader({}) {}

    static AICommandList FindCommands() { return FindAllCommands(); }
};

// The colour of an instruction in listings, as 0xRRGGBB.
int GetColorForCommand(std::string_view mnemonic);

} // namespace Tzor::Simulation
