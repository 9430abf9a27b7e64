#pragma once
// The records of the signed-in player. The next reply of the server replaces them, so keep no pointer.

#include "model/player/User.h"
#include "model/player/UserStat.h"

namespace Krel::LocalPlayer {

// Before the login, Stat and User return empty records.
const Tzor::Client::Model::UserStat& Stat();
const Tzor::Client::Model::User& User();
double ServerTime(); // seconds since 1970; until the server has first answered, seconds since start-up

bool IsToday(double time); // whether `time` is on the present UTC day of the server's clock

} // namespace Krel::LocalPlayer
