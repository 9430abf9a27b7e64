#include "simulation/data/AgentData.h"

#include "simulation/maths/AIMath.h"

namespace Tzor::Simulation {

namespace {

// Attack cycles are even numbers of tenths of a second; an odd one makes one half longer than the other.
int HalfAttackTicks(int hitSpeed, int correction)
{
    if (hitSpeed % 200 != 0)
        hitSpeed += correction;
    return AIMath::MilisecondsToTicks(hitSpeed) / 2;
}

} // namespace

int AgentData::GetAttackStartWaitTicks() const
{
    return HalfAttackTicks(hitSpeed, 100);
}

int AgentData::GetAttackEndWaitTicks() const
{
    return HalfAttackTicks(hitSpeed, -100);
}

} // namespace Tzor::Simulation
