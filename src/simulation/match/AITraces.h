#pragma once
// Lines that a developer writes while looking for a fault in a match. Each match has its own. They aren't part of the
// match's state, so a restore keeps them.

#include "simulation/agents/AgentView.h"

#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Tzor::Simulation {

class AITraces
{
public:
    using Item = std::variant<int, std::string, AgentView>; // an agent is written as its id

    bool AILoggerEnabled = false; // trace the agent that AILoggerAgentID names
    std::string AILoggerAgentID;
    bool IncludeAILogs = false; // keep the lines of AddLambdaLog

    void LogMessage(std::string message) { currentTickLogs.push_back(std::move(message)); }
    void LogOverallMessage(std::string message) { overallSimLogs.push_back(std::move(message)); }

    // Both add a line to the agent's trace if AILoggerAgentID names that agent. A trace keeps the last eleven lines.
    void AddAILog(const AgentView& agent, const std::vector<Item>& items);
    void AddAILog(const AgentView& agent, std::string_view text);

    void AddLambdaLog(int tick, std::string_view message);

    std::string Logs() const;                            // all messages, joined with ";"
    std::string AILog(const std::string& agentID) const; // the agent's trace; empty if it was never traced
    const std::vector<std::string>& LambdaLogs() const { return lambdaLogs; }

private:
    std::vector<std::string> currentTickLogs;
    std::vector<std::string> overallSimLogs;
    std::vector<std::string> lambdaLogs;
    std::map<std::string, std::string> traces; // by AgentID
};

} // namespace Tzor::Simulation
