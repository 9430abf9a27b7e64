#pragma once
// Passes work from any thread to the main thread, which runs it once per frame in the order in which it was queued.
// Lives for the whole run.
//
// Start-up makes it a part of the frame:
//
//     world.At(FramePhase::QUEUED_WORK).Add({&MainThreadManager::Instance(), &MainThreadManager::Update});
//
// Queued work may outlive the object that queued it, so use weak handles in it.

#include "engine/scene/Handle.h"

#include <deque>
#include <functional>
#include <mutex>
#include <vector>

namespace Tzor::Trevane {

class MainThreadManager : public Engine::Tracked
{
public:
    static MainThreadManager& Instance();

    // May be called from any thread. What is queued while the queue runs waits for the next frame.
    void QueueEvent(std::function<void()> action);

    // Runs the queue once, on the main thread. If an action throws, that is logged, and the actions after it run first
    // in the next frame.
    void Update();

    bool HasWork() // for tests that wait for other threads
    {
        const std::lock_guard lock(queueLock);
        return !queuedEvents.empty();
    }

private:
    std::mutex queueLock;
    std::vector<std::function<void()>> queuedEvents;   // guarded by queueLock
    std::deque<std::function<void()>> executingEvents; // main thread only
};

} // namespace Tzor::Trevane
