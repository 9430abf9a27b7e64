/*
 * Plays sources in a world that advances in frames of 20 ms, and judges what the loopback output
 * renders by the strength of one pitch, the largest step between samples, and `IsPlaying`. The
 * tests start sources with `Play`, may change them afterwards, and let time pass with `Hear`,
 * which also renders; without an output only the time passes. Strength 1 is that of a default tone
 * played in the middle.
 */
#include "sound/AudioSource.h"

#include "Listening.h"

using namespace Engine;

namespace {

class AudioSourceTest : public Listening
{
protected:
    AudioSource& Play(std::shared_ptr<AudioClip> clip, double delay = 0)
    {
        auto& source = world.Create("Source").Add<AudioSource>();
        source.clip = std::move(clip);
        source.Play(delay);
        return source;
    }

    static float LargestStep(const Synth::Channel& heard)
    {
        float largest = 0;
        for (size_t i = 1; i < heard.size(); ++i)
            largest = std::max(largest, std::abs(heard[i] - heard[i - 1]));
        return largest;
    }
};

} // namespace

TEST_F(AudioSourceTest, RefusesWhatIsNoSoundFile)
{
    const std::string whole = Synth::EncodeOgg({Synth::Channel(1000)});
    EXPECT_EQ(AudioClip::FromBytes(whole)->Frames(), 1000);
    for (const std::string& bytes :
         {std::string(), std::string("OggS and then nonsense"), std::string("RIFF and nonsense"), whole.substr(0, 500)})
        EXPECT_FALSE(AudioClip::FromBytes(bytes));
}

TEST_F(AudioSourceTest, PlaysThroughItsDelayToTheClipsEndWithOrWithoutADevice)
{
    // Sounds and their delays must go on in real time while the scaled time stands still.
    clock.timeScale.Set("pause", 0);
    for (const bool hasDevice : {true, false}) {
        if (!hasDevice)
            output.reset();
        AudioSource& source = Play(Tone(500, 1), 0.5);
        // At double pitch the second of 500 Hz becomes half a second of 1000 Hz, while the delay
        // stays 0.5 s. After 0.98 s it still plays, after 1.08 s it has ended.
        source.pitch = 2;
        EXPECT_TRUE(source.IsPlaying());
        const auto delay = Hear(0.48);
        Hear(0.1);
        const auto sound = Hear(0.4);
        EXPECT_TRUE(source.IsPlaying());
        if (hasDevice) {
            EXPECT_LT(Synth::PeakDecibels(delay), -90);
            EXPECT_NEAR(Strength(sound[0], 1000), 1, 0.05);
        }
        Hear(0.1);
        EXPECT_FALSE(source.IsPlaying());
    }
}

TEST_F(AudioSourceTest, FollowsVolumeMutePanAndDistance)
{
    AudioSource& source = Play(Tone(500, 4));
    const auto expect = [&](double left, double right, const char* what) {
        Hear(0.04);
        const auto heard = Hear(0.1);
        EXPECT_NEAR(Strength(heard[0], 500), left, 0.03) << what;
        EXPECT_NEAR(Strength(heard[1], 500), right, 0.03) << what;
    };
    source.volume = 0.5f;
    AudioListener::volume = 0.5f;
    expect(0.25, 0.25, "both volumes");
    source.volume = AudioListener::volume = 1;
    source.mute = true;
    expect(0, 0, "muted");
    source.mute = false;

    AudioListener::place = &world.Create("Ear");
    source.Object().SetPosition({0, 0, 4});
    expect(1, 1, "far away, but not positional");
    source.positional = true;
    expect(0.25, 0.25, "logarithmic");
    source.rolloffMode = RolloffMode::LINEAR;
    expect(0.667, 0.667, "linear");

    source.positional = false;
    source.pan = 1;
    // All of the tone goes to one speaker: 1 / 0.5957, the share that each speaker gets in the
    // middle, is 1.68.
    expect(0, 1.68, "on the right");
}

TEST_F(AudioSourceTest, LoopsShortClipsAndStreamsWithoutAGapAndStopsWithoutAClick)
{
    // The steepest step of a tone that peaks near 0.06 in each speaker: about 0.0021 here. Three
    // times that is a tenth of the jump that a hard stop at the crest would make.
    const float toneStep = 0.06f * 2 * std::numbers::pi_v<float> * 250 / Synth::SAMPLE_RATE;
    for (const double seconds : {0.4, 6.0}) {
        AudioSource& source = Play(Tone(250, seconds));
        source.loop = true;
        Hear(0.1);
        // Long enough to pass the clip's end twice. Both lengths hold whole waves, 100 and 1500,
        // so a right loop joins without a jump.
        const auto twice = Hear(2.2 * seconds);
        EXPECT_NEAR(Strength(twice[0], 250), 1, 0.03) << "a gap would shift the phase";
        EXPECT_LT(LargestStep(twice[0]), 3 * toneStep);

        output->Render(44); // up to the crest of the wave
        // Keeps the last sample before the stop, or the step from it to the first one after would
        // go unmeasured.
        Synth::Channel end{output->Render(1)[0]};
        source.Stop();
        std::ranges::copy(Hear(0.1)[0], std::back_inserter(end));
        EXPECT_LT(LargestStep(end), 3 * toneStep);
        EXPECT_EQ(end.back(), 0);
    }
}

TEST_F(AudioSourceTest, BeginsInMidWaveWithoutAClick)
{
    const float toneStep = 0.06f * 2 * std::numbers::pi_v<float> * 237.5f / Synth::SAMPLE_RATE;
    for (const double seconds : {1.0, 6.0}) {
        Play(Tone(237.5, seconds));
        Hear(2 * FRAME_SECONDS); // the second frame ends at the crest of the wave
        AudioListener::paused = true;
        Hear(0.1);
        AudioListener::paused = false;
        EXPECT_LT(LargestStep(Hear(0.1)[0]), 3 * toneStep) << seconds;
        Hear(seconds);
    }
}

TEST_F(AudioSourceTest, StandsStillWhileTheListenerOrTheApplicationIsPaused)
{
    AudioSource& source = Play(Tone(500, 1));
    Hear(0.4);
    AudioListener::paused = true;
    EXPECT_FALSE(source.IsPlaying());
    Hear(2);
    EXPECT_LT(StrengthNow(500), 0.001);
    AudioListener::paused = false;

    world.SetPaused(true);
    clock.Advance(60);
    world.SetPaused(false);
    // Neither pause counts: the clip is now at about 0.9 of its 1 s, and 0.2 s more take it past
    // the end.
    Hear(0.5);
    EXPECT_NEAR(StrengthNow(500), 1, 0.05);
    Hear(0.2);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_LT(StrengthNow(500), 0.001) << "the clip has gone on from where it was, to its end";
}

TEST_F(AudioSourceTest, GivesItsVoicesToTheMostUrgentSounds)
{
    // So soft that the crowd doesn't disturb the measured tones. Waves of 200, 500 and 1000 Hz all
    // fit a frame in whole numbers, so none leaks into another's strength.
    const auto hum = Tone(200, 3, 0.001);
    std::vector<AudioSource*> crowd;
    for (size_t i = 0; i < SoundOutput::MAX_VOICES; ++i)
        crowd.push_back(&Play(hum));
    AudioSource& late = Play(Tone(500, 3));
    Hear(0.1);
    EXPECT_LT(StrengthNow(500), 0.01);
    EXPECT_TRUE(late.IsPlaying());

    Play(Tone(1000, 3)).priority = 0;
    Hear(0.1);
    EXPECT_NEAR(StrengthNow(1000), 1, 0.05);

    // There are two more sounds than voices now, so two must go before `late` is sure of one.
    crowd[5]->Object().Destroy();
    crowd[6]->Object().SetActive(false);
    Hear(0.1);
    EXPECT_NEAR(StrengthNow(500), 1, 0.05) << "a free voice goes to a sound that is under way";
}

TEST_F(AudioSourceTest, PlaysOnWhenTheOutputIsReplacedByOneThatMayFindNoDevice)
{
    // An amplitude of 0, since the next output may be real speakers.
    AudioSource& source = Play(Tone(500, 1, 0));
    Hear(0.1);
    output.reset();
    const SoundOutput speakers;
    Hear(0.5);
    EXPECT_TRUE(source.IsPlaying());
    Hear(0.5);
    EXPECT_FALSE(source.IsPlaying());
}
