/*
 * Measures match time as the steady clock minus an estimated start, and applies corrections by
 * moving that start.
 */
#include "battle/clock/MatchClock.h"

#include "engine/time/Clock.h"
#include "net/client/ServerClock.h"

#include <algorithm>
#include <utility>

namespace Krel {

namespace {

constexpr double MAX_CORRECTION = 0.1; // seconds by which the match's start may move in each second

} // namespace

double MatchClock::Seconds(const Tzor::Client::ServerClock& server, double startTimestamp)
{
    const double now = Engine::Clock::Instance().RealTime();
    const double passed = now - std::exchange(lastCall, now);
    if (!start)
        start = now;
    if (startTimestamp == 0)
        return now - *start;

    const double latencyMs = std::min(server.LatencyMs() / 2, maxLatencyMs);
    const double serverStart = now - (server.GetUTCTimeMilliseconds() + latencyMs - startTimestamp) / 1000;
    // A new timestamp replaces the start at once. Otherwise the start drifts towards the server's
    // estimate, by at most 0.05 s if 0.5 s have passed, and stays put once TimesSet differs from
    // its value at that replacement.
    if (startTimestamp != std::exchange(knownStart, startTimestamp)) {
        timesSet = server.TimesSet();
        start = serverStart;
    } else if (timesSet == server.TimesSet()) {
        *start += std::clamp(serverStart - *start, -MAX_CORRECTION * passed, MAX_CORRECTION * passed);
    }
    return now - *start;
}

} // namespace Krel
