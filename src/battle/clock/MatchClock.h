#pragma once
// How long a match has been running, by this device's steady clock. It never goes back and never leaps, whatever
// becomes of the clocks of this device and of the server: better knowledge of the server's time only makes it run up to
// a tenth faster or slower. Lives with its battle. Main thread only.

#include <optional>

namespace Tzor::Client {
class ServerClock;
}

namespace Krel {

class MatchClock
{
public:
    // Half of the time that the server took to answer is added to its time, up to this many ms.
    double maxLatencyMs = 0;

    // The time since the match began, which was at this time of the server, in ms since 1970. While that is 0 (not
    // known), the match begins with the first call; once the server tells it, the time leaps.
    double Seconds(const Tzor::Client::ServerClock& server, double startTimestamp);

private:
    std::optional<double> start; // by Engine::Clock::RealTime()
    double knownStart = 0;       // the start as the server last told it
    int timesSet = 0;            // ServerClock::TimesSet() at that moment
    double lastCall = 0;
};

} // namespace Krel
