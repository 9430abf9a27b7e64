/*
 * Clamps each input before converting it, which keeps zero and negative values out of the
 * logarithms and bounds the results.
 */
#include "audio/VolumeAndPitch.h"

#include <algorithm>
#include <cmath>

namespace Tzor::Trevane::Utilities {

float VolumeScalarToDecibels(float volume)
{
    // Silence becomes 0.0001, whose logarithm is -4, so it gives -80.
    return 20 * std::log10(std::clamp(volume, 0.0001f, 1.0f));
}

float VolumeDecibelsToScalar(float decibels)
{
    return std::pow(10.0f, std::clamp(decibels, -80.0f, 0.0f) / 20);
}

float PitchScalarToSemitones(float pitch)
{
    return 12 * std::log2(std::clamp(pitch, 0.0625f, 16.0f));
}

float PitchSemitonesToScalar(float semitones)
{
    return std::exp2(std::clamp(semitones, -48.0f, 48.0f) / 12);
}

} // namespace Tzor::Trevane::Utilities
