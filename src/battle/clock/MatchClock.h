#pragma once
// How long a match has been running, by this device's steady clock. It never goes back or leaps when a clock of this
// device or of the server is set: corrections of the server's time only make it run up to a tenth faster or slower.
// Lives with its battle. Main thread only.

#include <optional>

namespace Tzor::Client {
class ServerClock;
}

namespace Krel {

class MatchClock
{
public:
    // Half of ServerClock::LatencyMs is added to the server's time, up to this many ms.
    double maxLatencyMs = 0;

    // The time since the match began. `startTimestamp` is the server's time of the start, in ms since 1970. While it is
    // 0 (not known), the match counts as begun at the first call; once it is known or changes, the time leaps.
    double Seconds(const Tzor::Client::ServerClock& server, double startTimestamp);

private:
    std::optional<double> start; // by Engine::Clock::RealTime()
    double knownStart = 0;       // the last startTimestamp
    int timesSet = 0;            // ServerClock::TimesSet() when knownStart was set
    double lastCall = 0;
};

} // namespace Krel
