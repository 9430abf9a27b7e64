#pragma once
// The time by which the server's expiry times go: the latest time that a reply brought, advanced by this device's
// steady clock. Never goes back.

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
