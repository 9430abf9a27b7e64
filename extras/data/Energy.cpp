/*
 * Derives energy from the time at which it will be full again, so nothing has to be updated while
 * it recovers. The caller supplies the current time, in seconds on the same clock as the recovery
 * time.
 */
#include "extras/data/Energy.h"

#include "extras/foundation/HouseConstants.h"

#include <cmath>

namespace Tzor::Client::Model {

// The seconds in which one point of energy comes back; 0 or less if energy never runs out.
static double RecoverSeconds()
{
    return Gamedata::HouseConstants().GetEnergyRecoverMinutes() * 60;
}

EnergyInfo GetPvpEnergy(const UserStat& stat)
{
    return {stat.pvpEnergyRecoveryTime, stat.pvpEnergyMax, 0};
}

EnergyInfo GetPveEnergy(const UserStat& stat)
{
    return {stat.pveEnergyRecoveryTime, stat.pveEnergyMax, stat.pveExtraEnergy};
}

int GetFreeEnergyAvailable(const EnergyInfo& energy, double now)
{
    const double left = energy.recoveryTime - now;
    const double period = RecoverSeconds();
    if (left <= 0 || period <= 0)
        return energy.maximum;
    // With a maximum of 10, 700 seconds left and 300 per point, 7.67 gives 7 whole points. The
    // lower bound keeps the value within an int.
    return static_cast<int>(std::floor(std::max(energy.maximum - left / period, -1e9)));
}

int GetEnergyLeft(const EnergyInfo& energy, double now)
{
    return GetFreeEnergyAvailable(energy, now) + energy.extra;
}

double GetTimeForNextEnergyPoint(const EnergyInfo& energy, double now)
{
    const double period = RecoverSeconds();
    // In that example the remainder, 100 seconds, is the wait. Extra energy counts towards the
    // maximum, so enough of it gives 0.
    return period <= 0 || GetEnergyLeft(energy, now) >= energy.maximum ? 0
                                                                       : std::fmod(energy.recoveryTime - now, period);
}

} // namespace Tzor::Client::Model
