/*
 * Lets an EasyTimer wait on its own thread, then queues an event that runs the action on the main
 * thread.
 */
#include "foundation/time/DelayedCall.h"

#include "foundation/events/MainThreadManager.h"

#include <algorithm>

namespace Tzor::Client {

void DelayedCall::Start(double seconds, std::function<void()> newAction)
{
    Stop();
    action = std::make_shared<const std::function<void()>>(std::move(newAction));
    timer = EasyTimer::SetTimeout(
        [weak = std::weak_ptr(action)] {
            Trevane::MainThreadManager::Instance().QueueEvent([weak] {
                if (const auto living = weak.lock())
                    (*living)();
            });
        },
        static_cast<int>(std::clamp(seconds * 1000, 0.0, 1e9)));
}

void DelayedCall::Stop()
{
    timer.Dispose();
    // An event may already be queued; without this owner its weak pointer no longer locks.
    action.reset();
}

} // namespace Tzor::Client
