#pragma once
// A countdown in seconds that runs only when its owner updates it.

#include <limits>

namespace Tzor::Trevane {

class Timer
{
public:
    explicit Timer(float length, bool beginElapsed = false);

    void Update(float delta);
    void Update(); // takes off the duration of the last frame

    void Reset() { remaining = length; }
    void Elapse() { remaining = 0; }

    float GetLength() const { return length; }
    float GetRemaining() const { return remaining; }
    void SetLength(float value);    // leaves the remaining time alone, even when it is longer
    void SetRemaining(float value); // may exceed the length

    float GetElapsed() const { return length - remaining; }
    float GetRemainingRatio() const { return Ratio(remaining); }
    float GetElapsedRatio() const { return Ratio(length - remaining); }
    bool GetIsElapsed() const { return remaining <= 0; }
    bool GetIsRunning() const { return remaining > 0; }

private:
    // Infinite if the timer has no length.
    float Ratio(float time) const { return length == 0 ? std::numeric_limits<float>::infinity() : time / length; }

    float length;
    float remaining;
};

} // namespace Tzor::Trevane
