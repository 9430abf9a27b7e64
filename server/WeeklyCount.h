#pragma once
// How much has come together this week, which begins on Monday by UTC.

#include "engine/Clock.h"

#include <cstdint>

namespace Tzor::Server {

struct WeeklyCount
{
    int64_t week = 0; // since 1970
    int count = 0;

    int ThisWeek() const { return week == CurrentWeek() ? count : 0; }
    void Add(int amount) { *this = {CurrentWeek(), ThisWeek() + amount}; }

    static int64_t End() { return (CurrentWeek() + 1) * WEEK - OFFSET; } // of this week, in UTC seconds

    template <class F> static void Fields(F& f)
    {
        f("week", &WeeklyCount::week);
        f("count", &WeeklyCount::count);
    }

private:
    static constexpr int64_t WEEK = 7 * 86400;
    static constexpr int64_t OFFSET = 3 * 86400; // 1970 began on a Thursday

    static int64_t CurrentWeek() { return (static_cast<int64_t>(Engine::Clock::Instance().UtcTime()) + OFFSET) / WEEK; }
};

} // namespace Tzor::Server
