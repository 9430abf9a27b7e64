#include "engine/time/Clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

namespace Engine {

namespace {

class SystemClock : public Clock
{
public:
    double RealTime() const override { return Read(CLOCK_BOOTTIME) - start; }
    double UtcTime() const override { return Read(CLOCK_REALTIME); }

private:
    void WaitUntil(std::condition_variable& notified, std::unique_lock<std::mutex>& lock, double until) const override
    {
        // An hour at most, so that waiting "for ever" can't overflow.
        const double seconds = std::clamp(until - RealTime(), 0.0, 3600.0);
        notified.wait_for(lock, std::chrono::duration<double>(seconds));
    }

    static double Read(clockid_t clock)
    {
        timespec time;
        clock_gettime(clock, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    }

    const double start = Read(CLOCK_BOOTTIME);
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
    frameTime = std::min(realFrameTime * timeScale.Value(), MAX_FRAME_TIME);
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
