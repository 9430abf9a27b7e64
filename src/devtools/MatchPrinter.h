#pragma once
// Prints a match as it happens, a line for each event that a spectator would notice.

#include "devtools/ToolData.h"
#include "simulation/AISystem.h"
#include "simulation/match/AIEventManager.h"

#include <string>

namespace Krel {

class MatchPrinter : public Tzor::Simulation::IAIEventListener
{
public:
    MatchPrinter(Tzor::Simulation::AISystem& match, const ToolData& data); // both must outlive the printer
    ~MatchPrinter() override;
    MatchPrinter(const MatchPrinter&) = delete;

    void PrintResult() const;

private:
    void OnAIEvent(const Tzor::Simulation::AIEvent& event) override;
    void Print(const std::string& line) const;
    std::string Score() const;

    Tzor::Simulation::AISystem& match;
    const ToolData& data;
};

} // namespace Krel
