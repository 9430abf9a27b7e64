#pragma once
// Converts volumes and pitches between the units of the content and those of the sound engine. Any thread.

namespace Tzor::Trevane::Utilities {

float VolumeScalarToDecibels(float volume);    // turns 0 to 1 into -80 to 0
float VolumeDecibelsToScalar(float decibels);  // returns at least 0.0001
float PitchScalarToSemitones(float pitch);     // returns -48 to 48
float PitchSemitonesToScalar(float semitones); // returns 1/16 to 16

} // namespace Tzor::Trevane::Utilities
