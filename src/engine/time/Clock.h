#pragma once
// All time that the program measures, in seconds. Clock::Instance() is the system's time, unless a test has made a
// ManualClock.
//
// RealTime and UtcTime may be read on any thread; everything about frames belongs to the main thread.

#include "engine/time/TimeScale.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <mutex>

namespace Engine {

class Clock
{
public:
    TimeScale timeScale;

    virtual ~Clock() = default;
    static Clock& Instance();

    virtual double RealTime() const = 0; // seconds since the program started, including sleep; can't be set
    virtual double UtcTime() const = 0;  // seconds since 1970; jumps when the device's clock is set

    // Waits until the thread is notified or RealTime() reaches `until`, but may return earlier. Returns whether that
    // time has come. A test may end its ManualClock meanwhile.
    static bool Wait(std::condition_variable& notified, std::unique_lock<std::mutex>& lock, double until);

    double FrameTime() const { return frameTime; }         // scaled length of the last frame, at most MAX_FRAME_TIME
    double RealFrameTime() const { return realFrameTime; } // full length of the last frame, without the time scale
    double GameTime() const { return gameTime; }           // sum of all scaled frames

    // The seconds by which moving things advance in this frame, at most MAX_FRAME_TIME. With realTime, they go on while
    // the game is paused.
    double MotionTime(bool realTime) const { return realTime ? std::min(realFrameTime, MAX_FRAME_TIME) : frameTime; }

    uint64_t FrameCount() const { return frameCount; }

    // Whether game time has come this far. A sum of frames may fall short of it by a rounding error, which mustn't make
    // the caller wait another frame.
    bool HasReached(double time) const { return gameTime >= time - 1e-6; }

    // Called once at the start of every frame.
    void BeginFrame();

    static constexpr double MAX_FRAME_TIME = 1.0 / 3;

protected:
    Clock() = default;
    virtual void WaitUntil(std::condition_variable& notified, std::unique_lock<std::mutex>& lock,
                           double until) const = 0;

private:
    friend class ManualClock;

    std::atomic<int> waiting = 0; // threads in Wait
    double frameStart = 0;
    double frameTime = 0;
    double realFrameTime = 0;
    double gameTime = 0;
    uint64_t frameCount = 0;
};

// Stands still until a test moves it on. From its creation to its end it is the clock that Clock::Instance() returns.
class ManualClock : public Clock
{
public:
    explicit ManualClock(double utcTime = 1'500'000'000);
    ~ManualClock() override;
    ManualClock(const ManualClock&) = delete;
    ManualClock& operator=(const ManualClock&) = delete;

    void Advance(double seconds);
    void SetUtcTime(double seconds) { utcTime = seconds; }

    double RealTime() const override { return realTime; }
    double UtcTime() const override { return utcTime; }

private:
    void WaitUntil(std::condition_variable& notified, std::unique_lock<std::mutex>& lock, double until) const override;

    std::atomic<double> realTime = 0;
    std::atomic<double> utcTime;
    Clock* previous;
};

} // namespace Engine
