#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"
#include "simulation/programs/Instructions.h"

namespace Tzor::Simulation {

namespace {

using GameplayCommon::MovementTypes;

void SetTarget(AIRegisters& unit, int targetID, int distance)
{
    unit.targetID = targetID;
    unit.targetDistance = distance;
}

// A unit keeps a target only while the target is in range and can be hit.
bool KeepTarget(Match& match, AIRegisters& unit, int candidateID)
{
    const AIRegisters* candidate = match.GetAgentRegFromID(candidateID);
    const int range = AIMath::RangeToGrid(unit.data->range);
    if (!candidate || !candidate->active || !candidate->ready || candidate->registeredHealth < 1 ||
        candidate->stealth == 1 || !TargetSearch::CanTarget(unit, *candidate) || unit.targetDistance > range)
        return false;
    const int distance = TargetSearch::EdgeDistance(unit, *candidate);
    if (distance > range)
        return false;
    SetTarget(unit, candidateID, distance);
    return true;
}

// Whether the unit puts off its attack: the unit before it in the horde has attacked in this tick, or both have the
// same target, which will die from hits that are on their way.
bool WaitsForHorde(Match& match, const AIRegisters& unit)
{
    if (unit.data->scanPreviousHordeAgentAttack != 1)
        return false;
    const AIRegisters* previous = match.GetAgentRegFromID(unit.previousHordeAgentID);
    const AIRegisters* target = match.GetAgentRegFromID(unit.targetID);
    return previous && target &&
           (previous->attackFrame || (previous->targetID == unit.targetID && target->registeredHealth <= 0));
}

// Whether the striker is about to kill the unit's target, or to hit it with splash damage.
bool StrikesTargetOf(Match& match, const AIRegisters& striker, const AIRegisters& unit)
{
    const AIDamageOrder* order = match.FindDamageOrder(striker.agentIndex, 0);
    const AIRegisters* target = match.GetAgentRegFromID(unit.targetID);
    if (!order || !target)
        return false;
    if (striker.targetID == unit.targetID)
        return target->registeredHealth < 1;
    const AIConfig_Damage& damage = order->damageConfig;
    return AIMath::RangeToGrid(damage.sizeDiameter) >= AIMath::GridDistance(target->posX - damage.splashX,
                                                                            target->posY - damage.splashY,
                                                                            target->data->size, target->data->size);
}

} // namespace

void AICommand_Target(Match& match, AIRegisters& unit, int)
{
    unit.multiTargetIDs.Clear();
    const MovementTypes moveType = unit.data->GetMoveType();
    if (moveType == MovementTypes::SPELL ||
        (moveType == MovementTypes::BUILDING && unit.data->attackOriginOnSelf == 1)) {
        SetTarget(unit, unit.agentIndex, 0);
        return;
    }
    if (KeepTarget(match, unit, unit.lastTargetID)) {
        unit.result = 1;
        return;
    }
    if (KeepTarget(match, unit, unit.targetID))
        return;

    SetTarget(unit, 0, AIRegisters::NO_DISTANCE);
    if (const AIRegisters* closest = match.targets.GetClosestTargetAndDistance(unit))
        SetTarget(unit, closest->agentIndex, TargetSearch::EdgeDistance(unit, *closest));
    if (WaitsForHorde(match, unit)) {
        unit.Hold();
        return;
    }
    if (unit.targetID != 0 && unit.lastTargetID != 0 && unit.targetID != unit.lastTargetID)
        unit.SendEvent(match, AIEventTypes::ATTACK_COMPLETE);
}

void AICommand_HasTarget(Match& match, AIRegisters& unit, int)
{
    unit.result = match.IsValidAgentID(unit.targetID);
}

void AICommand_ClearTarget(Match&, AIRegisters& unit, int)
{
    unit.ClearTarget();
}

void AICommand_GetObjective(Match& match, AIRegisters& unit, int)
{
    int distance = AIRegisters::NO_DISTANCE;
    const AIRegisters* tower = match.targets.GetClosestObjectiveAndDistance(unit, distance);
    SetTarget(unit, tower ? tower->agentIndex : 0, distance);
    unit.result = 0;
}

void AICommand_IsInRange(Match& match, AIRegisters& unit, int i)
{
    unit.result = match.GetAgentFromID(unit.targetID) && AIMath::RangeToGrid(i) >= unit.targetDistance;
}

// Does nothing: the instruction only marks the programs of units that hit several targets.
void AICommand_Multitarget(Match&, AIRegisters&, int) {}

void AICommand_TargetLinkedParent(Match& match, AIRegisters& unit, int)
{
    unit.targetID = 0;
    if (const AIRegisters* parent = match.GetAgentRegFromID(unit.linkedParentAgentID)) {
        unit.targetID = parent->agentIndex;
        unit.staticTargetX = parent->posX;
        unit.staticTargetY = parent->posY;
    }
}

void AICommand_TargetLinkedTarget(Match& match, AIRegisters& unit, int)
{
    unit.targetID = 0;
    if (const AIRegisters* parent = match.GetAgentRegFromID(unit.linkedParentAgentID)) {
        unit.staticTargetX = parent->staticTargetX;
        unit.staticTargetY = parent->staticTargetY;
    } else {
        unit.AddInterrupt(1);
        unit.ApplyKill(match, false);
    }
}

// Sets the result to the percentage of linked agents that are alive.
void AICommand_GetLinkedAgents(Match& match, AIRegisters& unit, int)
{
    int living = 0;
    for (int linkedID : unit.linkedAgentIDs) {
        const AIRegisters* linked = match.GetAgentRegFromID(linkedID);
        living += linked && (linked->killFrame == 0 || linked->killFrame > match.TotalTicks());
    }
    unit.result = AIMath::IntDivide(living, unit.linkedAgentIDs.size());
}

void AICommand_WaitOnOtherUnit(Match& match, AIRegisters& unit, int)
{
    constexpr int LAYERS = 2; // how many of the units before this one are checked
    unit.result = 0;
    const AIRegisters* previous = match.GetAgentRegFromID(unit.previousHordeAgentID);
    for (int layer = 0; layer < LAYERS && previous; ++layer) {
        if (StrikesTargetOf(match, *previous, unit)) {
            unit.result = 1;
            return;
        }
        previous = match.GetAgentRegFromID(previous->previousHordeAgentID);
    }
}

} // namespace Tzor::Simulation
