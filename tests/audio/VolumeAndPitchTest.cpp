/*
 * Checks that the conversions between scalars, decibels and semitones clamp at their limits: 100
 * gives 48 semitones instead of about 80.
 */
#include "audio/VolumeAndPitch.h"

#include <gtest/gtest.h>

using namespace Tzor::Trevane;

TEST(VolumeAndPitch, ConvertWithinTheirLimits)
{
    EXPECT_FLOAT_EQ(Utilities::VolumeScalarToDecibels(0), -80);
    EXPECT_FLOAT_EQ(Utilities::VolumeScalarToDecibels(2), 0);
    EXPECT_FLOAT_EQ(Utilities::VolumeDecibelsToScalar(-100), 0.0001f);
    EXPECT_FLOAT_EQ(Utilities::PitchSemitonesToScalar(12), 2);
    EXPECT_FLOAT_EQ(Utilities::PitchScalarToSemitones(100), 48);
}
