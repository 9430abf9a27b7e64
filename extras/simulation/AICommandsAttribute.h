#pragma once
// What the parameter of each instruction means, for tools that show or edit older programs (AIProgramReader.h).

#include "simulation/agents/AgentUtility.h"

#include <map>
#include <string>

namespace Tzor::Simulation {

enum class AICommandCategory
{
    COMMAND, // no parameter
    PARAMETER,
    STAT,
    EVENT,
    BOOL,
    REGISTER,
    PROGRAM,
};

struct AICommandsAttribute
{
    std::string label;
    AICommandCategory category = AICommandCategory::COMMAND;
    StatTypes parameter = StatTypes::NONE; // for STAT: the stat that is usually given
};

using AICommandList = std::map<std::string, AICommandsAttribute>; // by label

// The attributes of all instructions that have a label.
AICommandList FindAllCommands();

} // namespace Tzor::Simulation
