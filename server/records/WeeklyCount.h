#pragma once
// How much has come together this week.

#include "server/Calendar.h"

namespace Tzor::Server {

struct WeeklyCount
{
    int64_t week = 0; // since 1970
    int count = 0;

    int ThisWeek() const { return week == CurrentWeek() ? count : 0; }
    void Add(int amount) { *this = {CurrentWeek(), ThisWeek() + amount}; }

    template <class F> static void Fields(F& f)
    {
        f("week", &WeeklyCount::week);
        f("count", &WeeklyCount::count);
    }
};

} // namespace Tzor::Server
