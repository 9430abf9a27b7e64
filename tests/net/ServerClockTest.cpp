/*
 * Checks how a clock that follows the server's time deals with slow answers and with changes of
 * that time. Pass moves the device's clock and the simulated server together, Ask plays one
 * request, and Error tells how far the result is off. No real time passes.
 */
#include "net/client/ServerClock.h"

#include "engine/time/Clock.h"

#include <gtest/gtest.h>

using Tzor::Client::ServerClock;

namespace {

constexpr double NOW = 1'500'000'000'000; // ms

struct ServerClockTest : testing::Test
{
    Engine::ManualClock device;
    ServerClock clock;
    double server = NOW; // the time on the server's clock, in ms

    void Pass(double ms)
    {
        device.Advance(ms / 1000);
        server += ms;
    }
    // The server writes its time after the way there, and the way back makes it old. After Ask(20,
    // 30) the clock is therefore 30 ms behind.
    void Ask(double wayThereMs, double wayBackMs)
    {
        const double sentAt = device.RealTime();
        Pass(wayThereMs);
        const double written = server;
        Pass(wayBackMs);
        clock.Synchronise(written, sentAt);
    }
    double Error() const { return clock.GetUTCTimeMilliseconds() - server; }
};

TEST_F(ServerClockTest, ALateAnswerChangesNothing)
{
    EXPECT_NEAR(clock.GetUTCTimeMilliseconds(), 0, 0.01) << "since start-up, before the first answer";
    Ask(300, 200);
    EXPECT_NEAR(Error(), -200, 0.01);
    Ask(20, 30);
    EXPECT_NEAR(Error(), -30, 0.01);
    EXPECT_NEAR(clock.LatencyMs(), 51, 0.01);
    for (const double late : {100.0, 2900.0, 20000.0}) {
        Ask(20, late);
        EXPECT_NEAR(Error(), -30, 0.01) << late;
        EXPECT_NEAR(clock.LatencyMs(), 51, 0.01) << late;
    }
    clock.Synchronise(0, device.RealTime()); // an answer without a time
    EXPECT_NEAR(Error(), -30, 0.01);
    EXPECT_EQ(clock.TimesSet(), 1) << "by the first answer";
}

TEST_F(ServerClockTest, FollowsAClockThatWasSet)
{
    Ask(20, 30);
    for (const double change : {-3'600'000.0, -400.0, 500.0, 86'400'000.0}) {
        const int before = clock.TimesSet();
        // Only the server's time jumps, so the next answer contradicts the device's clock and has
        // to be accepted.
        server += change;
        Ask(20, 30);
        EXPECT_NEAR(Error(), -30, 0.01) << change;
        EXPECT_EQ(clock.TimesSet(), before + 1) << change;
    }
}

} // namespace
