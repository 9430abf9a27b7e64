#pragma once
// Calls back on the main thread once a time has passed, unless it has been stopped, restarted or destroyed by then.
// Main thread only.

#include "foundation/time/EasyTimer.h"

#include <functional>
#include <memory>

namespace Tzor::Client {

class DelayedCall
{
public:
    DelayedCall() = default;
    ~DelayedCall() { Stop(); }
    DelayedCall(const DelayedCall&) = delete;
    DelayedCall& operator=(const DelayedCall&) = delete;

    void Start(double seconds, std::function<void()> newAction);
    void Stop();

private:
    EasyTimer::Handle timer;
    std::shared_ptr<const std::function<void()>> action; // null after Stop
};

} // namespace Tzor::Client
