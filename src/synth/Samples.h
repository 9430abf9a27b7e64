#pragma once
// Sound as numbers from -1 to 1, and what can be measured of it. Any thread.

#include <cmath>
#include <string>
#include <vector>

namespace Synth {

constexpr int SampleRate = 44100;

using Channel = std::vector<float>;
using Samples = std::vector<Channel>; // one channel or two, of equal length

inline size_t FramesIn(double seconds)
{
    return static_cast<size_t>(std::llround(seconds * SampleRate));
}

inline float FromDecibels(float decibels)
{
    return std::pow(10.f, decibels / 20);
}

float PeakDecibels(const Samples& samples); // 0 is the most that can be played

// In LUFS, weighted by the ear's sensitivity (ITU-R BS.1770): of the whole, or of the loudest fifth of a second, which
// is how loud a short sound seems.
float MeanLoudness(const Samples& samples);
float LoudestMoment(const Samples& samples);

std::string EncodeOgg(const Samples& samples); // the same bytes each time

} // namespace Synth
