#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"
#include "simulation/maths/FIntVector2.h"

#include <algorithm>
#include <cstdlib>

namespace Tzor::Simulation {
namespace {

using enum GameplayCommon::MovementTypes;
using GameplayCommon::MovementTypes;

constexpr int BOTH_TEAMS = 2; // the targetFriendly of a spell that also acts on its own side

MovementTypes MoveType(const AIRegisters& agent)
{
    return agent.data->GetMoveType();
}

FInt Weight(const AIRegisters& agent)
{
    return FPoint::Abs(agent.data->weight);
}

bool IsInAct(const AIRegisters& agent)
{
    return agent.programIndex == AIAgent::ACT;
}

bool TakesPart(const AIRegisters& agent)
{
    const int notTargettable = agent.data->notTargettable;
    return agent.active && agent.interactable && notTargettable != 1 && (notTargettable != 2 || IsInAct(agent));
}

// A spell passes over its own side, and over what it can't hit.
bool PassesOver(const AIRegisters& spell, const AIRegisters& other)
{
    return MoveType(spell) == SPELL && ((spell.slot == other.slot && spell.data->targetFriendly != BOTH_TEAMS) ||
                                        spell.data->targetType < other.data->moveType);
}

// A quick test, since most agents that the search finds are much too far apart. Two agents touch at 250 times the sum
// of their sizes.
bool AreClose(const AIRegisters& a, const AIRegisters& b)
{
    const int64_t reach = (a.data->size + b.data->size) * 300 + 200;
    const int64_t dx = a.posX - b.posX;
    const int64_t dy = a.posY - b.posY;
    return dx * dx + dy * dy < reach * reach;
}

// Whether the two agents push each other at all.
bool Collide(const AIRegisters& unit, const AIRegisters& other)
{
    // Rows are for the unit whose turn it is, columns for the other one: building, ground, air, spell.
    constexpr bool TYPES[4][4] = {{false, true, false, false}, // spell and building: see TouchBuilding
                                  {true, true, false, true},
                                  {false, false, true, true},
                                  {false, true, true, false}};
    const auto type = static_cast<unsigned>(unit.data->moveType);
    const auto otherType = static_cast<unsigned>(other.data->moveType);
    return type < 4 && otherType < 4 && TYPES[type][otherType] && !PassesOver(unit, other) &&
           !PassesOver(other, unit) && unit.immuneCount <= 0 && other.immuneCount <= 0;
}

// Two agents overlap if they are closer than 250 times this size. Light units may stand close to large ones.
int SeparationSize(const AIRegisters& a, const AIRegisters& b)
{
    const int sizeA = a.data->size;
    const int sizeB = b.data->size;
    if (MoveType(b) == BUILDING && a.slot == b.slot)
        return sizeB;
    if (a.data->IsTroop() && b.data->weight == 1 && sizeA >= 3)
        return sizeA;
    if (a.data->IsTroop() && a.data->weight == 1 && sizeB >= 3)
        return sizeB;
    return sizeA + sizeB;
}

// The agent whose turn it is, as it stood when the turn began.
struct Mover
{
    explicit Mover(AIRegisters& unit)
        : unit(unit), start(unit.GetPosition()), step(unit.moveX, unit.moveY), stepLength(step.Length()),
          direction(stepLength == FInt::ZeroF ? step : step / stepLength), isMoving(unit.moveX != 0 || unit.moveY != 0)
    {
    }

    AIRegisters& unit;
    IntVector2 start;
    FIntVector2 step;
    FInt stepLength;
    FIntVector2 direction;
    bool isMoving;
};

// The direction and the strength of the push: along the line between the two, but units that meet head-on pass each
// other sideways.
FIntVector2 GetPush(const Mover& mover, const AIRegisters& other, FIntVector2 normal)
{
    constexpr FInt HEAD_ON = FInt::Create(-3891, false); // cosine of about 162 degrees
    const AIRegisters& unit = mover.unit;
    const bool isFriend = unit.slot == other.slot;
    const FIntVector2 push = normal / 16;
    if (MoveType(other) == BUILDING
            ? !isFriend
            : isFriend && mover.isMoving && unit.data->canPush == 1 && !other.attacking && IsInAct(other))
        return push;

    const FIntVector2 direction = mover.isMoving ? mover.direction : FIntVector2(-other.moveX, -other.moveY);
    if (FIntVector2::Dot(normal, direction) > HEAD_ON)
        return push;
    const FInt side = direction.x * normal.y - direction.y * normal.x;
    return {side <= FInt::ZeroF ? push.x - push.y : push.x + push.y, push.y + push.x};
}

// Moves one of two overlapping agents by its share of the overlap, which grows with the weight of the other one. If the
// other one's weight is negative, it pulls instead of pushing, and a unit that is pulled may cross the river.
void Push(AIRegisters& pushed, const AIRegisters& other, FIntVector2 push, FInt overlap)
{
    const FInt weight = Weight(pushed);
    const FInt otherWeight = Weight(other);
    const FInt sign = FPoint::Sign(other.data->weight);
    FInt force = overlap;
    if (sign < FInt::ZeroF) {
        pushed.riverSkipCount = 5;
        force = AIMath::IntPercent(AIMath::Clamp(100 - weight, FInt(50), FInt(100)).IntValue(), overlap.IntValue());
    }
    const auto share = [&](FInt component) {
        const int step = (sign * FPoint::Abs(component) * force * otherWeight / (weight + otherWeight)).IntValue();
        return component < FInt::ZeroF ? -step : step;
    };
    pushed.posX += share(push.x);
    pushed.posY += share(push.y);
}

void Separate(Mover& mover, AIRegisters& other)
{
    AIRegisters& unit = mover.unit;
    const IntVector2 delta = unit.GetPosition() - other.GetPosition();
    const int reach = SeparationSize(unit, other) * 500;
    if (delta == IntVector2{} || std::abs(delta.x) > reach || std::abs(delta.y) > reach)
        return;
    const FIntVector2 between(delta.x, delta.y);
    const FInt distanceSq = between.LengthSquared();
    const FInt excess = distanceSq - FInt(reach) * reach / 4;
    if (excess >= FInt::ZeroF)
        return;

    const FInt overlap = FPoint::Sqrt2(-excess);
    const FIntVector2 push = GetPush(mover, other, between / FPoint::Sqrt2(distanceSq));
    if (unit.data->IsTroop() && unit.data->stationary == 0) {
        Push(unit, other, push, overlap);
        other.overlapIDs.Add(unit.agentIndex);
    }
    if (other.data->IsTroop() && other.data->stationary == 0) {
        Push(other, unit, FIntVector2() - push, overlap);
        unit.overlapIDs.Add(other.agentIndex);
    }
    if (unit.GetRadius() <= 1)
        unit.newTargetFlag = true;
}

// A spell that moves over a building of the other side doesn't push the building, but adds it to overlapIDs.
void TouchBuilding(AIRegisters& spell, const AIRegisters& building)
{
    if (spell.data->moveDamage == 1 && spell.slot != building.slot && !spell.overlapIDs.Contains(building.agentIndex) &&
        TargetSearch::EdgeDistance(spell, building) <= 0)
        spell.overlapIDs.Add(building.agentIndex);
}

void CheckRiverOverlap(AIRegisters& unit)
{
    if (MoveType(unit) != GROUND || unit.data->canJumpRiver != 0)
        return;
    const IntVector2 away = AIWorld::GetRiverAvoidVector(unit.posX, unit.posY, unit.data->size * 500);
    unit.posX += away.x;
    unit.posY += away.y;
}

// Other agents may turn a unit aside or push it farther, but they never shorten its step.
void KeepStepLength(const Mover& mover)
{
    AIRegisters& unit = mover.unit;
    if (mover.stepLength == FInt::ZeroF || unit.GetPosition() == mover.start)
        return;
    const IntVector2 before = mover.start - IntVector2{unit.moveX, unit.moveY};
    const IntVector2 way = unit.GetPosition() - before;
    FIntVector2 step(way.x, way.y);
    if (step.Length() > mover.stepLength)
        return;
    step.Normalize();
    step = step * mover.stepLength;
    unit.posX = before.x + step.x.IntValue();
    unit.posY = before.y + step.y.IntValue();
}

} // namespace

void TargetSearch::CheckForOverlaps(std::span<AIAgent* const> buffer)
{
    int largest = 0;
    for (AIAgent* agent : buffer) {
        agent->registers.overlapIDs.Clear();
        if (agent->registers.objective <= 0)
            largest = std::max(largest, agent->registers.data->size);
    }

    for (AIAgent* agent : buffer) {
        AIRegisters& unit = agent->registers;
        const bool hasTurn = ((match.TotalTicks() ^ unit.agentIndex) & 1) != 0;
        if (!hasTurn || !TakesPart(unit) || unit.data->agentType == AgentData::SPECIAL)
            continue;
        unit.overlapX = 0;
        unit.overlapY = 0;
        if (!IsInAct(unit))
            continue;

        Mover mover(unit);
        for (AIRegisters* other : allTree.FindRange(&unit, largest * 1000, *this)) {
            if (!AreClose(unit, *other) || !TakesPart(*other) || unit.data->size == 0 || other->data->size == 0)
                continue;
            if (MoveType(unit) == SPELL && MoveType(*other) == BUILDING)
                TouchBuilding(unit, *other);
            else if (Collide(unit, *other) && Weight(unit) <= Weight(*other))
                Separate(mover, *other);
        }

        if (unit.riverSkipCount > 0 || unit.knockbackCount > 0)
            unit.riverSkipCount = std::max(unit.riverSkipCount - 1, 0);
        else
            CheckRiverOverlap(unit);
        AIWorld::ClampInBounds(unit.posX, unit.posY);
        KeepStepLength(mover);
        unit.overlapX = unit.posX - mover.start.x;
        unit.overlapY = unit.posY - mover.start.y;
    }
}

} // namespace Tzor::Simulation
