/*
 * Counts down by the time passed to Update and stops at zero. Negative lengths and remaining times
 * become zero.
 */
#include "foundation/time/Timer.h"

#include "engine/time/Clock.h"

#include <algorithm>

namespace Tzor::Trevane {

// Without this->, length would be the parameter, which may still be negative.
Timer::Timer(float length, bool beginElapsed)
    : length(std::max(length, 0.0f)), remaining(beginElapsed ? 0 : this->length)
{
}

void Timer::Update(float delta)
{
    if (remaining > 0)
        remaining = std::max(remaining - delta, 0.0f);
}

void Timer::Update()
{
    Update(static_cast<float>(Engine::Clock::Instance().FrameTime()));
}

void Timer::SetLength(float value)
{
    length = std::max(value, 0.0f);
}

void Timer::SetRemaining(float value)
{
    remaining = std::max(value, 0.0f);
}

} // namespace Tzor::Trevane
