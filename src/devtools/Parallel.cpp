/*
 * Starts at most one thread for each core and no more than there are numbers. The threads draw
 * from a shared counter, so a slow piece of work holds up only its own thread.
 */
#include "devtools/Parallel.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <thread>
#include <unistd.h>
#include <vector>

namespace Krel {

void ForEachInParallel(const std::string& title, int count, const std::function<void(int)>& work)
{
    // Declared before the workers, and so destroyed after them: the threads use both counters
    // until they are joined.
    std::atomic<int> next = 0, done = 0;
    std::vector<std::jthread> workers;
    for (int i = std::min(count, static_cast<int>(std::thread::hardware_concurrency())); i > 0; --i)
        workers.emplace_back([&] {
            for (int number = next++; number < count; number = next++) {
                work(number);
                ++done;
            }
        });
    if (!isatty(STDERR_FILENO))
        return; // the workers' destructors wait
    while (done < count) {
        fmt::print(stderr, "\r{}: {} of {}", title, done.load(), count);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    fmt::print(stderr, "\r\033[K");
}

} // namespace Krel
