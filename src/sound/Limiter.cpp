#include "sound/Limiter.h"

#include <algorithm>
#include <cmath>

namespace Engine {

void Limiter::Process(std::span<float> stereo)
{
    for (size_t i = 0; i + 1 < stereo.size(); i += 2) {
        float& left = stereo[i];
        float& right = stereo[i + 1];
        Frame& oldest = ahead[at];
        at = (at + 1) % AHEAD;

        const Frame newest{left, right, StepGain(std::max(std::abs(left), std::abs(right)))};
        sumOfGains += double{newest.gain} - oldest.gain;
        const auto smooth = static_cast<float>(sumOfGains / AHEAD);
        left = oldest.left * smooth;
        right = oldest.right * smooth;
        oldest = newest;
    }
}

// Process plays a peak AHEAD frames later, with the average gain of those frames. So the gain stays low until then.
float Limiter::StepGain(float peak)
{
    constexpr float RELEASE = 1 / 5000.f; // the share of the lost gain that each frame restores

    if (peak > CEILING) {
        gain = std::min(gain, CEILING / peak);
        held = AHEAD;
    } else if (held > 0) {
        --held;
    } else {
        gain += (1 - gain) * RELEASE;
    }
    return gain;
}

} // namespace Engine
