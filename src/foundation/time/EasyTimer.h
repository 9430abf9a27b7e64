#pragma once
// Runs actions after a delay, on a thread of its own. For one that touches anything of the main thread there is
// Deadline, which hands it on.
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
        // The action won't start any more; one that is under way goes on.
        void Dispose();

    private:
        friend class EasyTimer;
        std::weak_ptr<Entry> entry;
    };

    static Handle SetTimeout(std::function<void()> action, int delayInMilliseconds);
    // Again and again, until it is disposed of. Routines do that on the main thread; this is for work beside it.
    static Handle SetInterval(std::function<void()> action, int delayInMilliseconds);

private:
    class Scheduler;
    static Handle Start(std::function<void()> action, int delayInMilliseconds, bool repeats);
};

} // namespace Tzor::Client
