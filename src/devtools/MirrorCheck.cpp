/*
 * Collects the agents of each slot from the spawn events and compares those that have the same
 * place in both lists. For a comparison, an agent becomes a row of strings, with positions and
 * moves turned to its own side's view, so that mirrored play gives equal rows. The events fill the
 * lists while ticks run; Compare reads them and adds comma-separated lines to the report.
 */
#include "devtools/MirrorCheck.h"

#include "simulation/match/LocalFrame.h"

#include <fmt/format.h>

#include <algorithm>

namespace Krel {

using namespace Tzor::Simulation;

namespace {

// The order must be that in which GetRegStr lists its values, since Compare takes the name by the
// value's index.
constexpr const char* VALUES[] = {"DataID",      "NPosX",       "NPosY",        "NMoveX", "NMoveY",
                                  "NTargetPosX", "NTargetPosY", "TargetDataID", "Health", "RegisteredHealth"};

using RegStr = std::array<std::string, std::size(VALUES)>;

// An empty view gives the origin, so two paired agents that both have no target agree on its
// position.
IntVector2 PositionFromOwnSide(const AgentView& agent)
{
    return agent ? LocalFrame(agent.Slot()).Turn(agent.GetPosition()) : IntVector2();
}

// The match's local player must have slot 0: for slot 1, the match would already have turned the agents' values.
RegStr GetRegStr(const AISystem& match, const AgentView& agent)
{
    const AgentView target = match.GetAgentFromID(agent.TargetID());
    const LocalFrame own(agent.Slot());
    const IntVector2 position = PositionFromOwnSide(agent), targetPosition = PositionFromOwnSide(target);
    const auto text = [](int value) { return std::to_string(value); };
    return {agent.DataID(),
            text(position.x),
            text(position.y),
            text(own.Turn<RegisterKind::STEP>(agent.MoveX())),
            text(own.Turn<RegisterKind::STEP>(agent.MoveY())),
            text(targetPosition.x),
            text(targetPosition.y),
            target.DataID(),
            text(agent.Health()),
            text(agent.RegisteredHealth())};
}

} // namespace

MirrorCheck::MirrorCheck(AISystem& match, std::string name) : match(match), name(std::move(name))
{
    match.Events().RegisterForAllEvents(*this);
}

MirrorCheck::~MirrorCheck()
{
    match.Events().UnRegisterForAllEvents(*this);
}

void MirrorCheck::OnAIEvent(const AIEvent& event)
{
    if (event.eventType != AIEventTypes::SPAWN)
        return;
    std::vector<int>& side = agents[match.GetAgentFromID(event.agentIndex).Slot()];
    // Keeps the list sorted and free of duplicates: 5 goes into {3, 7} as {3, 5, 7}, and a second
    // spawn event for 5 changes nothing.
    if (const auto place = std::ranges::lower_bound(side, event.agentIndex);
        place == side.end() || *place != event.agentIndex)
        side.insert(place, event.agentIndex);
}

void MirrorCheck::Compare()
{
    // Agents beyond the shorter list have no counterpart yet and are left out until one spawns.
    for (size_t pair = 0; pair < std::min(agents[0].size(), agents[1].size()); ++pair) {
        const RegStr a = GetRegStr(match, match.GetAgentFromID(agents[0][pair]));
        const RegStr b = GetRegStr(match, match.GetAgentFromID(agents[1][pair]));
        // A value enters the set only when it differs, and only its first entry writes a line. If
        // the health of pair 2 differs from tick 80 on, the report gets a single line, for tick
        // 80.
        for (size_t value = 0; value < a.size(); ++value)
            if (a[value] != b[value] && reported.emplace(pair, value).second)
                report += fmt::format("{},{},{},{},{},{}\n", name, match.TotalTicks(), pair, VALUES[value], a[value],
                                      b[value]);
    }
}

} // namespace Krel
