/*
 * Finds what a unit should attack or walk towards. BuildPlayerAndOpponentAgentsPositionsTree sorts
 * the active agents into trees by slot, and GetClosestTargetAndDistance searches the trees of the
 * last build, so the build must come first. During a search, KDTreeIsValidNode decides which
 * candidates count. GetClosestObjectiveAndDistance needs no tree: it reads the match's tower lists
 * directly.
 */
#include "simulation/agents/TargetSearch.h"

#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <cstdlib>

namespace Tzor::Simulation {
namespace {

using GameplayCommon::MovementTypes;

constexpr Trevane::KDTreeBoundingBox ARENA = {{0, 0}, {AIWorld::SIM_WIDTH, AIWorld::SIM_HEIGHT}};
constexpr int TROOP = 4; // a target type: units on the ground and in the air

enum NotTargettable
{
    NEVER = 1,
    OUTSIDE_ACT = 2,
    IN_STEALTH = 3,
};

// Only the stealth case depends on who is looking: a source with a nonzero canTargetStealth still
// sees the target. OUTSIDE_ACT hides the target in every program state except ACT.
bool IsHidden(const AIRegisters& source, const AIRegisters& target)
{
    switch (target.data->notTargettable) {
    case NEVER:
        return true;
    case OUTSIDE_ACT:
        return target.programIndex != AIAgent::ACT;
    case IN_STEALTH:
        return target.stealth == 1 && source.data->canTargetStealth == 0;
    default:
        return false;
    }
}

// The banks are at 15000 and 17000. A target strictly between them is across for every source,
// even one that is in the river itself. A source at 16000 is across from both banks, while one at
// 18000 isn't across from a target at 17500.
bool IsAcrossRiver(int sourceY, int targetY)
{
    if (targetY <= 15000)
        return sourceY > 15000;
    return targetY < 17000 || sourceY < 17000;
}

} // namespace

TargetSearch::TargetSearch(Match& match) : match(match), playersTree(ARENA), opponentsTree(ARENA), allTree(ARENA) {}

void TargetSearch::BuildPlayerAndOpponentAgentsPositionsTree(std::span<AIAgent* const> buffer)
{
    players.clear();
    opponents.clear();
    all.clear();
    for (AIAgent* agent : buffer) {
        AIRegisters& registers = agent->registers;
        if (!registers.active)
            continue;
        (registers.slot == 1 ? opponents : players).push_back(&registers);
        all.push_back(&registers);
    }
    // The lists hold pointers, not copies, so an agent can change between the build and a search.
    // That is why KDTreeIsValidNode tests `active` again.
    playersTree.BuildTree(players, *this);
    opponentsTree.BuildTree(opponents, *this);
    allTree.BuildTree(all, *this);
}

bool TargetSearch::CanTarget(int sourceTargetType, const AIRegisters& target)
{
    if (target.data->agentType == AgentData::SPECIAL)
        return false;
    // A web turns AIR into GROUND for this test only; the unit's own data stays as it is.
    MovementTypes moveType = target.data->GetMoveType();
    if (moveType == MovementTypes::AIR && target.webCount > 0)
        moveType = MovementTypes::GROUND;
    // TROOP needs its own test because the other target types form a scale: each accepts the
    // movement types with numbers up to its own.
    if (sourceTargetType == TROOP)
        return moveType == MovementTypes::GROUND || moveType == MovementTypes::AIR;
    return static_cast<int>(moveType) <= sourceTargetType;
}

int TargetSearch::AgentGridDistance(const AIRegisters& a, const AIRegisters& b)
{
    // Passes 0 for both sizes, so unlike EdgeDistance the result doesn't depend on how big the
    // units are.
    return AIMath::GridDistance(a.posX - b.posX, a.posY - b.posY, 0, 0);
}

int TargetSearch::EdgeDistance(const AIRegisters& a, const AIRegisters& b)
{
    return AIMath::GridDistance(a.posX - b.posX, a.posY - b.posY, a.data->size, b.data->size);
}

// The tests run in order, and some return early, so moving one changes the result. The last one
// compares strictly: at tick 100 with a full attack of 20 ticks, a target with killFrame 120 is
// refused and one with 121 is accepted.
bool TargetSearch::KDTreeIsValidNode(AIRegisters* sourceAgent, AIRegisters* targetAgent) const
{
    const AIRegisters& source = *sourceAgent;
    const AIRegisters& target = *targetAgent;
    if (target.slot == source.slot || !target.active || !target.ready || target.untargettable)
        return false;
    if (source.objective >= 1 && target.objective >= 1)
        return false;
    if (IsHidden(source, target) || !CanTarget(source, target))
        return false;
    // A unit with several targets skips those it already has, so that each search yields a new
    // one.
    if (source.data->targetCount != 1 && source.multiTargetIDs.Contains(target.agentIndex))
        return false;
    // Returning here exempts the king tower from the lane and killFrame tests below.
    if (target.objective == KING_TOWER_OBJECTIVE)
        return true;

    const bool walks = source.data->GetMoveType() == MovementTypes::GROUND;
    // For a ground unit, such a target counts only if it can be hit from where the unit stands:
    // never for melee, otherwise when the edge distance is below the range. This answer is final
    // and skips the killFrame test.
    if (walks && !AIWorld::InLane(target.posX) && IsAcrossRiver(source.posY, target.posY))
        return source.attackType != AIRegisters::MELEE &&
               EdgeDistance(source, target) < AIMath::RangeToGrid(source.data->range);

    // A target that will be dead before the attack lands isn't worth it.
    return target.killFrame <= 0 || match.TotalTicks() + source.GetFullAttackTicks(match, target) < target.killFrame;
}

AIRegisters* TargetSearch::GetClosestTargetAndDistance(AIRegisters& unit)
{
    auto& enemies = unit.slot == 1 ? playersTree : opponentsTree;
    const int sight = unit.GetRadius() + AIMath::RangeToGrid(unit.data->sight + 10);
    AIRegisters* closest = enemies.FindClosest(&unit, sight, *this).value_or(nullptr);
    // If nothing is found, closestID keeps its earlier value; only the returned null tells the
    // caller.
    if (closest)
        unit.closestID = closest->agentIndex;
    return closest;
}

AIRegisters* TargetSearch::GetClosestObjectiveAndDistance(const AIRegisters& unit, int& distance) const
{
    // Slots must be 0 or 1, as `1 - unit.slot` picks the enemy's list. `sides` is indexed by
    // objective minus 1, and the lanes are mirrored: in the half with low posX, a unit of slot 0
    // has own = 0 and one of slot 1 has own = 1.
    AIRegisters* king = nullptr;
    AIRegisters* sides[2] = {};
    for (int place : match.state.towers[1 - unit.slot]) {
        AIRegisters& tower = match.state.agents.At(place).registers;
        if (tower.objective == 1 || tower.objective == 2)
            sides[tower.objective - 1] = &tower;
        else
            king = &tower;
    }

    // First the tower of the unit's own lane, then the king tower. A unit near the middle, between the river and the
    // enemy's side towers, takes the other side tower before the king tower.
    const int own = (unit.slot == 1) == (unit.posX <= AIWorld::SIM_HALF_WIDTH) ? 1 : 0;
    const bool isNearBoth = AIWorld::BeforeEnemyTowers(unit.slot, unit.posX, unit.posY) &&
                            !AIWorld::InDefensiveEnd(unit.slot, unit.posX, unit.posY) &&
                            std::abs(unit.posX - AIWorld::SIM_HALF_WIDTH) < 2000;
    const auto stands = [](const AIRegisters* tower) { return tower && tower->active; };
    AIRegisters* chosen = stands(sides[own])                     ? sides[own]
                          : isNearBoth && stands(sides[1 - own]) ? sides[1 - own]
                                                                 : king;
    // The king tower is chosen above without a test, so it may be missing or inactive. The result
    // is then null with NO_DISTANCE, even if the side tower of the other lane stands.
    if (!stands(chosen))
        chosen = nullptr;
    distance = chosen ? AgentGridDistance(unit, *chosen) : AIRegisters::NO_DISTANCE;
    return chosen;
}

} // namespace Tzor::Simulation
