#pragma once
// Sound as numbers from -1 to 1, with functions that measure it. Any thread.

#include <cmath>
#include <string>
#include <vector>

namespace Synth {

constexpr int SAMPLE_RATE = 44100;

using Channel = std::vector<float>;
using Samples = std::vector<Channel>; // one channel for mono, two of equal length for stereo

inline size_t FramesIn(double seconds)
{
    return static_cast<size_t>(std::llround(seconds * SAMPLE_RATE));
}

inline float FromDecibels(float decibels)
{
    return std::pow(10.f, decibels / 20);
}

float PeakDecibels(const Samples& samples); // 0 is the loudest peak that can be played

// Loudness in LUFS, weighted by the sensitivity of the ear (ITU-R BS.1770): that of the whole sound, and that of its
// loudest fifth of a second, which is how loud a short sound seems.
float MeanLoudness(const Samples& samples);
float LoudestMoment(const Samples& samples);

std::string EncodeOgg(const Samples& samples); // gives the same bytes each time

} // namespace Synth
