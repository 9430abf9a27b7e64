#pragma once
// Finds targets and neighbours. At the start of each tick the active agents are put into lists and search trees.
// Programs, damage and the separation of units then search these during the tick, using the agents' current positions.
// Nothing here outlives the tick, so it isn't part of the match's state.

#include "simulation/agents/AIRegisters.h"
#include "simulation/maths/KDTree.h"

#include <optional>
#include <span>
#include <vector>

namespace Tzor::Simulation {

struct AIAgent;

class TargetSearch
{
public:
    explicit TargetSearch(Match& match);

    // The buffer holds this tick's agents in the order of their agentIndex.
    void BuildPlayerAndOpponentAgentsPositionsTree(std::span<AIAgent* const> buffer);
    // The team's active agents, in the order of their agentIndex.
    const std::vector<AIRegisters*>& GetAllRegistersByTeam(int team) const { return team == 1 ? opponents : players; }

    // The nearest enemy that the unit may attack, up to 5 tiles beyond its sight; null if none. Sets closestID.
    AIRegisters* GetClosestTargetAndDistance(AIRegisters& unit);
    // The enemy tower to walk to. Null, and the distance NO_DISTANCE, if there is none.
    AIRegisters* GetClosestObjectiveAndDistance(const AIRegisters& unit, int& distance) const;

    static bool CanTarget(int sourceTargetType, const AIRegisters& target);
    static bool CanTarget(const AIRegisters& source, const AIRegisters& target)
    {
        return CanTarget(source.data->targetType, target);
    }
    // Whether a strike by `slot` reaches `team`. targetFriendly: 0 enemies, 1 the own side, 2 both.
    static bool ActsOnTeam(int slot, int targetFriendly, int team)
    {
        return targetFriendly == 2 || (team == slot) == (targetFriendly == 1);
    }
    // The distance between the agents' centres, and between their edges, each less AIMath::RANGE_BUFFER_RADIUS.
    static int AgentGridDistance(const AIRegisters& a, const AIRegisters& b);
    static int EdgeDistance(const AIRegisters& a, const AIRegisters& b);

    // Pushes overlapping units apart and keeps them out of the river and within the arena: TargetSearchOverlaps.cpp.
    void CheckForOverlaps(std::span<AIAgent* const> buffer);

    // What IKDTreeDelegate requires (KDTree.h).
    int KDTreeGetCompareValue(AIRegisters* agent, int compareIndex) const
    {
        return compareIndex % 2 == 0 ? agent->posX : agent->posY;
    }
    bool KDTreeIsValidNode(AIRegisters* source, AIRegisters* target) const;
    bool KDTreeChooseEquivalent(AIRegisters*, const std::optional<AIRegisters*>& best, AIRegisters* candidate) const
    {
        return !best || candidate->agentIndex < (*best)->agentIndex;
    }

private:
    Match& match;
    std::vector<AIRegisters*> players; // slot 0
    std::vector<AIRegisters*> opponents;
    std::vector<AIRegisters*> all;
    Trevane::KDTree<AIRegisters*> playersTree;
    Trevane::KDTree<AIRegisters*> opponentsTree;
    Trevane::KDTree<AIRegisters*> allTree;
};

} // namespace Tzor::Simulation
