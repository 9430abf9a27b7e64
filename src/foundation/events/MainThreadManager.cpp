/*
 * Collects work from other threads under a lock and runs it on the main thread, using a second
 * queue that needs no lock.
 */
#include "foundation/events/MainThreadManager.h"

#include "engine/Log.h"

#include <exception>
#include <iterator>
#include <utility>

namespace Tzor::Trevane {

MainThreadManager& MainThreadManager::Instance()
{
    // Never destroyed: other threads may still queue work while the program ends.
    static auto* instance = new MainThreadManager;
    return *instance;
}

void MainThreadManager::QueueEvent(std::function<void()> action)
{
    std::lock_guard lock(queueLock);
    queuedEvents.push_back(std::move(action));
}

void MainThreadManager::Update()
{
    std::vector<std::function<void()>> taken;
    {
        // Held only for the swap, so that an action may itself call QueueEvent without a deadlock.
        std::lock_guard lock(queueLock);
        taken.swap(queuedEvents);
    }
    std::move(taken.begin(), taken.end(), std::back_inserter(executingEvents));

    while (!executingEvents.empty()) {
        const auto action = std::move(executingEvents.front());
        // Removed before it runs, so an action that throws is not repeated in the next frame.
        executingEvents.pop_front();
        try {
            action();
        } catch (const std::exception& error) {
            Engine::LogError("work queued for the main thread failed: {}", error.what());
            return;
        }
    }
}

} // namespace Tzor::Trevane
