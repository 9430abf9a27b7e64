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

    // Runs the actions that are due, in the order of their times. The server calls it every few milliseconds.
    void Run();

    std::function<void()> afterwards; // called at the end of each Run that had something to do; may be empty

private:
    std::multimap<double, Action> actions;
};

} // namespace Tzor::Server
