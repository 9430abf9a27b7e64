#pragma once
// Calls back on the main thread once a time has passed, unless it has been stopped, restarted or destroyed by then.
// Main thread only.

#include "foundation/time/EasyTimer.h"

#include <functional>
#include <memory>

namespace Tzor::Client {

class Deadline
{
public:
    Deadline() = default;
    ~Deadline() { Stop(); }
    Deadline(const Deadline&) = delete;
    Deadline& operator=(const Deadline&) = delete;

    void Start(double seconds, std::function<void()> newAction);
    void Stop();

private:
    EasyTimer::Handle timer;
    std::shared_ptr<const std::function<void()>> action; // null after Stop
};

} // namespace Tzor::Client
