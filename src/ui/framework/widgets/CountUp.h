#pragma once
// The clock of every number and bar that runs from one value to another, in a routine:
//
//     for (CountUp count(seconds); count.Advance(); co_await Engine::NextFrame())
//         label.SetText(std::to_string(count.Between(from, to)));
//
// The last pass shows the target exactly, and the loop ends in the frame after it.

#include "engine/time/Clock.h"

#include <algorithm>

namespace UI {

class CountUp
{
public:
    explicit CountUp(double seconds) : seconds(std::max(seconds, 0.0)) {}

    // Moves on by a frame of game time, or to the end. False once the end has been shown.
    bool Advance(bool toEnd = false)
    {
        if (hasEnded)
            return false;
        elapsed = toEnd ? seconds : std::min(seconds, elapsed + Engine::Clock::Instance().FrameTime());
        hasEnded = elapsed >= seconds;
        return true;
    }

    double Elapsed() const { return elapsed; }
    double Progress() const { return seconds > 0 ? elapsed / seconds : 1; }
    int Between(int from, int to) const
    {
        return static_cast<int>(from + (static_cast<double>(to) - from) * Progress());
    }

private:
    double seconds;
    double elapsed = 0;
    bool hasEnded = false;
};

} // namespace UI
