#pragma once
// The records of the signed-in player. The next reply of the server replaces them, so keep no pointer.

#include "model/player/User.h"
#include "model/player/UserStat.h"

namespace Krel::LocalPlayer {

// Before the login all of these are empty, or 0.
const Tzor::Client::Model::UserStat& Stat();
const Tzor::Client::Model::User& User();
double ServerTime(); // the present time in seconds since 1970

bool IsToday(double time); // whether `time` is on the present UTC day of the server's clock

} // namespace Krel::LocalPlayer
