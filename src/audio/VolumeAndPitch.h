#pragma once
// How the content writes volumes and pitches, and what the sound engine wants of them. Any thread.

namespace Tzor::Trevane::Utilities {

float VolumeScalarToDecibels(float volume);    // 0 to 1 becomes -80 to 0
float VolumeDecibelsToScalar(float decibels);  // at least 0.0001
float PitchScalarToSemitones(float pitch);     // -48 to 48
float PitchSemitonesToScalar(float semitones); // 1/16 to 16

} // namespace Tzor::Trevane::Utilities
