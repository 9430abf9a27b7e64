#pragma once
// The time by which the server's expiry times go: the latest time that a reply brought, advanced by this device's
// steady clock. It lags behind the server's by the reply's way, and by the time that the device has slept since. So a
// reply that comes quicker moves it forward, and one that comes slower moves it back a little, though never behind a
// time that the server has named.

#include <cstdint>
#include <ctime>

namespace Tzor::Client {

class ServerClock
{
public:
    void Synchronise(double serverMs); // an older time than the known one is ignored

    double GetUTCTimeMilliseconds() const; // since 1970; since start-up before the first reply
    double GetUTCTime() const { return GetUTCTimeMilliseconds() / 1000; }

    // The calendar of the device's time zone.
    static std::tm GetLocalTimeByUTCTimestamp(int64_t seconds);

private:
    double serverTs = 0; // ms since 1970
    double deltaTs = 0;  // when it came, seconds since start-up
};

} // namespace Tzor::Client
