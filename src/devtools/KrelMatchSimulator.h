#pragma once
// Runs recorded matches again and looks for the first tick in which two runs differ that should be the same. Each check
// runs its matches side by side, and ends at the first difference.
//
// Findings are texts for people to read. The checks throw Json::Error for records that can't be played.

#include "devtools/ToolData.h"
#include "model/match/KrelData.h"
#include "model/match/MatchHistory.h"
#include "simulation/AISystem.h"

#include <limits>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Krel {

using Tzor::Client::Model::KrelData;

class KrelMatchSimulator
{
public:
    using Findings = std::vector<std::string>; // empty if all is well
    using Runs = std::span<const std::unique_ptr<Tzor::Simulation::AISystem>>;

    struct TickWindow // the ticks that are compared
    {
        int first = 0;
        int last = std::numeric_limits<int>::max();
    };

    explicit KrelMatchSimulator(ToolData data) : data(std::move(data)) {}

    // Checks whether a record gives the same match each time.
    Findings TestDeterminism(const KrelData& record) const;
    // Checks whether both players have recorded the same plays and seen the same match. With a folder, each side's log
    // of events (MatchLog) is saved there, up to the first difference.
    Findings SimulateMatch(const KrelData& dataP1, const KrelData& dataP2, TickWindow window,
                           const std::filesystem::path& logFolder = {}) const;
    // Checks whether the server has computed the same match as this program.
    Findings SimulateWithServerData(const Tzor::Client::Model::MatchSimResult& server) const;

    // Runs all matches side by side until one differs from the first of them, and describes the difference. Empty if
    // none differs.
    static std::string FindDesync(Runs runs, TickWindow window);

private:
    const ToolData data;
};

KrelData ReadRecord(const std::string& text); // throws Json::Error
// Converts a record into the one that the opponent would have made of the same match.
KrelData RecordOfOpponent(KrelData record);

} // namespace Krel
