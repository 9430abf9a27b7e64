/*
 * Formats a developer's lines and keeps them in memory until they are read. Both ways to trace an
 * agent end in the text overload of AddAILog, which drops lines of agents that aren't traced and
 * puts the agent's last tick in front.
 */
#include "simulation/match/AITraces.h"

#include "json/Find.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace Tzor::Simulation {

void AITraces::AddAILog(const AgentView& agent, const std::vector<Item>& items)
{
    std::string line =
        fmt::format("{},{},{},{},{},", agent.PosX(), agent.PosY(), agent.Health(), agent.MoveX(), agent.MoveY());
    for (const Item& item : items) {
        if (const int* number = std::get_if<int>(&item))
            line += std::to_string(*number);
        else if (const std::string* text = std::get_if<std::string>(&item))
            line += *text;
        else
            line += std::get<AgentView>(item).AgentID();
        line += ',';
    }
    AddAILog(agent, line);
}

void AITraces::AddAILog(const AgentView& agent, std::string_view text)
{
    if (!AILoggerEnabled || agent.AgentID() != AILoggerAgentID)
        return;
    std::string& trace = traces[agent.AgentID()];
    // Trimmed before the new line is added: eleven lines lose the oldest and are eleven again
    // afterwards. This counts line breaks, so a text that contains one uses up two lines.
    if (std::ranges::count(trace, '\n') > 10)
        trace.erase(0, trace.find('\n') + 1);
    trace += fmt::format("{},{}\n", agent.LastTick(), text);
}

std::string AITraces::AILog(const std::string& agentID) const
{
    return Json::ValueOr(traces, agentID);
}

void AITraces::AddLambdaLog(int tick, std::string_view message)
{
    if (IncludeAILogs)
        lambdaLogs.push_back(fmt::format("{}: {}: {}", lambdaLogs.size(), tick, message));
}

std::string AITraces::Logs() const
{
    // Overall messages come first, whenever they were logged.
    std::vector<std::string> messages = overallSimLogs;
    messages.insert(messages.end(), currentTickLogs.begin(), currentTickLogs.end());
    return fmt::format("{}", fmt::join(messages, ";"));
}

} // namespace Tzor::Simulation
