#pragma once
// Actions that the server runs later. It follows the program's clock, so that a test that has replaced the clock
// decides when they run.

#include <functional>
#include <map>

namespace Tzor::Server {

class Schedule
{
public:
    using Action = std::function<void()>;

    void After(double seconds, Action action);

    // Runs what is due, in the order of its times. The server calls it all the time.
    void Run();

    std::function<void()> afterwards; // called at the end of each Run that had something to do; may be empty

private:
    std::multimap<double, Action> actions;
};

} // namespace Tzor::Server
