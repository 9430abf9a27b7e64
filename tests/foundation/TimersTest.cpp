/*
 * Checks the queue of work for the main thread, the timers that run actions on another thread, and
 * a plain countdown. The queue tests call Update themselves, so queued work runs on the test's own
 * thread. The EasyTimer tests move a ManualClock and then wait in real time with Soon, because the
 * other thread needs a moment to notice; their counters are atomic for the same reason.
 */
#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "foundation/events/MainThreadManager.h"
#include "foundation/time/EasyTimer.h"
#include "foundation/time/Timer.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <stdexcept>
#include <thread>
#include <vector>

namespace Tzor::Trevane {

using Client::EasyTimer;

TEST(MainThreadManager, RunsWorkInOrderAndLosesNoneWhenSomeFails)
{
    auto& queue = MainThreadManager::Instance();
    const auto sink = Engine::SetLogSink([](auto, auto) {});
    std::vector<int> ran;
    queue.QueueEvent([&] {
        ran.push_back(1);
        // Queued while Update runs, this goes behind the events that are already waiting, so 4
        // comes after 3.
        queue.QueueEvent([&] { ran.push_back(4); });
    });
    queue.QueueEvent([&] {
        ran.push_back(2);
        throw std::runtime_error("second");
    });
    queue.QueueEvent([&] { ran.push_back(3); });

    // The exception of the second event ends this Update but doesn't leave it. The third event
    // stays queued for the next call.
    queue.Update();
    EXPECT_EQ(ran, (std::vector{1, 2}));
    queue.Update();
    EXPECT_EQ(ran, (std::vector{1, 2, 3, 4}));
    Engine::SetLogSink(sink);
}

TEST(MainThreadManager, TakesWorkFromManyThreads)
{
    auto& queue = MainThreadManager::Instance();
    constexpr int THREADS = 4;
    constexpr int EACH = 1000;
    // Plain variables are enough, as the events run only inside Update on this thread. The -1
    // makes the first event, with i = 0, find i - 1.
    std::vector<int> last(THREADS, -1);
    int ran = 0;
    std::vector<std::thread> threads;
    for (int thread = 0; thread < THREADS; ++thread)
        threads.emplace_back([&, thread] {
            for (int i = 0; i < EACH; ++i)
                queue.QueueEvent([&, thread, i] {
                    EXPECT_EQ(last[thread], i - 1);
                    last[thread] = i;
                    ++ran;
                });
        });
    // Update runs while the threads are still adding work. A lost event would keep this loop from
    // ending.
    while (ran < THREADS * EACH)
        queue.Update();
    for (auto& thread : threads)
        thread.join();
}

namespace {

// Polls about once a millisecond, for at least 10 seconds before it gives up. The last call
// decides the result.
template <class Condition> bool Soon(Condition condition)
{
    for (int i = 0; i < 10'000 && !condition(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return condition();
}

} // namespace

TEST(EasyTimer, RunsActionsOnAnotherThreadWhenTheirTimeHasCome)
{
    Engine::ManualClock clock;
    std::atomic<int> late = 0;
    std::atomic<int> early = 0;
    std::atomic<int> disposed = 0;
    std::atomic<std::thread::id> thread;
    EasyTimer::SetTimeout([&] { ++late; }, 40'000);
    EasyTimer::SetTimeout(
        [&] {
            // Stored before early is raised, so whoever sees early == 1 can read the thread.
            thread = std::this_thread::get_id();
            ++early;
        },
        250);
    auto handle = EasyTimer::SetTimeout([&] { ++disposed; }, 200);
    handle.Dispose();
    handle.Dispose();

    clock.Advance(0.249);
    // That nothing happens can't be awaited, so the other thread gets a little real time in which
    // to run the action too soon.
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(early, 0);
    clock.Advance(0.001);
    EXPECT_TRUE(Soon([&] { return early == 1; }));
    EXPECT_NE(thread.load(), std::this_thread::get_id());
    EXPECT_EQ(late, 0);
    clock.Advance(40);
    EXPECT_TRUE(Soon([&] { return late == 1; }));
    EXPECT_EQ(early, 1);
    EXPECT_EQ(disposed, 0);
}

TEST(EasyTimer, RepeatsUntilDisposedEvenByItsOwnAction)
{
    Engine::ManualClock clock;
    std::atomic<int> count = 0;
    std::atomic<bool> after = false;
    // Declared before the timer is set, so that the action can refer to the handle it disposes.
    EasyTimer::Handle handle;
    handle = EasyTimer::SetInterval(
        [&] {
            if (++count == 3)
                handle.Dispose();
        },
        100);
    clock.Advance(0.35);
    EXPECT_TRUE(Soon([&] { return count == 3; }));
    // This timeout marks the time: it is due at 0.85 s, after the interval's turns at 0.4 to 0.8
    // s. Once it has run, a living interval would have counted past 3.
    EasyTimer::SetTimeout([&] { after = true; }, 500);
    clock.Advance(1);
    EXPECT_TRUE(Soon([&] { return after.load(); }));
    EXPECT_EQ(count, 3);
}

TEST(Timer, CountsDownAndNeverBelowZero)
{
    Timer timer(2);
    // Three steps of 0.5 use 1.5 of the 2 seconds, which leaves 0.5 and a ratio of 0.75.
    for (int i = 0; i < 3; ++i)
        timer.Update(0.5f);
    EXPECT_FLOAT_EQ(timer.GetRemaining(), 0.5f);
    EXPECT_FLOAT_EQ(timer.GetElapsedRatio(), 0.75f);
    timer.Update(1);
    EXPECT_EQ(timer.GetRemaining(), 0);
    EXPECT_TRUE(timer.GetIsElapsed());

    // A negative length becomes 0, and the remaining ratio of such a timer is infinite.
    const Timer none(-3);
    EXPECT_EQ(none.GetLength(), 0);
    EXPECT_TRUE(std::isinf(none.GetRemainingRatio()));

    Timer elapsed(5, true);
    EXPECT_TRUE(elapsed.GetIsElapsed());
    elapsed.Reset();
    EXPECT_EQ(elapsed.GetRemaining(), 5);
}

} // namespace Tzor::Trevane
