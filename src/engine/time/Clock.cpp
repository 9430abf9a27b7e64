#include "engine/time/Clock.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace Engine {

namespace {

class SystemClock : public Clock
{
public:
    double RealTime() const override { return Seconds(std::chrono::steady_clock::now() - start); }
    double UtcTime() const override { return Seconds(std::chrono::system_clock::now().time_since_epoch()); }

private:
    void WaitUntil(std::condition_variable& notified, std::unique_lock<std::mutex>& lock, double until) const override
    {
        // An hour at most, so that waiting "for ever" can't overflow.
        const double seconds = std::clamp(until - RealTime(), 0.0, 3600.0);
        notified.wait_for(lock, std::chrono::duration<double>(seconds));
    }

    template <class Duration> static double Seconds(Duration duration)
    {
        return std::chrono::duration<double>(duration).count();
    }

    const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};

std::atomic<Clock*> installed = nullptr;
std::mutex changing; // held while a clock ends or a thread begins to wait on it

// Made before main, since its time counts from the start of the program.
SystemClock systemClock;

} // namespace

Clock& Clock::Instance()
{
    Clock* clock = installed;
    return clock ? *clock : systemClock;
}

bool Clock::Wait(std::condition_variable& notified, std::unique_lock<std::mutex>& lock, double until)
{
    Clock* clock;
    {
        std::lock_guard guard(changing);
        clock = &Instance();
        ++clock->waiting;
    }
    clock->WaitUntil(notified, lock, until);
    const bool reached = clock->RealTime() >= until;
    --clock->waiting;
    return reached;
}

void Clock::BeginFrame()
{
    const double now = RealTime();
    realFrameTime = now - frameStart;
    frameStart = now;
    frameTime = std::min(realFrameTime * timeScale.Value(), MaxFrameTime);
    gameTime += frameTime;
    ++frameCount;
}

ManualClock::ManualClock(double utcTime) : utcTime(utcTime), previous(installed.exchange(this)) {}

ManualClock::~ManualClock()
{
    {
        std::lock_guard guard(changing);
        installed = previous;
    }
    while (waiting > 0)
        std::this_thread::yield();
}

void ManualClock::Advance(double seconds)
{
    realTime = realTime + seconds;
    utcTime = utcTime + seconds;
}

void ManualClock::WaitUntil(std::condition_variable& notified, std::unique_lock<std::mutex>& lock, double until) const
{
    // Nobody tells the waiting thread that a test has moved the time, so it looks again soon.
    if (until > realTime)
        notified.wait_for(lock, std::chrono::milliseconds(1));
}

} // namespace Engine
