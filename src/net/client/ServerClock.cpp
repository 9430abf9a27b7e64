/*
 * Keeps a lower and an upper bound for how far the server's clock is ahead of this device's
 * running time; each answer tightens the bounds or, if it contradicts them, replaces them, and
 * readings add the lower bound.
 */
#include "net/client/ServerClock.h"

#include "engine/time/Clock.h"

#include <algorithm>

namespace Tzor::Client {

void ServerClock::Synchronise(double serverMs, double sentAt)
{
    if (serverMs <= 0) // an answer without a time
        return;
    const double from = serverMs - Engine::Clock::Instance().RealTime() * 1000;
    const double to = serverMs + 1 - sentAt * 1000; // the server leaves out fractions of a millisecond
    // Bounds of 100 to 180 and an answer that gives 120 to 300 overlap, so 120 to 180 remains.
    const bool agrees = from <= latest && to >= earliest;
    earliest = agrees ? std::max(earliest, from) : from;
    latest = agrees ? std::min(latest, to) : to;
    timesSet += !agrees;
}

double ServerClock::GetUTCTimeMilliseconds() const
{
    return Engine::Clock::Instance().RealTime() * 1000 + earliest;
}

std::tm ServerClock::GetLocalTimeByUTCTimestamp(int64_t seconds)
{
    const auto time = static_cast<std::time_t>(seconds);
    std::tm calendar{};
    localtime_r(&time, &calendar);
    return calendar;
}

} // namespace Tzor::Client
