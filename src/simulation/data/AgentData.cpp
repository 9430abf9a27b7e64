#include "simulation/data/AgentData.h"

#include "simulation/maths/AIMath.h"

namespace Tzor::Simulation {

namespace {

// An attack lasts a whole number of tenths of a second. If that number is odd, the first half is longer than the
// second.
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
