#include "simulation/match/AIWorld.h"
#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"
#include "simulation/maths/FIntVector2.h"
#include "simulation/programs/Instructions.h"

#include <algorithm>
#include <cstdlib>

namespace Tzor::Simulation {

namespace {

using GameplayCommon::MovementTypes;

int ChooseGridSpeed(const AIRegisters& unit)
{
    if (unit.stealth == 1)
        return unit.data->stealthGridSpeed;
    return unit.charge == 1 ? unit.data->chargeGridSpeed : unit.data->gridSpeed;
}

int Scale(FInt step, int percent)
{
    return (step * percent / 100).IntValue();
}

// The next point on the way. Ground units that head for a tower walk along the lanes: their next point is a little
// ahead, and halfway to the destination's x.
IntVector2 LaneWaypoint(const AIRegisters& unit, IntVector2 destination, int objective)
{
    if (unit.data->GetMoveType() != MovementTypes::GROUND || objective < 1 ||
        !AIWorld::BeforeEnemyTowers(unit.slot, unit.posX, unit.posY))
        return destination;
    if (objective == KING_TOWER_OBJECTIVE)
        destination.x = AIWorld::GetClosestCenterLaneXOffset(unit.posX);
    const IntVector2 waypoint = {unit.posX + (destination.x - unit.posX) / 2,
                                 unit.posY + (unit.slot == 0 ? 2000 : -2000)};
    return waypoint.y > 0 || waypoint.x > 0 ? waypoint : destination;
}

// Units that can jump cross the river straight, at the speed that they had when they jumped.
void JumpRiver(Match& match, AIRegisters& unit)
{
    if (unit.data->canJumpRiver < 1 || unit.data->GetMoveType() != MovementTypes::GROUND)
        return;
    if (AIWorld::OnRiver(unit.posX + unit.moveX, unit.posY + unit.moveY)) {
        if (unit.riverJumpY == 0) {
            unit.SendEvent(match, AIEventTypes::JUMP_START);
            const FInt speed(unit.currentGridSpeed);
            unit.riverJumpY = Scale(unit.moveY < 0 ? -speed : speed, unit.GetProgramSpeed(match));
        }
        unit.moveX = 0;
        unit.moveY = unit.riverJumpY;
    } else if (unit.riverJumpY != 0) {
        unit.SendEvent(match, AIEventTypes::JUMP_END);
        unit.riverJumpY = 0;
    }
}

// Changes a step that would lead a ground unit into the river, unless the unit can jump: it walks along the bank to the
// bridge on its way, and straight on if it is on a bridge.
void TakeBridge(AIRegisters& unit, IntVector2 destination)
{
    if (unit.data->canJumpRiver >= 1 || unit.data->GetMoveType() != MovementTypes::GROUND ||
        !AIWorld::OnRiver(unit.posX + unit.moveX, unit.posY + unit.moveY))
        return;
    const int pace = FIntVector2(unit.moveX, unit.moveY).Length().IntValue();
    const int bridge = AIWorld::GetClosestCenterLaneXOffset((unit.posX + destination.x) / 2);
    const bool isThere = AIWorld::InLane(unit.posX);
    unit.moveX = isThere ? 0 : bridge < unit.posX ? -pace : pace;
    unit.moveY = !isThere ? 0 : destination.y < AIWorld::SIM_HALF_HEIGHT ? -pace : pace;
}

} // namespace

void AICommand_GetMove(Match& match, AIRegisters& unit, int)
{
    unit.SendEvent(match, AIEventTypes::MOVE);
    unit.moveX = unit.moveY = 0;
    const AIRegisters* target = match.GetAgentRegFromID(unit.targetID);
    if (!target || !match.GetAgentFromID(unit.agentIndex))
        return;

    const bool hasFixedPoint = unit.staticTargetX != 0 && unit.staticTargetY != 0;
    const IntVector2 destination = hasFixedPoint ? IntVector2{unit.staticTargetX, unit.staticTargetY}
                                                 : LaneWaypoint(unit, target->GetPosition(), target->objective);
    const int dx = destination.x - unit.posX, dy = destination.y - unit.posY;
    if (std::abs(dx) <= 1 && std::abs(dy) <= 1) {
        unit.result = 0;
        return;
    }

    FInt length = FIntVector2(dx, dy).Length();
    if (length == FInt::ZeroF)
        length = FInt::Create(1, false);
    unit.currentGridSpeed = ChooseGridSpeed(unit);
    const int percent = unit.GetProgramSpeed(match) + (unit.tailwindCount >= 1 ? match.boost : 0);
    unit.moveX = Scale(FInt(dx) * unit.currentGridSpeed / length, percent);
    unit.moveY = Scale(FInt(dy) * unit.currentGridSpeed / length, percent);
    JumpRiver(match, unit);
    if (hasFixedPoint || target->objective == 0) // not needed on the way to a tower: the lane leads over a bridge
        TakeBridge(unit, destination);
}

void AICommand_GetMoveStraight(Match& match, AIRegisters& unit, int)
{
    unit.SendEvent(match, AIEventTypes::MOVE);
    unit.currentGridSpeed = ChooseGridSpeed(unit);
    unit.moveX = 0;
    unit.moveY = unit.slot == 1 ? -unit.currentGridSpeed : unit.currentGridSpeed;
}

void AICommand_AddMove(Match& match, AIRegisters& unit, int)
{
    if (!match.GetAgentFromID(unit.agentIndex)) {
        unit.result = 1;
        return;
    }
    unit.posX += unit.moveX;
    unit.posY += unit.moveY;
}

// The result is 1 for a unit outside the arena, whatever the name says; programs rely on it.
void AICommand_InWorld(Match&, AIRegisters& unit, int)
{
    unit.result = unit.posX < 0 || unit.posX > AIWorld::SIM_WIDTH || unit.posY < 0 || unit.posY > AIWorld::SIM_HEIGHT;
}

void AICommand_SetStaticPositionAsOrigin(Match&, AIRegisters& unit, int)
{
    unit.staticTargetX = unit.spawnX;
    unit.staticTargetY = unit.spawnY;
}

void AICommand_SetStaticPositionAsTarget(Match& match, AIRegisters& unit, int)
{
    if (const AIRegisters* target = match.GetAgentRegFromID(unit.targetID)) {
        unit.staticTargetX = target->posX;
        unit.staticTargetY = target->posY;
    } else {
        unit.AddInterrupt(1);
        unit.ApplyKill(match, false);
    }
}

void AICommand_GetDistanceToStatic(Match&, AIRegisters& unit, int)
{
    unit.result = AIMath::GridDistance(unit.posX, unit.posY, 0, unit.staticTargetX, unit.staticTargetY, 0);
}

// Moves the fixed point (staticTarget) to the range `i` from the unit's spawn point, in the direction from the unit's
// parent to the old fixed point.
void AICommand_MaxDistancetStaticPosition(Match& match, AIRegisters& unit, int i)
{
    const AIRegisters* parent = match.GetAgentRegFromID(unit.linkedParentAgentID);
    if (!parent)
        return;
    const IntVector2 way = IntVector2{unit.staticTargetX, unit.staticTargetY} - parent->GetPosition();
    const IntVector2 point = IntVector2{unit.spawnX, unit.spawnY} + AIMath::WithLength(way, AIMath::RangeToGrid(i));
    unit.staticTargetX = point.x;
    unit.staticTargetY = point.y;
}

} // namespace Tzor::Simulation
