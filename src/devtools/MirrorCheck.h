#pragma once
// Watches whether the agents of both sides do the same, each seen from its own side. Agents are paired in the order in
// which they enter the match.

#include "simulation/AISystem.h"
#include "simulation/match/AIEventManager.h"

#include <array>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace Krel {

class MirrorCheck : public Tzor::Simulation::IAIEventListener
{
public:
    MirrorCheck(Tzor::Simulation::AISystem& match, std::string name); // the match must outlive the check
    ~MirrorCheck() override;
    MirrorCheck(const MirrorCheck&) = delete;

    void Compare(); // to be called between two ticks

    // One line for each value that has differed within a pair, for the first tick in which it did: name, tick, pair,
    // value, and what it was on both sides.
    const std::string& Report() const { return report; }

private:
    void OnAIEvent(const Tzor::Simulation::AIEvent& event) override;

    Tzor::Simulation::AISystem& match;
    std::string name;
    std::array<std::vector<int>, 2> agents; // the agents of each slot, in ascending order
    std::set<std::pair<size_t, size_t>> reported;
    std::string report;
};

} // namespace Krel
