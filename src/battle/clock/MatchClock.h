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
    // Half of what an answer of the server takes is added to its time, up to so many ms.
    double maxLatencyMs = 0;

    // Since the match began at this time of the server, in ms since 1970. While that isn't known (0) the match begins
    // with the first call; the time leaps when the server tells another one.
    double Seconds(const Tzor::Client::ServerClock& server, double startTimestamp);

private:
    std::optional<double> start; // by Engine::Clock::RealTime()
    double knownStart = 0;       // the server's, as it was told last
    int timesSet = 0;            // ServerClock::TimesSet() at that moment
    double lastCall = 0;
};

} // namespace Krel
