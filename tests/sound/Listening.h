#pragma once
// A world that is heard through the loopback device, and pure tones that can be told apart in its mix.

#include "engine/device/Preferences.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "sound/AudioListener.h"
#include "sound/SoundOutput.h"
#include "synth/Samples.h"

#include <gtest/gtest.h>

#include <complex>
#include <numbers>

class Listening : public testing::Test
{
protected:
    static constexpr double FRAME_SECONDS = 0.02;

    ~Listening() override
    {
        Engine::AudioListener::volume = 1;
        Engine::AudioListener::paused = false;
    }

    static std::shared_ptr<Engine::AudioClip> Tone(double hertz, double seconds, double amplitude = 0.1)
    {
        Synth::Channel samples(Synth::FramesIn(seconds));
        for (size_t i = 0; i < samples.size(); ++i)
            samples[i] =
                static_cast<float>(amplitude * std::sin(2 * std::numbers::pi * hertz * i / Synth::SAMPLE_RATE));
        return Engine::AudioClip::FromBytes(Synth::EncodeOgg({samples}));
    }

    // Lets the time pass, and gives what was heard meanwhile.
    Synth::Samples Hear(double seconds, double frameSeconds = FRAME_SECONDS)
    {
        Synth::Samples heard(2);
        for (long frames = std::lround(seconds / frameSeconds); frames > 0; --frames) {
            clock.Advance(frameSeconds);
            world.Step();
            if (!output)
                continue;
            const std::vector<float> mix = output->Render(static_cast<int>(Synth::FramesIn(frameSeconds)));
            for (size_t i = 0; i < mix.size(); ++i)
                heard[i % 2].push_back(mix[i]);
        }
        return heard;
    }

    // How loud this pitch is, compared with a Tone of the default amplitude that plays in the middle.
    static double Strength(const Synth::Channel& heard, double hertz)
    {
        // The amplitude of such a Tone in each speaker.
        constexpr double IN_THE_MIDDLE = 0.1 * 0.5957 * Engine::SoundOutput::GAIN;
        std::complex<double> sum;
        for (size_t i = 0; i < heard.size(); ++i)
            sum += std::polar<double>(1, 2 * std::numbers::pi * hertz * i / Synth::SAMPLE_RATE) * double{heard[i]};
        return 2 * std::abs(sum) / heard.size() / IN_THE_MIDDLE;
    }
    double StrengthNow(double hertz) { return Strength(Hear(FRAME_SECONDS)[0], hertz); }

    Engine::ManualClock clock;
    Engine::Preferences preferences;
    std::optional<Engine::SoundOutput> output{Engine::SoundOutput::Kind::LOOPBACK};
    Engine::World world;
};
