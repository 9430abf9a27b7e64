#include "battle/clock/MatchClock.h"

#include "engine/time/Clock.h"
#include "net/client/ServerClock.h"

#include <gtest/gtest.h>

namespace {

constexpr double START = 1'500'000'000'000; // ms

TEST(MatchClock, RunsOnEvenlyWhateverAnswersSay)
{
    Engine::ManualClock device;
    Tzor::Client::ServerClock server;
    Krel::MatchClock match;
    match.maxLatencyMs = 1000;
    device.Advance(5);
    EXPECT_EQ(match.Seconds(server, 0), 0) << "begins by itself";
    device.Advance(2);
    EXPECT_NEAR(match.Seconds(server, 0), 2, 1e-6);

    // By the server's clock, the match began 1 s ago. The answer took 3 s; half of that is added, but at most 1 s.
    server.Synchronise(START + 1000, device.RealTime() - 3);
    EXPECT_NEAR(match.Seconds(server, START), 2, 1e-6);

    const auto runs = [&](double seconds, const char* why) {
        double last = match.Seconds(server, START);
        const double first = last;
        for (int frame = 0; frame < 100; ++frame) {
            device.Advance(0.01);
            const double now = match.Seconds(server, START);
            EXPECT_GE(now - last, 0.009 - 1e-6) << why;
            EXPECT_LE(now - last, 0.011 + 1e-6) << why;
            last = now;
        }
        EXPECT_NEAR(last - first, seconds, 1e-3) << why;
    };
    runs(1, "nothing new is known");
    server.Synchronise(START + 2050, device.RealTime()); // a quick answer: the match began 0.95 s later than it seemed
    runs(0.9, "slower until it agrees");
    server.Synchronise(START - 3'600'000, device.RealTime());
    runs(1, "the server's clock was set back by an hour");
    server.Synchronise(START + 7'200'000, device.RealTime());
    runs(1, "and ahead");
}

} // namespace
