#pragma once
// Runs actions after a delay, on a thread of its own. An action that touches anything of the main thread needs a
// DelayedCall instead, which runs it there.
//
//     timeout = EasyTimer::SetTimeout([] { ... }, 40'000);
//     ...
//     timeout.Dispose();
//
// Time is Engine::Clock's, so that tests needn't wait. All actions share one thread: a slow one holds up the others.

#include <functional>
#include <memory>

namespace Tzor::Client {

class EasyTimer
{
    struct Entry;

public:
    // Dropping a handle leaves its timer running. Copies stand for the same timer.
    class Handle
    {
    public:
        // The action won't start any more. If it is running already, it goes on.
        void Dispose();

    private:
        friend class EasyTimer;
        std::weak_ptr<Entry> entry;
    };

    static Handle SetTimeout(std::function<void()> action, int delayInMilliseconds);
    // Repeats the action until the timer is disposed of. On the main thread, use a Routine instead.
    static Handle SetInterval(std::function<void()> action, int delayInMilliseconds);

private:
    class Scheduler;
    static Handle Start(std::function<void()> action, int delayInMilliseconds, bool repeats);
};

} // namespace Tzor::Client
