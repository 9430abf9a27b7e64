#pragma once
// The server's time, and its one calendar of weeks, for offers, tournaments and guilds alike. A week begins on Monday
// at midnight by UTC, and weeks are numbered from the one in which 1970 began.

#include "engine/time/Clock.h"

#include <cstdint>

namespace Tzor::Server {

inline constexpr int64_t SECONDS_PER_WEEK = 7 * 86400;

inline int64_t UtcSeconds()
{
    return static_cast<int64_t>(Engine::Clock::Instance().UtcTime());
}

inline int64_t UtcMilliseconds()
{
    return static_cast<int64_t>(Engine::Clock::Instance().UtcTime() * 1000);
}

// In UTC seconds. The week before ends then.
constexpr int64_t StartOfWeek(int64_t week)
{
    return week * SECONDS_PER_WEEK - 3 * 86400; // 1970 began on a Thursday
}

inline int64_t CurrentWeek()
{
    return (UtcSeconds() - StartOfWeek(0)) / SECONDS_PER_WEEK;
}

inline int64_t EndOfThisWeek()
{
    return StartOfWeek(CurrentWeek() + 1);
}

} // namespace Tzor::Server
