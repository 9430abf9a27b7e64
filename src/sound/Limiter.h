#pragma once
// Turns the mix down wherever it would be louder than the ceiling. It looks ahead, so that the volume is already low
// when a peak comes. This delays all sound by 4 ms.

#include <array>
#include <cstddef>
#include <span>

namespace Engine {

class Limiter
{
public:
    static constexpr float CEILING = 0.891f; // -1 dB, since later encoding or resampling adds to peaks

    void Process(std::span<float> stereo); // left and right samples in turn

private:
    static constexpr size_t AHEAD = 176; // frames, 4 ms

    float StepGain(float peak);

    struct Frame
    {
        float left = 0;
        float right = 0;
        float gain = 1;
    };

    std::array<Frame, AHEAD> ahead{};
    size_t at = 0;
    double sumOfGains = AHEAD;
    float gain = 1;
    size_t held = 0; // frames until the gain may rise
};

} // namespace Engine
