#include "sound/Limiter.h"

#include "synth/Samples.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {

constexpr double HERTZ = 441;

// A second of a tone with the volume `loud` from 0.2 to 0.4 s, and `quiet` otherwise, as it leaves the limiter. The
// limiter gets it in blocks of 10 ms, as short as those that a sound device asks for.
std::vector<float> LimitedBurst(float quiet, float loud)
{
    Engine::Limiter limiter;
    std::vector<float> mix(2 * Synth::FramesIn(1));
    for (size_t i = 0; i < mix.size(); ++i) {
        const double seconds = static_cast<double>(i / 2) / Synth::SAMPLE_RATE;
        const float volume = seconds >= 0.2 && seconds < 0.4 ? loud : quiet;
        mix[i] = volume * static_cast<float>(std::sin(2 * std::numbers::pi * HERTZ * seconds));
    }
    for (size_t from = 0; from < mix.size(); from += 882)
        limiter.Process(std::span(mix).subspan(from, 882));
    return mix;
}

float Peak(std::span<const float> mix, double from, double to)
{
    float peak = 0;
    for (size_t i = 2 * Synth::FramesIn(from); i < 2 * Synth::FramesIn(to); ++i)
        peak = std::max(peak, std::abs(mix[i]));
    return peak;
}

} // namespace

TEST(Limiter, HoldsAnyPeakAtItsCeilingAndThenLetsTheMixBe)
{
    for (const float loud : {0.95f, 3.f, 40.f}) {
        const std::vector<float> heard = LimitedBurst(0.5f, loud);
        EXPECT_NEAR(Peak(heard, 0.01, 0.19), 0.5, 0.001) << "what is soft enough stays as it was";
        EXPECT_LE(Peak(heard, 0, 1), Engine::Limiter::CEILING + 0.0001f) << loud;
        EXPECT_GT(Peak(heard, 0.25, 0.39), Engine::Limiter::CEILING - 0.01f) << "no softer than it must be";
        EXPECT_NEAR(Peak(heard, 0.9, 1), 0.5, 0.01) << "it has recovered";
    }
}
