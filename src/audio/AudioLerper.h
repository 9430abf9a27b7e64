#pragma once
// A value that moves to its target at a constant speed.

#include <algorithm>

class AudioLerper
{
public:
    explicit AudioLerper(float value = 0) : value(value), targetValue(value) {}

    // Starts to move from the present value. With a duration of 0 it jumps to the target.
    void Lerp(float target, float duration)
    {
        targetValue = target;
        if (duration > 0)
            slope = (target - value) / duration;
        else
            value = target;
    }

    void Update(float dt)
    {
        if (!GetIsLerping())
            return;
        value += slope * dt;
        value = slope > 0 ? std::min(value, targetValue) : std::max(value, targetValue);
    }

    float GetValue() const { return value; }
    float GetTargetValue() const { return targetValue; }
    bool GetIsLerping() const { return value != targetValue; }

private:
    float value;
    float targetValue;
    float slope = 0; // the change in a second
};
