#include "simulation/AgentData.h"

#include "simulation/FInt.h"

namespace Tzor::Simulation {

namespace {

// Attack cycles are even numbers of tenths of a second; an odd one makes one half longer than the other.
int HalfAttackTicks(int hitSpeed, int correction)
{
    if (hitSpeed % 200 != 0)
        hitSpeed += correction;
    return (FInt(hitSpeed) / FInt(33) / FInt(2)).IntValue();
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
