#pragma once
// The server's time, as far as this device knows it. The server writes each answer after the request was sent and
// before the answer arrives, so every answer narrows down the server's time. A slow answer adds nothing. An answer that
// contradicts the earlier ones means that a clock was set, and replaces them.
//
// So this time can jump. Whatever mustn't jump follows Engine::Clock::RealTime(), as the battle's MatchClock does. Main
// thread only.

#include <cstdint>
#include <ctime>

namespace Tzor::Client {

class ServerClock
{
public:
    // Takes over the time in an answer, in ms since 1970. `sentAt` is the Clock::RealTime() at which the request was
    // sent.
    void Synchronise(double serverMs, double sentAt);

    // The time since 1970, or since start-up before the first answer. Never ahead of the server: what has expired here
    // has expired there.
    double GetUTCTimeMilliseconds() const;
    double GetUTCTime() const { return GetUTCTimeMilliseconds() / 1000; }

    // How far this time may be behind the server's: at most the round trip of the quickest answer, and 1 ms.
    double LatencyMs() const { return latest - earliest; }

    int TimesSet() const { return timesSet; } // how many answers have reset this time, including the first one

    // The date and time in the device's time zone.
    static std::tm GetLocalTimeByUTCTimestamp(int64_t seconds);

private:
    // How far the server's clock is ahead of this device's time since start-up, at least and at most, in ms.
    double earliest = 0;
    double latest = 0;
    int timesSet = 0;
};

} // namespace Tzor::Client
