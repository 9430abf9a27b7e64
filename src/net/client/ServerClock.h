#pragma once
// The time by which the server's expiry times go. An answer was written after its request had been sent and before the
// answer was read, so each one narrows down what the server's clock shows. One that comes late changes nothing; one
// that contradicts those before it shows that a clock was set, forwards or back, and counts from then on.
//
// So this time can jump. What mustn't, such as a battle, converts the moment at which it began once, and goes on by
// Engine::Clock::RealTime(). Main thread only.

#include <cstdint>
#include <ctime>

namespace Tzor::Client {

class ServerClock
{
public:
    // The answer to a request that was sent at this Clock::RealTime() holds this time, in ms since 1970.
    void Synchronise(double serverMs, double sentAt);

    // Since 1970; since start-up before the first answer. Never ahead of the server: what has expired here has expired
    // there.
    double GetUTCTimeMilliseconds() const;
    double GetUTCTime() const { return GetUTCTimeMilliseconds() / 1000; }

    // How far behind the server it may be: what the quickest answer took there and back.
    double LatencyMs() const { return latest - earliest; }

    int TimesSet() const { return timesSet; } // how often answers have shown that a clock was set

    // The calendar of the device's time zone.
    static std::tm GetLocalTimeByUTCTimestamp(int64_t seconds);

private:
    // How far the server's clock is ahead of this device's time since start-up, at least and at most, in ms.
    double earliest = 0;
    double latest = 0;
    int timesSet = 0;
};

} // namespace Tzor::Client
