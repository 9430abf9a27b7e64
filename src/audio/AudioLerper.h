#pragma once
// A value that moves to its target in a straight line.

#include <algorithm>

class AudioLerper
{
public:
    explicit AudioLerper(float value = 0) : m_Value(value), m_TargetValue(value) {}

    // Starts to move from the present value. With a duration of 0 it jumps to the target.
    void Lerp(float target, float duration)
    {
        m_TargetValue = target;
        if (duration > 0)
            m_Slope = (target - m_Value) / duration;
        else
            m_Value = target;
    }

    void Update(float dt)
    {
        if (!GetIsLerping())
            return;
        m_Value += m_Slope * dt;
        m_Value = m_Slope > 0 ? std::min(m_Value, m_TargetValue) : std::max(m_Value, m_TargetValue);
    }

    float GetValue() const { return m_Value; }
    float GetTargetValue() const { return m_TargetValue; }
    bool GetIsLerping() const { return m_Value != m_TargetValue; }

private:
    float m_Value;
    float m_TargetValue;
    float m_Slope = 0; // the change in a second
};
