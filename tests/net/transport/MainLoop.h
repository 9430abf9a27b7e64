#pragma once
// Runs the main thread's queue until something has happened.

#include "foundation/events/MainThreadManager.h"

#include <chrono>
#include <thread>

// False if the condition doesn't hold within a minute.
template <class Condition> bool WaitFor(Condition condition)
{
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        Tzor::Trevane::MainThreadManager::Instance().Update();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
}

// Runs the queue for this long, so that a test can see that something doesn't happen.
inline void RunFor(std::chrono::milliseconds time)
{
    const auto end = std::chrono::steady_clock::now() + time;
    WaitFor([&] { return std::chrono::steady_clock::now() > end; });
}
