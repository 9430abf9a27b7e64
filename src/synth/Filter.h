#pragma once
// Filters that take a sample at a time and may be tuned while they run.

#include "synth/Samples.h"

#include <algorithm>
#include <numbers>

namespace Synth {

// A state variable filter with two poles.
class Filter
{
public:
    static constexpr float FLAT = 0.707f; // the value of q at which the filter doesn't ring

    Filter() = default;
    explicit Filter(float hertz, float q = FLAT) { Tune(hertz, q); }

    void Tune(float hertz, float q = FLAT)
    {
        g = std::tan(std::numbers::pi_v<float> * std::clamp(hertz / SAMPLE_RATE, 0.f, 0.45f));
        damping = 1 / q;
        scale = 1 / (1 + g * (g + damping));
    }

    struct Output
    {
        float low, band, high;
    };

    Output Step(float input)
    {
        constexpr float FLOOR = 1e-18f; // keeps silence from fading into denormal numbers, which are slow
        const float high = (input + FLOOR - (g + damping) * first - second) * scale;
        const float band = g * high + first;
        const float low = g * band + second;
        first = g * high + band;
        second = g * band + low;
        return {low, band * damping, high};
    }

private:
    float g = 0, damping = 1, scale = 1;
    float first = 0, second = 0;
};

} // namespace Synth
