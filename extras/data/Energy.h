#pragma once
// For our other games, where each battle costs a point of energy that comes back with time.

#include "model/player/UserStat.h"

namespace Tzor::Client::Model {

// `now` is the server's time in UTC seconds.
EnergyInfo GetPvpEnergy(const UserStat& stat);
EnergyInfo GetPveEnergy(const UserStat& stat);
int GetFreeEnergyAvailable(const EnergyInfo& energy, double now); // without EnergyInfo::extra
int GetEnergyLeft(const EnergyInfo& energy, double now);
double GetTimeForNextEnergyPoint(const EnergyInfo& energy, double now); // seconds; 0 when full

} // namespace Tzor::Client::Model
