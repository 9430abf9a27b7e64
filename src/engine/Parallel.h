#pragma once
// Spreads the work of tools over all processors.

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace Engine {

// Calls work(index) for each index below the count, in no order and on several threads, and returns when all is done.
// The work must not throw.
template <class Work> void InParallel(size_t count, const Work& work)
{
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    while (threads.size() < std::min<size_t>(count, std::max(1u, std::thread::hardware_concurrency())))
        threads.emplace_back([&] {
            for (size_t index = next++; index < count; index = next++)
                work(index);
        });
}

} // namespace Engine
