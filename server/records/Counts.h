#pragma once
// Counts of a day or of a week. Each starts again from 0 when the next day or week begins.

#include "server/Calendar.h"

namespace Tzor::Server {

struct DailyCount
{
    int64_t day = 0;
    int count = 0;

    int Today() const { return day == CurrentDay() ? count : 0; }
    void Add(int amount = 1) { *this = {CurrentDay(), Today() + amount}; }

    template <class F> static void Fields(F& f)
    {
        f("day", &DailyCount::day);
        f("count", &DailyCount::count);
    }
};

struct WeeklyCount
{
    int64_t week = 0;
    int count = 0;

    int In(int64_t which) const { return week == which ? count : 0; }
    int ThisWeek() const { return In(CurrentWeek()); }
    void Add(int amount = 1) { *this = {CurrentWeek(), ThisWeek() + amount}; }

    template <class F> static void Fields(F& f)
    {
        f("week", &WeeklyCount::week);
        f("count", &WeeklyCount::count);
    }
};

} // namespace Tzor::Server
