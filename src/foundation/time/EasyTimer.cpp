/*
 * Runs timed actions on one background thread. SetTimeout and SetInterval put an entry into the
 * scheduler's map, which is sorted by due time; the thread waits for the first entry, takes it out
 * and runs it without holding the lock. Handles refer to entries weakly, so the schedule and a
 * running action are what keep a timer alive.
 */
#include "foundation/time/EasyTimer.h"

#include "engine/Log.h"
#include "engine/time/Clock.h"

#include <algorithm>
#include <condition_variable>
#include <exception>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

namespace Tzor::Client {

struct EasyTimer::Entry
{
    std::function<void()> action;
    double interval = 0;             // 0 fires once
    // The number keeps keys unique when two timers are due at the same time, and lets the older
    // one go first.
    std::pair<double, uint64_t> due; // key in the schedule: time, and order of creation
};

class EasyTimer::Scheduler
{
public:
    static Scheduler& Instance()
    {
        // Never destroyed, since timers may still be disposed of while the program ends. Only its thread is stopped.
        static auto* scheduler = new Scheduler;
        // Its destructor runs at the end of the program and joins the thread.
        static const struct Ending
        {
            ~Ending() { scheduler->Stop(); }
        } ending;
        return *scheduler;
    }

    void Add(const std::shared_ptr<Entry>& entry, double delay)
    {
        std::lock_guard lock(mutex);
        entry->due = {Engine::Clock::Instance().RealTime() + delay, ++lastNumber};
        schedule.emplace(entry->due, entry);
        // The first timer starts the thread. After Stop, no new one is started.
        if (!thread.joinable() && !stopping)
            thread = std::thread([this] { Run(); });
        // The new entry may be due before the one that the thread is waiting for.
        changed.notify_one();
    }

    void Remove(const std::shared_ptr<Entry>& entry)
    {
        // The action is destroyed outside the lock, since what it has captured may dispose of further timers.
        std::shared_ptr<Entry> removed;
        std::lock_guard lock(mutex);
        // A running entry isn't in the schedule, so erasing can't stop it; the zero keeps Fire
        // from putting it back.
        entry->interval = 0;
        if (const auto found = schedule.find(entry->due); found != schedule.end()) {
            removed = std::move(found->second);
            schedule.erase(found);
        }
    }

private:
    void Run()
    {
        std::unique_lock lock(mutex);
        while (!stopping) {
            if (schedule.empty())
                changed.wait(lock);
            else if (const auto due = schedule.begin()->first; Engine::Clock::Wait(changed, lock, due.first))
                Fire(lock, due);
        }
    }

    void Fire(std::unique_lock<std::mutex>& lock, std::pair<double, uint64_t> due)
    {
        // The lock was released during the wait, so the timer may have been disposed of meanwhile.
        const auto found = schedule.find(due);
        if (found == schedule.end())
            return;
        auto entry = std::move(found->second);
        schedule.erase(found);

        // The action may set or dispose of timers itself, which would deadlock on this mutex if it
        // were still held.
        lock.unlock();
        try {
            entry->action();
        } catch (const std::exception& error) {
            Engine::LogError("a timer's action failed: {}", error.what());
        }
        lock.lock();

        // Read only once the lock is held again, so that a Dispose during the action counts.
        if (entry->interval > 0) {
            // Counts from the planned time rather than from now, so delays don't add up: 10.0 with
            // an interval of 0.5 gives 10.5, however long the action took.
            entry->due.first += entry->interval;
            schedule.emplace(entry->due, entry);
        } else {
            // Destroying the action may dispose of other timers through its captures, which needs
            // the mutex.
            lock.unlock();
            entry.reset();
            lock.lock();
        }
    }

    void Stop()
    {
        {
            std::lock_guard lock(mutex);
            stopping = true;
            changed.notify_one();
        }
        // Joined without the lock, since Run needs it to wake up and see the flag.
        if (thread.joinable())
            thread.join();
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::map<std::pair<double, uint64_t>, std::shared_ptr<Entry>> schedule;
    uint64_t lastNumber = 0;
    bool stopping = false;
    std::thread thread;
};

void EasyTimer::Handle::Dispose()
{
    if (const auto living = entry.lock())
        Scheduler::Instance().Remove(living);
}

EasyTimer::Handle EasyTimer::SetTimeout(std::function<void()> action, int delayInMilliseconds)
{
    return Start(std::move(action), delayInMilliseconds, false);
}

EasyTimer::Handle EasyTimer::SetInterval(std::function<void()> action, int delayInMilliseconds)
{
    return Start(std::move(action), delayInMilliseconds, true);
}

EasyTimer::Handle EasyTimer::Start(std::function<void()> action, int delayInMilliseconds, bool repeats)
{
    // At least one millisecond, because an interval of 0 would mean a timer that fires once.
    const double delay = std::max(delayInMilliseconds, 1) / 1000.0;
    const auto entry = std::make_shared<Entry>();
    entry->action = std::move(action);
    entry->interval = repeats ? delay : 0;
    Scheduler::Instance().Add(entry, delay);

    Handle handle;
    handle.entry = entry;
    return handle;
}

} // namespace Tzor::Client
