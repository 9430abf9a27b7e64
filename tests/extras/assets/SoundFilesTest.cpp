/*
 * Streams sound files that lie in the asset folder next to the bundles. Each round writes a tone
 * to disk, loads it by name through a routine, plays it looped and measures its pitch once the
 * first round is over. A file with a foreign ending or no file at all must give no clip.
 */
#include "../../sound/Listening.h"
#include "assets/AssetLibrary.h"
#include "extras/assets/MoreLoads.h"
#include "sound/AudioSource.h"
#include "support/TemporaryFolder.h"

#include <sndfile.h>

namespace {

using SoundFiles = Listening;

// A failed open ends only this helper; the caller runs on to its own checks.
void WriteTone(const std::filesystem::path& path, int format, double hertz, double seconds)
{
    Synth::Channel samples(Synth::FramesIn(seconds));
    // Strength reports about 1 for this amplitude of 0.1.
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<float>(0.1 * std::sin(2 * std::numbers::pi * hertz * i / Synth::SAMPLE_RATE));
    SF_INFO info{.samplerate = Synth::SAMPLE_RATE, .channels = 1, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    ASSERT_TRUE(file) << sf_strerror(nullptr);
    sf_write_float(file, samples.data(), std::ssize(samples));
    sf_close(file);
}

TEST_F(SoundFiles, BesideTheBundlesAreStreamedByTheirEnding)
{
    constexpr double SECONDS = 6; // too long to be decoded whole
    const Tzor::Trevane::TemporaryFolder folder;
    const Engine::AssetLibrary library(folder.path);
    auto& manager = world.Create("Core").Add<Tzor::AssetManager>();
    const auto load = [&](const std::string& name) {
        std::shared_ptr<Engine::Asset> loaded;
        // The callback writes to a local variable, so the routine has to finish within the one
        // frame heard here.
        manager.StartRoutine(Tzor::LoadStreamingFileAsync(name, [&](auto asset) { loaded = asset; }));
        Hear(FRAME_SECONDS);
        return std::dynamic_pointer_cast<Engine::AudioClip>(loaded);
    };

    auto& source = world.Create("Source").Add<Engine::AudioSource>();
    for (const auto& [name, format, hertz] : {std::tuple{"Theme.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 500.0},
                                              {"Theme.aif", SF_FORMAT_AIFF | SF_FORMAT_PCM_24, 700.0},
                                              {"Theme.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 900.0}}) {
        WriteTone(folder.path / name, format, hertz, SECONDS);
        source.clip = load(name);
        ASSERT_TRUE(source.clip) << name;
        EXPECT_EQ(source.clip->name, name);
        EXPECT_NEAR(source.clip->Length(), SECONDS, 0.1) << name;
        source.loop = true;
        source.Play();
        // After 6.5 seconds the tone of 6 seconds is half a second into its repeat.
        Hear(SECONDS + 0.5);
        EXPECT_NEAR(Strength(Hear(0.2)[0], hertz), 1, 0.1) << name << ", in its second round";
    }

    // The copied content is valid, so it is the ending alone that gets it refused.
    std::filesystem::copy(folder.path / "Theme.wav", folder.path / "Theme.xyz");
    EXPECT_FALSE(load("Theme.xyz"));
    EXPECT_FALSE(load("Missing.wav"));
}

} // namespace
