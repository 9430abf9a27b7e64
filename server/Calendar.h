#pragma once
// The server's time, and its calendar of days, weeks and months for offers, quests, tournaments and guilds. All of them
// are by UTC and numbered from 1970. A week begins on Monday at midnight.

#include "engine/time/Clock.h"
#include "foundation/Constants.h"

#include <algorithm>
#include <chrono>
#include <cstdint>

namespace Tzor::Server {

using Krel::Constants::TimeConstants::SECONDS_IN_DAY;
using Krel::Constants::TimeConstants::SECONDS_IN_HOUR;
inline constexpr int64_t SECONDS_IN_WEEK = Krel::Constants::TimeConstants::DAYS_IN_WEEK * SECONDS_IN_DAY;

inline int64_t UtcSeconds()
{
    return static_cast<int64_t>(Engine::Clock::Instance().UtcTime());
}

inline int64_t UtcMilliseconds()
{
    return static_cast<int64_t>(Engine::Clock::Instance().UtcTime() * 1000);
}

// Limits a stored time to `interval` from now: the clock may have been wrong when it was stored.
inline int64_t AtMostAhead(int64_t time, int64_t interval)
{
    return std::min(time, UtcSeconds() + interval);
}

constexpr int64_t DayOf(int64_t utcSeconds)
{
    return utcSeconds / SECONDS_IN_DAY;
}

inline int64_t CurrentDay()
{
    return DayOf(UtcSeconds());
}

inline int64_t EndOfToday()
{
    return (CurrentDay() + 1) * SECONDS_IN_DAY;
}

// The moment at which a week begins, in UTC seconds.
constexpr int64_t StartOfWeek(int64_t week)
{
    return week * SECONDS_IN_WEEK - 3 * SECONDS_IN_DAY; // 1970 began on a Thursday
}

inline int64_t CurrentWeek()
{
    return (UtcSeconds() - StartOfWeek(0)) / SECONDS_IN_WEEK;
}

inline int64_t EndOfThisWeek()
{
    return StartOfWeek(CurrentWeek() + 1);
}

inline int MonthOf(int64_t utcSeconds)
{
    using namespace std::chrono;
    const year_month_day date(floor<days>(sys_seconds(seconds(utcSeconds))));
    return (static_cast<int>(date.year()) - 1970) * 12 + static_cast<int>(static_cast<unsigned>(date.month())) - 1;
}

} // namespace Tzor::Server
